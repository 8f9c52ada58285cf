// What can be seen in the world. A renderer holds plain data and knows its bounds; it needs no display.
//
// Cameras draw what is enabled, from back to front: by sorting layer, by order in it, by depth (larger z lies
// further back), and what is equal in the order of creation. A renderer is asked for its triangles only after
// it has changed and when a camera is about to see it.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Rect.h"
#include "engine/draw/DrawMaterial.h"
#include "engine/draw/Layers.h"
#include "engine/object/Object.h"

namespace Brastel {

class DrawList;
class Geometry;
struct Paint;

class Renderer : public Component {
public:
    Renderer();
    ~Renderer() override;

    Color GetColor() const { return color; }
    virtual void SetColor(Color value);  // channels may leave 0..1
    const std::shared_ptr<const DrawMaterial>& GetMaterial() const { return material; }
    void SetMaterial(std::shared_ptr<const DrawMaterial> value);  // null: plain, alpha
    SortingLayer GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(SortingLayer value);
    int32_t Order() const { return order; }
    void SetOrder(int32_t value);

    // What this renderer has different from its material. Writing one keeps the others; what isn't overridden
    // reads as the material's.
    Color Tint() const;
    void SetTint(Color value);
    std::shared_ptr<Texture> ColorTexture() const;
    void SetColorTexture(std::shared_ptr<Texture> value);
    std::shared_ptr<Texture> GradientTexture() const;
    void SetGradientTexture(std::shared_ptr<Texture> value);
    Color GradientColor() const;
    void SetGradientColor(Color value);

    // The box around the local box's corners, in the world. Also when inactive, and without a display.
    Bounds WorldBounds() const;

    // For kinds of renderers.
    virtual Bounds LocalBounds() const = 0;
    virtual void Build(Geometry& geometry) const = 0;
    // Bounds and triangles are in the world, not on the object.
    virtual bool IsInWorldSpace() const { return false; }
    // Large ones come in pieces, so that only what is near has to be drawn.
    virtual Bounds PieceBounds(int) const { return LocalBounds(); }
    virtual void BuildPiece(Geometry& geometry, int) const { Build(geometry); }

    void OnEnable() override;
    void OnDisable() override;
    void OnMoved() override { MarkChanged(); }

protected:
    DESCRIBED_PRIVATELY(Renderer)

    // Its look or place is another one: it is built again before it is next seen.
    void MarkChanged();
    void MarkPieceChanged(int piece);
    void AddPieces(int count);  // there is always one
    void RemoveMorePieces();
    Paint MakePaint(const Texture* own = nullptr) const;  // `own` comes before the material's texture

    Color color = Color::White();
    std::shared_ptr<const DrawMaterial> material;
    SortingLayer sortingLayer;
    int32_t order = 0;

private:
    friend class DrawList;

    MaterialOverrides overrides;
    uint32_t number;           // in order of creation; parts what is otherwise equal
    DrawList* list = nullptr;  // null while disabled
    int32_t pieceCount = 1;
    int32_t firstPiece = -1;  // in the list
    std::unique_ptr<std::vector<int32_t>> morePieces;
};
DESCRIBE(Renderer, color, material, sortingLayer, order)

}
