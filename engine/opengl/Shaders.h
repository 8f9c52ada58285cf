// The programs that run on the graphics side. One draws everything, the other one blurs.
//
// The first comes in steps of what it can do, since a processor that stands in for a graphics card pays for
// every branch: PROGRAM is 0 for colours and boxes, 1 for textures too, 2 also for those drawn much smaller
// than they are, 3 for all.
#pragma once

namespace Brastel::Shaders {

// Colours are straight until they are mixed with what lies behind; then they are multiplied by their alpha.
inline constexpr const char* VERTEX = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;

layout(location = 0) in vec2 place;
layout(location = 1) in vec2 texturePlace;
layout(location = 2) in vec4 shapeIn;
layout(location = 3) in vec4 areaIn;
layout(location = 4) in vec4 colorIn;
layout(location = 5) in vec4 secondIn;
layout(location = 6) in vec4 tintIn;
layout(location = 7) in ivec2 layersIn;
layout(location = 8) in int flagsIn;
layout(location = 9) in int motion;

uniform vec4 viewAxes;
uniform vec2 viewOrigin;
uniform sampler2D motions;

out vec2 at;
out vec4 color;
flat out vec4 shape, area, second, tint;
flat out ivec2 layers;
flat out int flags;

void main() {
    vec2 p = place;
    if (motion > 0) {
        vec4 axes = texelFetch(motions, ivec2(0, motion), 0);
        p = axes.xy * p.x + axes.zw * p.y + texelFetch(motions, ivec2(1, motion), 0).xy;
    }
    gl_Position = vec4(viewAxes.xy * p.x + viewAxes.zw * p.y + viewOrigin, 0.0, 1.0);
    at = texturePlace;
    color = colorIn;
    shape = shapeIn;
    area = areaIn;
    second = secondIn;
    tint = tintIn;
    layers = layersIn;
    flags = flagsIn;
}
)";

// The text has no #version line, unlike the other programs here: that line, which must come first,
// and a definition of PROGRAM have to be put before it. main takes across and up before anything
// branches, because derivatives are undefined where neighbouring pixels take different branches;
// Sample reads with textureLod or texelFetch, which need none. From its first line on, c is
// multiplied by its alpha, so a cover scales all four channels at once and ADDITIVE only has to
// clear alpha. In BoxCover, with edge 0 or more, a pixel on the outline has outside 0 and gets
// 0.5.
inline constexpr const char* FRAGMENT = R"(precision highp float;
precision highp int;
precision highp sampler2DArray;

in vec2 at;
in vec4 color;
flat in vec4 shape, area, second, tint;
flat in ivec2 layers;
flat in int flags;

uniform sampler2DArray page;
uniform vec4 screen;  // from a pixel's place to its share of the screen: factor, offset

out vec4 result;

const int TEXTURE = 1, REPEAT = 2, GRADIENT = 4, ADDITIVE = 8, BOX = 16, HOLE = 32, BEHIND = 64, THIN = 128;

vec2 across, up;  // from this pixel to its neighbours, in shares of the texture

// Bilinear inside the area: never a neighbour's pixel, and smooth over the seam of what repeats.
vec4 Sample(vec4 area, int layer, vec2 share, bool repeats) {
    vec2 pixel = share * area.zw;
#if PROGRAM > 2
    if (repeats) {
        pixel -= 0.5;
        vec2 low = floor(pixel), part = pixel - low;
        ivec2 from = ivec2(area.xy + mod(low, area.zw)), to = ivec2(area.xy + mod(low + 1.0, area.zw));
        return mix(mix(texelFetch(page, ivec3(from, layer), 0), texelFetch(page, ivec3(to.x, from.y, layer), 0), part.x),
                   mix(texelFetch(page, ivec3(from.x, to.y, layer), 0), texelFetch(page, ivec3(to, layer), 0), part.x),
                   part.y);
    }
#endif
    vec2 low = area.xy + 0.5, high = area.xy + area.zw - 0.5, whole = vec2(textureSize(page, 0).xy);
    pixel += area.xy;
#if PROGRAM > 1
    // A picture that is drawn much smaller than it is: the mean of four places, so that no detail flickers.
    vec2 x = across * area.zw * 0.25, y = up * area.zw * 0.25;
    if (dot(x, x) + dot(y, y) > 0.25) {
        return 0.25 * (textureLod(page, vec3(clamp(pixel - x - y, low, high) / whole, float(layer)), 0.0) +
                       textureLod(page, vec3(clamp(pixel + x - y, low, high) / whole, float(layer)), 0.0) +
                       textureLod(page, vec3(clamp(pixel - x + y, low, high) / whole, float(layer)), 0.0) +
                       textureLod(page, vec3(clamp(pixel + x + y, low, high) / whole, float(layer)), 0.0));
    }
#endif
    return textureLod(page, vec3(clamp(pixel, low, high) / whole, float(layer)), 0.0);
}

