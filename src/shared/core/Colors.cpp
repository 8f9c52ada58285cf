/*
 * Turns the JSON palette into one Colors object, which is read at the first call and then shared.
 * The described members drive the reading: the name of each is the key under which its value is
 * looked up.
 */
#include "src/shared/core/Colors.h"

#include "engine/base/Error.h"
#include "engine/content/ContentFiles.h"
#include "engine/data/ColorText.h"
#include "engine/data/Json.h"
#include "engine/object/FieldText.h"

namespace Brastel {

namespace {

Color ReadColor(const Json& text) {
    Color color;
    if (TryParseColor(text.ToText(), color)) return color;
    throw InvalidDataError("The palette holds " + text.ToText() + ", which is not a colour");
}

Colors ReadColors() {
    const std::optional<Bytes> text = ReadContentFile("text", "data/colors");
    if (!text) throw MissingValueError("The content has no palette");
    const Json document = Json::Parse(AsText(*text));
    Colors colors;
    VisitMembers(std::type_identity<Colors>{}, [&](std::string_view name, auto member) {
        const Json& value = document[name];
        // The type of the member decides: a single colour is also registered under its name, while
        // the elements of a list get none.
        if constexpr (std::is_same_v<decltype(member), Color Colors::*>) {
            colors.*member = ReadColor(value);
            SetNamedColor(std::string(name), colors.*member);
        } else {
            for (const Json& element : value.GetElements()) (colors.*member).push_back(ReadColor(element));
        }
    });
    return colors;
}

}

const Colors& GetColors() {
    // If reading throws, nothing is kept and the next call reads again.
    static const Colors COLORS = ReadColors();
    return COLORS;
}

}
