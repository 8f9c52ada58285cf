/*
 * Builds the shader programs, keeps vertices and indices on the graphics side and draws batches of
 * them into targets. The constructor of Graphics makes itself current and raises a counter; arrays
 * and targets remember the number they were made under, so that their destructors leave alone
 * names that may now stand for something else. Targets hold colours multiplied by alpha: Clear
 * multiplies them and Read divides again. A caller binds a target, sets the part, clears and
 * draws, then resolves the samples before the picture is read, shown or used as a page.
 */
#include "engine/opengl/Graphics.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>
#include <string>

#include "engine/base/Error.h"
#include "engine/opengl/Shaders.h"
#include "engine/renderers/DrawList.h"

namespace Brastel {

namespace {

Graphics* currentGraphics = nullptr;
// Only grows, so graphics made later get a number of their own; 0 stays free for none.
int made = 0;

BRASTEL_ERROR(GraphicsError)

uint32_t Compile(GLenum kind, const std::string& source) {
    uint32_t shader = glCreateShader(kind);
    const char* start = source.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;
    char text[1024] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    throw GraphicsError(std::string("a shader doesn't compile: ") + text);
}

uint32_t Link(const std::string& vertex, const std::string& fragment) {
    uint32_t program = glCreateProgram();
    for (uint32_t shader : {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) throw GraphicsError("the shaders can't be linked");
    return program;
}

// Subtractive takes the source from what is there and leaves the alpha alone: 0.8 less 0.3 gives
// 0.5. Other kinds share one formula for colours already multiplied by alpha: white at half alpha
// comes as 0.5 and over 0.2 gives 0.5 + 0.2 * 0.5 = 0.6; with alpha 0 a colour is simply added.
void SetBlending(uint32_t blending) {
    bool subtracts = blending == uint32_t(Blending::SUBTRACTIVE);
    glBlendEquationSeparate(subtracts ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
    if (subtracts) {
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    } else {
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
}

}

// --- Vertices ---------------------------------------------------------------------------------------------

VertexArray::VertexArray(uint32_t sharedVertices) : vertices(sharedVertices), ownsVertices(!sharedVertices) {
    glGenVertexArrays(1, &array);
    glGenBuffers(1, &indices);
    if (ownsVertices) glGenBuffers(1, &vertices);
    // The array has to be bound first: it records the index buffer and, with each attribute, the
    // vertex buffer bound at that moment.
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    auto offset = [](size_t bytes) { return reinterpret_cast<const void*>(bytes); };
    auto floats = [&](GLuint at, GLint count, GLenum type, size_t bytes) {
        glEnableVertexAttribArray(at);
        glVertexAttribPointer(at, count, type, GL_FALSE, sizeof(Vertex), offset(bytes));
    };
    auto whole = [&](GLuint at, GLint count, GLenum type, size_t bytes) {
        glEnableVertexAttribArray(at);
        glVertexAttribIPointer(at, count, type, sizeof(Vertex), offset(bytes));
    };
    floats(0, 2, GL_FLOAT, offsetof(Vertex, x));
    floats(1, 2, GL_FLOAT, offsetof(Vertex, u));
    floats(2, 4, GL_FLOAT, offsetof(Vertex, shape));
    floats(3, 4, GL_UNSIGNED_SHORT, offsetof(Vertex, area));
    floats(4, 4, GL_HALF_FLOAT, offsetof(Vertex, color));
    floats(5, 4, GL_HALF_FLOAT, offsetof(Vertex, second));
    floats(6, 4, GL_HALF_FLOAT, offsetof(Vertex, tint));
    whole(7, 2, GL_UNSIGNED_BYTE, offsetof(Vertex, layer));
    whole(8, 1, GL_UNSIGNED_SHORT, offsetof(Vertex, flags));
    whole(9, 1, GL_UNSIGNED_INT, offsetof(Vertex, motion));
    // Otherwise the next index buffer that is bound elsewhere would replace the one of this array.
    glBindVertexArray(0);
}

VertexArray::~VertexArray() {
    if (graphics != GraphicsNumber()) return;
    glDeleteVertexArrays(1, &array);
    glDeleteBuffers(1, &indices);
    if (ownsVertices) glDeleteBuffers(1, &vertices);
}

void VertexArray::WriteVertices(std::span<const Vertex> source) {
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(source.size_bytes()), source.data(), GL_STREAM_DRAW);
}

void VertexArray::WriteIndices(std::span<const uint32_t> source) {
    // The binding of the index buffer belongs to the array, so binding that is enough. It stays
    // bound.
    glBindVertexArray(array);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(source.size_bytes()), source.data(), GL_STREAM_DRAW);
}

// --- Targets ----------------------------------------------------------------------------------------------

RenderTarget::RenderTarget(Vector2Int size, int samples) : size(size) {
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    // An array of one layer, since Draw and Blur bind pages as array textures and a target can be
    // such a page.
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, size.x, size.y, 1);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
        glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
    }
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
        glTexParameteri(GL_TEXTURE_2D_ARRAY, axis, GL_CLAMP_TO_EDGE);
    }
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, 0);
    if (samples < 2) return;
    glGenFramebuffers(1, &samplesFrame);
    glGenRenderbuffers(1, &samplesBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, samplesBuffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, size.x, size.y);
    glBindFramebuffer(GL_FRAMEBUFFER, samplesFrame);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, samplesBuffer);
}

