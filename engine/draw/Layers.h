// Two kinds of layers, both known by name.
//
// Sorting layers decide what is drawn over what. Render layers decide which cameras see an object.
#pragma once

#include <compare>
#include <cstdint>
#include <span>
#include <string_view>

namespace Brastel {

struct SortingLayer {
    int32_t place = 0;  // the larger lies further in front

    // The project's layers from back to front; "Default" stands where it is named, else behind all.
    static void SetOrder(std::span<const std::string_view> names);
    // An unknown name is "Default", with a line in the log.
    static SortingLayer Named(std::string_view name);

    auto operator<=>(const SortingLayer&) const = default;
};
bool ParseField(std::string_view text, SortingLayer& layer);

// Render layers are numbers (Object::RenderLayer), given to names at their first use. There are 64 of them.
inline constexpr int DEFAULT_RENDER_LAYER = 0;
int RenderLayerNamed(std::string_view name);

// A set of render layers, for cameras.
using RenderLayers = uint64_t;
inline constexpr RenderLayers ALL_RENDER_LAYERS = ~RenderLayers(0);
inline RenderLayers OnlyRenderLayer(std::string_view name) {
    return RenderLayers(1) << RenderLayerNamed(name);
}

}
