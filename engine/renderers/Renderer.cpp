/*
 * Holds what all renderers share and tells the draw list when it changes. OnEnable adds the
 * renderer to the list, and while `list` is null changes are just stored. Look is resolved in
 * layers: an override comes before the material, and the material before a plain default.
 * MakePaint gathers the result for the derived classes' Build.
 */
#include "engine/renderers/Renderer.h"

#include "engine/draw/Geometry.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/DrawList.h"

namespace Brastel {

uint32_t NextDrawNumber() {
    // Sorting groups take their numbers from this counter too, so the two kinds can be put in one
    // order of creation.
    static uint32_t last = 0;
    return ++last;
}

Renderer::Renderer() : number(NextDrawNumber()) {}
Renderer::~Renderer() = default;

void Renderer::SetColor(Color value) {
    if (color == value) return;
    color = value;
    MarkChanged();
}

void Renderer::SetMaterial(std::shared_ptr<const DrawMaterial> value) {
    if (material == value) return;
    material = std::move(value);
    MarkChanged();
}

void Renderer::SetSortingLayer(SortingLayer value) {
    if (sortingLayer == value) return;
    sortingLayer = value;
    MarkChanged();
}

void Renderer::SetOrder(int32_t value) {
    if (order == value) return;
    order = value;
    MarkChanged();
}

// --- Overrides --------------------------------------------------------------------------------------------

Color Renderer::Tint() const { return overrides.tint.value_or(material ? material->tint : Color::Clear()); }
Color Renderer::GradientColor() const {
    return overrides.gradientColor.value_or(material ? material->gradientColor : Color::Clear());
}
std::shared_ptr<Texture> Renderer::ColorTexture() const {
    // A null override counts as none and reads as the material's texture, whereas an overridden
    // colour holds whatever its value.
    return overrides.texture || !material ? overrides.texture : material->texture;
}
std::shared_ptr<Texture> Renderer::GradientTexture() const {
    return overrides.gradient || !material ? overrides.gradient : material->gradient;
}

void Renderer::SetTint(Color value) {
    overrides.tint = value;
    MarkChanged();
}
void Renderer::SetGradientColor(Color value) {
    overrides.gradientColor = value;
    MarkChanged();
}
void Renderer::SetColorTexture(std::shared_ptr<Texture> value) {
    overrides.texture = std::move(value);
    MarkChanged();
}
void Renderer::SetGradientTexture(std::shared_ptr<Texture> value) {
    overrides.gradient = std::move(value);
    MarkChanged();
}
Paint Renderer::MakePaint(const Texture* own) const {
    Paint paint;
    // The caller's texture wins over the override, and that over the material's.
    paint.texture = own ? own : ColorTexture().get();
    paint.gradient = GradientTexture().get();
    // A white texture changes nothing, and costs nothing when it isn't there.
    if (paint.texture == Texture::White().get()) paint.texture = nullptr;
    if (paint.gradient == Texture::White().get()) paint.gradient = nullptr;
    paint.color = color;
    paint.gradientColor = GradientColor();
    paint.tint = Tint();
    if (material) paint.blending = material->blending;
    return paint;
}

// --- Place ------------------------------------------------------------------------------------------------

Bounds Renderer::WorldBounds() const {
    Bounds local = LocalBounds();
    // An empty box has no corners to transform, and world space bounds must not get the object's
    // matrix a second time.
    if (local.empty || IsInWorldSpace()) return local;
    return Transformed(local, object->WorldMatrix());
}

void Renderer::OnEnable() { Runtime::Current().Service<DrawList>().Add(*this); }

void Renderer::OnDisable() {
    if (list) list->Remove(*this);
}

void Renderer::MarkChanged() {
    if (list) list->MarkChanged(*this);
}

void Renderer::MarkPieceChanged(int piece) {
    if (list) list->MarkPieceChanged(*this, piece);
}

void Renderer::AddPieces(int count) {
    // The list gets the range of new pieces before the count grows: with 1 piece, adding 3 passes
    // 1 and 4.
    if (list) list->AddPieces(*this, pieceCount, pieceCount + count);
    pieceCount += count;
}

void Renderer::RemoveMorePieces() {
    // Kept aside so that adding again doesn't depend on what Remove does to `list`. The count
    // changes between the two calls: Remove still sees the old one, Add sees a single piece.
    DrawList* shownIn = list;
    if (shownIn) shownIn->Remove(*this);
    pieceCount = 1;
    if (shownIn) shownIn->Add(*this);
}

}