RenderTarget::~RenderTarget() {
    if (graphics != GraphicsNumber()) return;
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &texture);
    if (samplesFrame) glDeleteFramebuffers(1, &samplesFrame);
    if (samplesBuffer) glDeleteRenderbuffers(1, &samplesBuffer);
}

void RenderTarget::Bind() const { glBindFramebuffer(GL_FRAMEBUFFER, samplesFrame ? samplesFrame : frame); }
void RenderTarget::BindResolved() const { glBindFramebuffer(GL_FRAMEBUFFER, frame); }

void RenderTarget::Resolve() const {
    if (!samplesFrame) return;
    // Blits obey the scissor that SetPart leaves on, so only that part would get through.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, samplesFrame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // Nobody reads the samples again: a phone then never writes them to memory.
    const GLenum samples = GL_COLOR_ATTACHMENT0;
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 1, &samples);
}

// Reads the resolved picture, so Resolve has to come first when there are samples. Four bytes a
// pixel fit the default row alignment of 4: 100 by 50 pixels make 20000 bytes without gaps.
Bytes RenderTarget::Read(Vector2Int part) const {
    Bytes pixels(size_t(part.x) * part.y * 4);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glReadPixels(0, 0, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    TexturePages::DivideByAlpha(pixels);
    return pixels;
}

void RenderTarget::ShowInWindow(Vector2Int windowSize) const {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(
        0, 0, size.x, size.y, 0, 0, windowSize.x, windowSize.y, GL_COLOR_BUFFER_BIT,
        size == windowSize ? GL_NEAREST : GL_LINEAR);
}

// --- Drawing ----------------------------------------------------------------------------------------------

Graphics::Graphics() {
    for (size_t n = 0; n < programs.size(); ++n) {
        Program& program = programs[n];
        // The version has to be the first line, so the number follows it and Shaders::FRAGMENT
        // comes last. One source thus gives all the programs, and a batch picks one by the number
        // in its state.
        std::string start = "#version 300 es\n#define PROGRAM " + std::to_string(n) + '\n';
        program.name = Link(Shaders::VERTEX, start + Shaders::FRAGMENT);
        program.viewAxes = glGetUniformLocation(program.name, "viewAxes");
        program.viewOrigin = glGetUniformLocation(program.name, "viewOrigin");
        program.screen = glGetUniformLocation(program.name, "screen");
        glUseProgram(program.name);
        glUniform1i(glGetUniformLocation(program.name, "page"), 0);
        glUniform1i(glGetUniformLocation(program.name, "motions"), 1);
    }

    blurProgram = Link(Shaders::BLUR_VERTEX, Shaders::BLUR_FRAGMENT);
    blurStep = glGetUniformLocation(blurProgram, "step");
    glUseProgram(blurProgram);
    glUniform1i(glGetUniformLocation(blurProgram, "page"), 0);
    glGenVertexArrays(1, &noArray);

    glGenTextures(1, &motionTexture);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, motionTexture);
    // One row for each motion, two pixels wide. The storage is fixed, so WriteMotions can't take
    // more than MOST_MOTIONS.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA32F, 2, GLsizei(DrawList::MOST_MOTIONS));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glActiveTexture(GL_TEXTURE0);
    // Comes last: if a shader fails and the constructor throws, Current and the number stay as
    // they were.
    currentGraphics = this;
    ++made;
}

