/*
 * Makes one Material for each Blending and hands out that same object whenever code or a field's
 * text asks for it.
 */
#include "engine/draw/Material.h"

#include <array>

namespace Brastel {

const std::shared_ptr<const Material>& Material::Plain(Blending blending) {
    static const auto PLAIN = [] {
        std::array<std::shared_ptr<const Material>, EnumCount<Blending>()> materials;
        for (const auto& [name, value] : ENUM_ENTRIES<Blending>) {
            materials[size_t(value)] = std::make_shared<Material>(Material{value});
        }
        return materials;
    }();
    // A number that is no named Blending takes the first material instead of reading beyond the
    // array.
    return PLAIN[EnumName(blending).empty() ? 0 : size_t(blending)];
}

bool ParseField(std::string_view text, std::shared_ptr<const Material>& material) {
    Blending blending;
    if (!TryParseEnum(text, blending)) return false;
    material = Material::Plain(blending);
    return true;
}

}
