/*
 * Turns quads, sliced frames, glyphs, meshes and lines into one growing list of vertices and
 * triangle indices. The matrix and paint must be set before shapes are added, as both are worked
 * into the vertices at once. SetPaint fills a sample vertex and the batch state; Append copies
 * that sample, and Set then writes the transformed place and the texture place. Colours of single
 * shapes are multiplied with the paint's before they go into a vertex. Indices count from the
 * start of the whole list, so each shape first notes how many vertices there are.
 */
#include "engine/draw/Geometry.h"

#include <algorithm>
#include <cmath>

#include "engine/base/FixedMath.h"
#include "engine/draw/TextureStore.h"
#include "engine/draw/VertexFlags.h"

namespace Brastel {

namespace {

TexturePlace PlaceOf(const Texture& texture) {
    TextureStore* store = TextureStore::Current();
    return store ? store->Bring(texture) : TexturePlace{TextureStore::SHARED};
}

// A fan turns by half a circle at most, which takes 9 steps, so this is only a ceiling.
constexpr int MOST_JOINT_STEPS = 16;

}

// The matrix and the paint stay in force, but the batch state is reset and only SetPaint fills it
// here, so set the paint again before adding more.
void Geometry::Clear() {
    vertices.clear();
    indices.clear();
    state = {};
}

void Geometry::SetPaint(const Paint& paint) {
    paintColor = paint.color;
    sample.color = ToHalf(paint.color);
    sample.second = ToHalf(paint.gradientColor);
    sample.tint = ToHalf(paint.tint);
    sample.flags = paint.blending == Blending::ADDITIVE ? VertexFlags::ADDITIVE : 0;
    sample.shape = {};
    // An empty area also tells AddLine that there is no texture whose proportions it has to keep.
    sample.area = {};
    // Light is added by the shader; only taking it away needs a draw call of its own.
    state.blending = paint.blending == Blending::SUBTRACTIVE ? uint32_t(Blending::SUBTRACTIVE) : 0;
    if (paint.texture) {
        TexturePlace place = PlaceOf(*paint.texture);
        Rect part = paint.part;
        // A part of width 0 stands for the whole texture, whatever its height says.
        if (part.width == 0) part = {0, 0, float(paint.texture->Size().x), float(paint.texture->Size().y)};
        // The area is counted in the page, not in the texture: a texture placed at (64, 32) with
        // the part (8, 4, 16, 16) gives (72, 36, 16, 16).
        sample.area = {
            uint16_t(place.x + part.x), uint16_t(place.y + part.y), uint16_t(part.width),
            uint16_t(part.height)};
        sample.layer = uint8_t(place.layer);
        sample.flags |= VertexFlags::TEXTURE;
        if (paint.texture->Edge() == TextureEdge::REPEAT) sample.flags |= VertexFlags::REPEAT;
        state.page = place.page;
        // The program holds for all triangles collected so far, so a plain texture must not lower
        // it: after a repeating one it stays 3.
        state.program = std::max(state.program, sample.flags & VertexFlags::REPEAT ? 3u : 1u);
    }
    if (paint.gradient) {
        // A gradient is small: it always lies in the shared pages, and so does what goes with it.
        TexturePlace place = PlaceOf(*paint.gradient);
        sample.shape = {
            float(place.x), float(place.y), float(paint.gradient->Size().x), float(paint.gradient->Size().y)};
        sample.shapeLayer = uint8_t(place.layer);
        sample.flags |= VertexFlags::GRADIENT;
        state.page = place.page;
        state.program = 3;
    }
}

void Geometry::Set(Vertex& vertex, Vector2 place, Vector2 texturePlace) const {
    Vector2 at = matrix.Point(place);
    vertex.x = at.x;
    vertex.y = at.y;
    vertex.u = texturePlace.x;
    vertex.v = texturePlace.y;
}

// New vertices in the paint in force.
Vertex* Geometry::Append(size_t count) {
    // Growing may move the vertices, so the returned pointer holds only until the next call.
    // AddLine, which appends one by one, therefore works with indices.
    vertices.resize(vertices.size() + count, sample);
    return vertices.data() + vertices.size() - count;
}

void Geometry::AddQuadIndices(uint32_t first) {
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void Geometry::AddQuad(Rect place, Rect source, Color color) {
    Vector2 min = place.Min(), max = place.Max();
    AddQuad({min, {max.x, min.y}, max, {min.x, max.y}}, source, color);
}

void Geometry::AddQuad(const std::array<Vector2, 4>& corners, Rect source, Color color) {
    Vector2 min = source.Min(), max = source.Max();
    auto first = uint32_t(vertices.size());
    Vertex* corner = Append(4);
    Set(corner[0], corners[0], min);
    Set(corner[1], corners[1], {max.x, min.y});
    Set(corner[2], corners[2], max);
    Set(corner[3], corners[3], {min.x, max.y});
    AddQuadIndices(first);
    // White changes nothing, and the sample has already given the corners the paint's colour.
    if (color == Color::White()) return;
    HalfColor mixed = ToHalf(paintColor * color);
    for (int n = 0; n < 4; ++n) corner[n].color = mixed;
}

// Lays a grid of 4 by 4 vertices over the place and joins them to at most nine quads. Place and
// source are cut separately, so a border can have another share of the texture than of the
// surface.
void Geometry::AddSliced(
    Rect place, std::array<float, 4> border, Rect source, std::array<float, 4> sourceBorder) {
    // Borders that don't fit shrink together.
    auto cuts = [](float from, float length, float low, float high) {
        // With a length of 10 and borders of 8 and 12 the share is 0.5, and the cuts are 0, 4, 4,
        // 10. A negative length mirrors: from 10 with -10 and borders 2 and 3 they are 10, 8, 3,
        // 0.
        float share = std::min(1.0f, low + high > 0 ? std::abs(length) / (low + high) : 1.0f);
        float sign = length < 0 ? -1.0f : 1.0f;
        return std::array<float, 4>{
            from, from + sign * low * share, from + length - sign * high * share, from + length};
    };
    auto x = cuts(place.x, place.width, border[0], border[2]),
         y = cuts(place.y, place.height, border[1], border[3]);
    auto u = cuts(source.x, source.width, sourceBorder[0], sourceBorder[2]),
         v = cuts(source.y, source.height, sourceBorder[1], sourceBorder[3]);
    auto first = uint32_t(vertices.size());
    Vertex* vertex = Append(16);
    for (size_t n = 0; n < 16; ++n) Set(vertex[n], {x[n % 4], y[n / 4]}, {u[n % 4], v[n / 4]});
    for (uint32_t row = 0; row < 3; ++row) {
        for (uint32_t column = 0; column < 3; ++column) {
            // A column or row without extent gets no triangles; its vertices stay in the list
            // unused.
            if (x[column] == x[column + 1] || y[row] == y[row + 1]) continue;
            uint32_t corner = first + row * 4 + column;
            indices.insert(indices.end(), {corner, corner + 1, corner + 5, corner + 5, corner + 4, corner});
        }
    }
}

void Geometry::AddGlyphs(std::span<const Glyph> glyphs, Vector2 offset) {
    for (const Glyph& glyph : glyphs) {
        Rect place = glyph.place;
        place.x += offset.x;
        place.y += offset.y;
        AddQuad(place, glyph.source, glyph.color);
    }
}

void Geometry::AddMesh(
    std::span<const Vector3> places, std::span<const Color> colors, std::span<const Vector2> texturePlaces,
    std::span<const int32_t> triangles) {
    auto first = uint32_t(vertices.size());
    Vertex* vertex = Append(places.size());
    // Runs of equal colours are converted once. Places beyond the end of a shorter colour list
    // keep the last colour.
    Color last = Color::White();
    HalfColor lastMixed = sample.color;
    for (size_t n = 0; n < places.size(); ++n, ++vertex) {
        Vector3 place = places[n];
        Set(*vertex, place.XY(), n < texturePlaces.size() ? texturePlaces[n] : Vector2());
        // Set has only placed x and y, with the translation; depth adds just its share along the z
        // axis.
        if (place.z != 0) {
            vertex->x += matrix.zAxis.x * place.z;
            vertex->y += matrix.zAxis.y * place.z;
        }
        if (n < colors.size() && !(colors[n] == last)) {
            last = colors[n];
            lastMixed = ToHalf(paintColor * last);
        }
        vertex->color = lastMixed;
    }
    // The mesh counts from its own first place: with 8 vertices already there, its index 2 becomes
    // 10.
    for (int32_t index : triangles) indices.push_back(first + uint32_t(index));
}

// Compares the triangle's area in the texture with its area after the matrix; both are doubled
// alike, so the factor cancels. A quad of 2 by 2 units showing all of a 64 by 64 texture gives the
// root of 4096 / 4, which is 32. Without a triangle, an area or a texture the result is 0.
float Geometry::Detail(size_t firstIndex) const {
    if (firstIndex + 2 >= indices.size()) return 0;
    const Vertex &a = vertices[indices[firstIndex]], &b = vertices[indices[firstIndex + 1]],
                 &c = vertices[indices[firstIndex + 2]];
    float area = Cross(Vector2(b.x - a.x, b.y - a.y), Vector2(c.x - a.x, c.y - a.y));
    float texels = Cross(Vector2(b.u - a.u, b.v - a.v), Vector2(c.u - a.u, c.v - a.v)) * float(a.area[2]) *
                   float(a.area[3]);
    return area != 0 ? std::sqrt(std::abs(texels / area)) : 0;
}

// --- Lines ------------------------------------------------------------------------------------------------

// Each stretch is a quad whose inner corners lie on the bisector of the joint, where the next one begins; the
// outer side is filled with a fan. So nothing is drawn twice, and see-through lines are even.
void Geometry::AddLine(std::span<const LinePoint> points, bool closed, bool roundEnds) {
    // Points on top of each other have no direction between them.
    lineScratch.clear();
    for (const LinePoint& point : points) {
        if (!point.place.IsFinite()) continue;
        if (!lineScratch.empty() && (point.place - lineScratch.back().place).LengthSquared() < 1e-10f)
            continue;
        lineScratch.push_back(point);
    }
    auto& line = lineScratch;
    // A closed line may repeat its first point at the end; kept, it would make a closing stretch
    // without direction.
    if (closed && line.size() > 1 && (line.front().place - line.back().place).LengthSquared() < 1e-10f)
        line.pop_back();
    size_t count = line.size();
    if (count < 2) return;
    closed &= count > 2;

    // The texture keeps its shape: so a long one with a gap makes dashes.
    float along = 0, share = sample.area[2] > 0 ? float(sample.area[3]) / float(sample.area[2]) : 1;
    auto add = [&](Vector2 place, const LinePoint& point, float across) {
        Vertex* vertex = Append(1);
        Set(*vertex, place, {along, across});
        vertex->color = ToHalf(paintColor * point.color);
        return uint32_t(vertices.size() - 1);
    };
    auto triangle = [&](uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); };
    auto direction = [&](size_t from, size_t to) {
        Vector2 way = line[to].place - line[from].place;
        return way / way.Length();
    };
    // A fan around `middle` from one side of the line to another.
    auto fan = [&](const LinePoint& point, uint32_t middle, uint32_t from, uint32_t to, Vector2 start,
                   float turn, float across) {
        // A quarter turn of 1.57 needs 5 steps, so 4 new rim points; the last triangle ends on the
        // existing `to`, which leaves no gap.
        int steps = std::clamp(int(std::ceil(std::abs(turn) / 0.35f)), 1, MOST_JOINT_STEPS);
        uint32_t previous = from;
        for (int n = 1; n < steps; ++n) {
            float angle = turn * float(n) / float(steps), sine = std::sin(angle), cosine = std::cos(angle);
            Vector2 side{start.x * cosine - start.y * sine, start.x * sine + start.y * cosine};
            uint32_t next = add(point.place + side, point, across);
            triangle(middle, previous, next);
            previous = next;
        }
        triangle(middle, previous, to);
    };

    // The previous joint's outgoing corners wait here for the next stretch; the first joint's
    // incoming ones wait for the closing stretch.
    uint32_t firstLeft = 0, firstRight = 0, left = 0, right = 0;
    for (size_t n = 0; n < count; ++n) {
        const LinePoint& point = line[n];
        float half = point.width * 0.5f;
        bool isStart = !closed && n == 0, isEnd = !closed && n == count - 1;
        Vector2 in = isStart ? direction(0, 1) : direction((n + count - 1) % count, n);
        Vector2 out = isEnd ? in : direction(n, (n + 1) % count);
        // Sides point to the left of the way: going along (1, 0), the side is (0, half). The
        // texture runs from 0 on the right to 1 on the left.
        Vector2 inSide = Vector2{-in.y, in.x} * half, outSide = Vector2{-out.y, out.x} * half;
        if (n > 0 && point.width > 0) {
            along += (point.place - line[n - 1].place).Length() / point.width * share;
        }
        uint32_t inLeft, inRight, outLeft, outRight;
        float turn = std::atan2(Cross(in, out), Dot(in, out));
        // Ends and nearly straight joints need no fan, so both stretches share one pair of
        // corners.
        if (isStart || isEnd || std::abs(turn) < 0.01f) {
            inLeft = outLeft = add(point.place + inSide, point, 1);
            inRight = outRight = add(point.place - inSide, point, 0);
            if ((isStart || isEnd) && roundEnds && half > 0) {
                // The whole rim of a round end is an edge of the line.
                uint32_t middle = add(point.place, point, 0.5f);
                // Turning this side by half a circle counter-clockwise leads around the outside:
                // backwards at the start, forwards at the end.
                Vector2 side = isStart ? inSide : -inSide;
                uint32_t from = add(point.place + side, point, 1), to = add(point.place - side, point, 1);
                fan(point, middle, from, to, side, FixedMath::PI, 1);
            }
        } else {
            // The inner corner lies where both sides meet, but never past the middle of a stretch.
            float shorter = std::min(
                (point.place - line[(n + count - 1) % count].place).Length(),
                (line[(n + 1) % count].place - point.place).Length());
            Vector2 bisector = inSide + outSide;
            // When the line turns straight back, the two sides cancel out and give no direction;
            // the inner corner then lies back along the stretch.
            if (bisector.LengthSquared() < 1e-12f) bisector = turn > 0 ? -in : in;
            float sine = std::sin(std::abs(turn) * 0.5f), cosine = std::cos(turn * 0.5f);
            // Half a width of 0.5 in a quarter turn reaches 0.5 / 0.707 = 0.707. If the shorter
            // stretch is only 0.6 long, the reach is 0.3 / 0.707 = 0.424, which is 0.3 along it.
            // Comparing products avoids dividing by a cosine near 0.
            float reach = half * sine < shorter * 0.5f * cosine ? half / cosine : shorter * 0.5f / sine;
            Vector2 inner = bisector * (reach / bisector.Length());
            bool turnsLeft = turn > 0;
            if (turnsLeft) {
                inLeft = outLeft = add(point.place + inner, point, 1);
                inRight = add(point.place - inSide, point, 0);
                outRight = add(point.place - outSide, point, 0);
                // The rim is round about the point itself, but its triangles meet in the inner
                // corner, so they join the stretches without overlapping them.
                fan(point, inLeft, inRight, outRight, -inSide, turn, 0);
            } else {
                inRight = outRight = add(point.place - inner, point, 0);
                inLeft = add(point.place + inSide, point, 1);
                outLeft = add(point.place + outSide, point, 1);
                fan(point, inRight, inLeft, outLeft, inSide, turn, 1);
            }
        }
        if (n == 0) {
            firstLeft = inLeft;
            firstRight = inRight;
        } else {
            // Joins the previous joint's outgoing corners to this one's incoming corners.
            triangle(right, inRight, inLeft);
            triangle(inLeft, left, right);
        }
        left = outLeft;
        right = outRight;
    }
    if (!closed) return;
    // Back at the start, but with the texture going on.
    if (line[0].width > 0) along += (line[0].place - line[count - 1].place).Length() / line[0].width * share;
    // The first corners have texture place 0, so using them again would run the texture backwards
    // over the last stretch. In a square with sides of 1, a width of 0.5 and a share of 1, the
    // corners lie at 0, 2, 4 and 6, and these copies at 8.
    for (uint32_t* end : {&firstLeft, &firstRight}) {
        Vertex copy = vertices[*end];
        copy.u = along;
        *end = uint32_t(vertices.size());
        vertices.push_back(copy);
    }
    triangle(right, firstRight, firstLeft);
    triangle(firstLeft, left, right);
}

}
