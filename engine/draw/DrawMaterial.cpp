/*
 * Keeps one shared, constant material for each blending, built together on first use, so that
 * templates naming a blending all get the same object.
 */
#include "engine/draw/DrawMaterial.h"

#include <array>

namespace Brastel {

const std::shared_ptr<const DrawMaterial>& DrawMaterial::Plain(Blending blending) {
    static const auto PLAIN = [] {
        std::array<std::shared_ptr<const DrawMaterial>, EnumCount<Blending>()> materials;
        for (const auto& [name, value] : ENUM_ENTRIES<Blending>) {
            materials[size_t(value)] = std::make_shared<DrawMaterial>(DrawMaterial{value});
        }
        return materials;
    }();
    // A value without a name gets entry 0, which is ALPHA's, instead of an index past the array.
    return PLAIN[EnumName(blending).empty() ? 0 : size_t(blending)];
}

bool ParseField(std::string_view text, std::shared_ptr<const DrawMaterial>& material) {
    Blending blending;
    if (!TryParseEnum(text, blending)) return false;
    material = DrawMaterial::Plain(blending);
    return true;
}

}
