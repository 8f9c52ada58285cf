/*
 * Builds the addresses of interface pictures, such as "ui/icons[coin]", and looks up palette
 * colours by name, loading the palette through GetColors before the search.
 */
#include "src/shared/texts/Texts.h"

#include "engine/base/Log.h"
#include "engine/object/FieldText.h"
#include "src/shared/core/Colors.h"

namespace Brastel {

std::string UiSprite(std::string_view atlas, std::string_view name) {
    return "ui/" + std::string(atlas) + "[" + std::string(name) + "]";
}

Color PaletteColor(std::string_view name) {
    GetColors();  // reads the palette, whoever asks first
    Color color = Color::White();
    if (!FindNamedColor(name, color)) Log::Error("the palette has no colour " + std::string(name));
    return color;
}

}
