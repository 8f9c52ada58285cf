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

    // The project's layers from back to front, once at its start; "Default" stands where it is named, else
    // behind all.
    static void SetOrder(std::span<const std::string_view> names);
    // An unknown name is "Default", with a line in the log.
    static SortingLayer Named(std::string_view name);

    auto operator<=>(const SortingLayer&) const = default;
};
bool ParseField(std::string_view text, SortingLayer& layer);

// Render layers are numbers (Object::RenderLayer), given to names at their first use. There are 64 of them.
inline constexpr int DEFAULT_RENDER_LAYER = 0;
int RenderLayerNamed(std::string_view name);

// A set of render layers, for cameras; at first all of them.
struct RenderLayers {
    uint64_t bits = ~uint64_t(0);

    static RenderLayers Only(std::string_view name) { return {uint64_t(1) << RenderLayerNamed(name)}; }
    bool Has(int layer) const { return bits >> layer & 1; }
    bool operator==(const RenderLayers&) const = default;
};
bool ParseField(std::string_view text, RenderLayers& layers);  // names, or "!name" for all others

}