// How much of the pixel the rounded box covers. `edge` above 0 is a border; below 0, the width of a soft edge.
float BoxCover(vec2 halfSize, float radius, float edge, float pixelSize, out float border) {
    vec2 corner = abs((at - 0.5) * 2.0 * halfSize) - halfSize + radius;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - radius;
    border = edge > 0.0 ? clamp(0.5 + (outside + edge) / pixelSize, 0.0, 1.0) : 0.0;
    if (edge >= 0.0) return clamp(0.5 - outside / pixelSize, 0.0, 1.0);
    float soft = clamp(0.5 + outside / edge, 0.0, 1.0);
    return soft * soft * (3.0 - 2.0 * soft);
}

void main() {
    across = dFdx(at);
    up = dFdy(at);
    vec4 c = vec4(color.rgb * color.a, color.a);
#if PROGRAM > 2
    if ((flags & GRADIENT) != 0) {
        float share = Sample(shape, layers.y, at, false).r;
        c = mix(vec4(second.rgb * second.a, second.a), c, share);
    }
#endif
#if PROGRAM > 0
    if ((flags & TEXTURE) != 0) {
        bool behind = (flags & BEHIND) != 0;
        vec2 share = behind ? gl_FragCoord.xy * screen.xy + screen.zw : at;
        c *= Sample(area, layers.x, share, (flags & REPEAT) != 0);
    }
#endif
    c.rgb = mix(c.rgb, tint.rgb * c.a, tint.a);
    if ((flags & BOX) != 0) {
        float pixelSize = length(vec4(across, up) * shape.xyxy) * 1.41421356, border;
        float cover = BoxCover(shape.xy, shape.z, shape.w, max(pixelSize, 1e-6), border);
        c = mix(c, vec4(second.rgb * second.a, second.a), border);
        c *= (flags & HOLE) != 0 ? 1.0 - cover : cover;
    }
    if ((flags & THIN) != 0) {
        float pixelSize = max(length(vec2(across.y, up.y)), 1e-6);
        c *= clamp((0.5 - abs(at.y - 0.5)) / pixelSize, 0.0, 1.0);
    }
    if ((flags & ADDITIVE) != 0) c.a = 0.0;
    // Less than half a step of noise: what has an exact colour keeps it, and gradients have no bands.
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    c.rgb += (noise - 0.5) * (0.96 / 255.0);
    result = c;
}
)";

// Three vertices without any buffer make one triangle that covers the whole target: gl_VertexID 0,
// 1 and 2 give at (0, 0), (2, 0) and (0, 2), and at * 2 - 1 puts them at (-1, -1), (3, -1) and
// (-1, 3). What lies beyond 1 is clipped, so at runs from 0 to 1 over the visible part; the corner
// (1, 1) lies on the long side and gets at (1, 1). The draw has to use the vertices 0 to 2, since
// other numbers all fall on (0, 0) and cover nothing.
inline constexpr const char* BLUR_VERTEX = R"(#version 300 es
precision highp float;
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";

// The pixel counts four times and its four diagonal neighbours once each; the division by 8 makes
// the weights sum to 1, so an even area keeps its colour. A centre of 1 among neighbours of 0
// becomes 0.5. The two bits of n choose the corner: 0 is (-1, -1), 1 is (-1, 1), 2 is (1, -1) and
// 3 is (1, 1). step is in shares of the texture, not in pixels: on a side of 200 pixels, one pixel
// is 0.005. Only layer 0 of page is read, so a picture has to lie there to be blurred.
inline constexpr const char* BLUR_FRAGMENT = R"(#version 300 es
precision highp float;
precision highp sampler2DArray;
in vec2 at;
uniform sampler2DArray page;
uniform vec2 step;
out vec4 result;
void main() {
    vec4 sum = texture(page, vec3(at, 0.0)) * 4.0;
    for (int n = 0; n < 4; ++n) {
        vec2 side = vec2(n < 2 ? -1.0 : 1.0, (n & 1) == 0 ? -1.0 : 1.0);
        sum += texture(page, vec3(at + side * step, 0.0));
    }
    result = sum / 8.0;
}
)";

}
