// A thin wrapper around OpenGL: programs, vertex buffers and render targets. Only the opengl room
// includes this.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Matrix.h"
#include "engine/draw/BatchPlan.h"
#include "engine/draw/Geometry.h"
#include "engine/opengl/Painter.h"
#include "engine/opengl/TexturePages.h"

namespace Brastel {

// Which graphics there are: 0 for none. What was made with an earlier number is gone.
int GraphicsNumber();

// Vertices on the graphics side, with the indices of one order in which they are drawn.
class VertexArray {
public:
    explicit VertexArray(uint32_t sharedVertices = 0);  // 0: has its own
    ~VertexArray();
    VertexArray(const VertexArray&) = delete;

    void WriteVertices(std::span<const Vertex> vertices);
    void WriteIndices(std::span<const uint32_t> indices);
    uint32_t Name() const { return array; }

private:
    int graphics = GraphicsNumber();
    uint32_t array = 0, vertices = 0, indices = 0;
    bool ownsVertices;
};

// A picture to draw into. With several samples for a pixel edges are smooth.
class RenderTarget {
public:
    RenderTarget(Vector2Int size, int samples);
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;

    Vector2Int Size() const { return size; }
    uint32_t Page() const { return TexturePages::OwnPage(texture); }
    void Bind() const;                  // draws go there from now on
    void BindResolved() const;          // the same, over what is there, one sample a pixel
    void Resolve() const;               // mixes the samples into the picture
    Bytes Read(Vector2Int part) const;  // of the lower left part: rows from the bottom, straight colours
    void ShowInWindow(Vector2Int windowSize) const;

private:
    int graphics = GraphicsNumber();
    Vector2Int size;
    uint32_t texture = 0, frame = 0, samplesBuffer = 0, samplesFrame = 0;
};

// How places become places in a picture.
struct Projection {
    Vector2 center;       // what lies in the middle of the picture
    Vector2 halfSize;     // from there to its edges
    Vector2 right{1, 0};  // the picture's axes in the space that it shows
};

class Graphics {
public:
    static constexpr int SAMPLES = 4;

    Graphics();  // throws an Error when the programs can't be built
    ~Graphics();
    static Graphics* Current();
    // Of the target that is bound. The part is in pixels; nothing is drawn outside of it.
    void SetPart(Vector2Int corner, Vector2Int size);
    void Clear(Color color);
    void Draw(const VertexArray& array, std::span<const Batch> batches, const Projection& projection);
    void WriteMotions(std::span<const Matrix> motions);
    // Mixes the neighbours of the source into the target, `distance` pixels of the source away.
    void Blur(uint32_t page, Vector2Int sourceSize, const RenderTarget& target, float distance);

    TexturePages pages;
    DrawCounts counts;
    Vector2 screenFactor{1, 1}, screenOffset;  // from pixels of the target to shares of the screen

private:
    struct Program {
        uint32_t name = 0;
        int32_t viewAxes = 0, viewOrigin = 0, screen = 0;
    };

    std::array<Program, 4> programs;
    uint32_t blurProgram = 0, motionTexture = 0, noArray = 0;
    int32_t blurStep = 0;
    std::vector<float> motionRows;
};

}