Graphics::~Graphics() {
    // From here the number is 0, so arrays and targets of these graphics that live longer delete
    // nothing.
    currentGraphics = nullptr;
    for (const Program& program : programs) glDeleteProgram(program.name);
    glDeleteProgram(blurProgram);
    glDeleteTextures(1, &motionTexture);
    glDeleteVertexArrays(1, &noArray);
}

Graphics* Graphics::Current() { return currentGraphics; }
int GraphicsNumber() { return currentGraphics ? made : 0; }

void Graphics::SetPart(Vector2Int corner, Vector2Int size) {
    glViewport(corner.x, corner.y, size.x, size.y);
    // Clearing ignores the viewport and heeds only the scissor.
    glScissor(corner.x, corner.y, size.x, size.y);
    glEnable(GL_SCISSOR_TEST);
}

void Graphics::Clear(Color color) {
    // The colour 1, 0.5, 0 at alpha 0.5 is stored as 0.5, 0.25, 0, the form that the blending
    // expects.
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Graphics::Draw(const VertexArray& array, std::span<const Batch> batches, const Projection& projection) {
    if (batches.empty()) return;
    glBindVertexArray(array.Name());
    glEnable(GL_BLEND);
    Vector2 right = projection.right, up{-right.y, right.x}, half = projection.halfSize,
            center = projection.center;
    // Matches no real state, so the first batch sets everything. Nothing is remembered between
    // calls, as Blur changes the program and the bindings in between.
    BatchState last{~0u, ~0u, ~0u};
    for (const Batch& batch : batches) {
        BatchState state = batch.state;
        // Done before the comparison, so that page 0 next to the shared page costs no new binding.
        if (state.page == 0) state.page = TexturePages::SHARED;
        if (state.program != last.program) {
            const Program& program = programs[state.program];
            glUseProgram(program.name);
            // The axes scale by the half size and the origin takes off the centre, so edges lie at
            // -1 and 1: with halfSize.x 8 and center.x 10 a place at 18 gives 18 / 8 - 10 / 8 = 1.
            // Uniforms belong to a program and are set anew after each switch.
            glUniform4f(program.viewAxes, right.x / half.x, up.x / half.y, right.y / half.x, up.y / half.y);
            glUniform2f(program.viewOrigin, -Dot(center, right) / half.x, -Dot(center, up) / half.y);
            glUniform4f(program.screen, screenFactor.x, screenFactor.y, screenOffset.x, screenOffset.y);
        }
        if (state.page != last.page) glBindTexture(GL_TEXTURE_2D_ARRAY, pages.NameOf(state.page));
        if (state.blending != last.blending) SetBlending(state.blending);
        last = state;
        glDrawElements(
            GL_TRIANGLES, GLsizei(batch.indexCount), GL_UNSIGNED_INT,
            reinterpret_cast<const void*>(size_t(batch.firstIndex) * sizeof(uint32_t)));
        ++counts.drawCalls;
        counts.vertices += int(batch.indexCount);
    }
    counts.stateChanges += int(batches.size());
}

void Graphics::WriteMotions(std::span<const Matrix> motions) {
    // Two pixels a row: the axes, then the origin.
    motionRows.resize(motions.size() * 8);
    for (size_t n = 0; n < motions.size(); ++n) {
        const Matrix& m = motions[n];
        // Depth is left out; the two zeros fill up the second pixel. A motion's row is its index,
        // which the vertices carry.
        float row[8] = {m.xAxis.x, m.xAxis.y, m.yAxis.x, m.yAxis.y, m.origin.x, m.origin.y, 0, 0};
        std::copy_n(row, 8, &motionRows[n * 8]);
    }
    glActiveTexture(GL_TEXTURE1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 2, GLsizei(motions.size()), GL_RGBA, GL_FLOAT, motionRows.data());
    glActiveTexture(GL_TEXTURE0);
}

void Graphics::Blur(uint32_t page, Vector2Int sourceSize, const RenderTarget& target, float distance) {
    target.BindResolved();
    SetPart({0, 0}, target.Size());
    // The result replaces what is there; Draw turns blending on again.
    glDisable(GL_BLEND);
    glUseProgram(blurProgram);
    // A share of the source: 1.5 pixels of 300 make 0.005.
    glUniform2f(blurStep, distance / float(sourceSize.x), distance / float(sourceSize.y));
    glBindTexture(GL_TEXTURE_2D_ARRAY, pages.NameOf(page));
    glBindVertexArray(noArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++counts.drawCalls;
}

}
