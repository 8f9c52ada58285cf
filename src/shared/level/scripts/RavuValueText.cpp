/*
 * Turns value trees and whole scripts into text, either as rich text with colours or as plain text
 * to share. Writer walks a tree depth first and appends to one string: operators appear by the
 * name of their type, leaves by their content, with ids looked up in the script and the level.
 * ToValueString and ToObjectLines use its rich form. ToShareString uses the plain one and adds its
 * own headings to the same string between the values.
 */
#include "src/shared/level/scripts/RavuValueText.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/RichText.h"
#include "src/shared/core/Colors.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/scripts/TransitionType.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

using enum RavuValueType;
using StringUtils::NicifySlug;

namespace {

constexpr std::string_view NOTHING = "--", END_COLOR = "</color>";

// Seven characters hold a # and six hex digits, which leaves out any alpha after them.
std::string ColorTag(Color color) { return "<color=" + ToText(color).substr(0, 7) + ">"; }

// With three decimals at most.
std::string NumberText(float value) {
    // Infinities and NaN have no thousandths, and converting them to an integer below would be
    // undefined.
    if (!std::isfinite(value)) return ToText(value);
    // Halves are those of the number as it is written, not of its nearest binary neighbour.
    double written = std::stod(ToText(value));
    // From 2^23 = 8388608 on a float has no fraction, so nothing is lost by cutting at the point
    // here. It also keeps the product with 1000 below within the range of int64_t.
    constexpr double NO_DECIMALS_LEFT = 1e7;
    if (std::abs(written) >= NO_DECIMALS_LEFT) {
        std::string digits = std::to_string(written);
        return digits.substr(0, digits.find('.'));
    }
    // For example, the float nearest to 0.0025 is about 0.00249999994 and would round down to 2
    // thousandths. Read back from the text 0.0025 it gives 2.5, which rounds away from zero to 3,
    // so the result is 0.003.
    auto thousandths = int64_t(std::round(written * 1000));
    // Adding 1000 ensures at least four digits, so the last three are the decimals with their
    // leading zeros: 1.05 gives 1050, then 2050, then "050". The sign is left for the end, since
    // -0.5 has the whole part 0 and would lose it.
    std::string text = std::to_string(std::abs(thousandths) + 1000);
    std::string whole = std::to_string(std::abs(thousandths) / 1000), decimals = text.substr(text.size() - 3);
    // Strips trailing zeros, "050" to "05". For "000" nothing is found, and npos + 1 wraps to 0,
    // which erases it all; the point is then left out too.
    decimals.erase(decimals.find_last_not_of('0') + 1);
    return (thousandths < 0 ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

// Only the first # splits: "shapes_decoration#square" becomes two names with the separator between
// them. A text without one is a single name.
std::string SpriteText(const std::string& sprite, std::string_view separator) {
    size_t end = sprite.find('#');
    if (end == std::string::npos) return NicifySlug(sprite);
    return NicifySlug(sprite.substr(0, end)).append(separator) + NicifySlug(sprite.substr(end + 1));
}

// Keeps a reference to the level and a plain pointer to the script, so both must outlive it.
// Successive calls of Write add to the same text.
class Writer {
public:
    Writer(const LevelData& level, const RavuScript* script, bool isPlain)
        : level(level), script(script), isPlain(isPlain) {}

    void Write(const RavuValue& value, int depth);

    std::string text;
    // Counts the lines made by Write and NewLine, not the headings that ToShareString adds to the
    // text itself.
    int lineCount = 0;

private:
    // For a node that takes several lines: indents like the node's first line, two spaces for each
    // depth.
    void NewLine(int depth) {
        text += '\n';
        text.append(size_t(depth) * 2, ' ');
        ++lineCount;
    }
    std::string Leaf(const RavuValue& value, bool isColored, int depth);
    std::string ColorText(const RavuValue& value) const;
    std::string ObjectText(int32_t id) const;
    // Names and strings come from authors and may contain tags, which rich text would take for
    // markup. Plain text shows them as they are.
    std::string Escaped(std::string_view own) const { return isPlain ? std::string(own) : EscapeTags(own); }
    template <class... Arguments>
    std::string Missing(std::string_view key, const Arguments&... arguments) const {
        std::string found = Localization::Get(key, arguments...);
        return isPlain ? found : ColorTag(GetColors().inputErrorColor) + found.append(END_COLOR);
    }
    template <class List>
    std::string NameIn(const List& list, int32_t id, std::string_view missingKey) const {
        auto found = std::ranges::find(list, id, [](const auto& record) { return record->id; });
        return found == list.end() ? Missing(missingKey) : Escaped((*found)->name);
    }

    const LevelData& level;
    const RavuScript* script;
    const bool isPlain;
};

// Writes the node and then its operands one deeper. The text ends without a line break, so the
// caller adds one if more is to follow.
void Writer::Write(const RavuValue& value, int depth) {
    ++lineCount;
    text.append(size_t(depth) * 2, ' ');
    std::string_view name = EnumName(value.type);
    // Leaves here are the types with content or a name to show. A query without operands, such as
    // OBJECT_PLAYER, isn't one: its type is its text.
    bool isLeaf = name.ends_with("_CONSTANT") || IsVariable(value.type) || IsParameter(value.type);
    // A lone constant, variable or parameter at the root stays without a depth colour.
    bool isColored = !isPlain && (depth > 0 || !isLeaf);
    if (isColored) {
        const std::vector<Color>& palette = GetColors().ravuValueColors;
        // Colours repeat when the tree is deeper than the palette, which must not be empty: with 4
        // colours, depth 5 takes the one at index 1.
        text += ColorTag(palette[size_t(depth) % palette.size()]);
    }
    if (isLeaf) {
        text += Leaf(value, isColored, depth);
    } else {
        text += RavuValueText::Type(value.type);
    }
    // Closed before the operands are written, so that colour spans of different depths never nest.
    if (isColored) text += END_COLOR;
    // A leaf may still hold stored operands that its type doesn't use; they aren't shown.
    if (isLeaf || !value.subValues) return;
    for (const RavuValuePtr& operand : *value.subValues) {
        text += '\n';
        Write(*operand, depth + 1);
    }
}

// Returns the text for Write to append, except that a set of objects first adds its lines to the
// text directly.
std::string Writer::Leaf(const RavuValue& value, bool isColored, int depth) {
    int32_t id = value.intValue;
    const std::string own = value.stringValue.value_or("");
    switch (value.type) {
        case BOOL_CONSTANT:
            return value.boolValue ? "true" : "false";
        case INT_CONSTANT:
            return ToText(id);
        case FLOAT_CONSTANT:
            return NumberText(value.floatValue);
        case STRING_CONSTANT:
            return Escaped(own);
        case VECTOR_CONSTANT:
            return "(" + NumberText(value.vectorValue.x) + ", " + NumberText(value.vectorValue.y) + ")";
        case COLOR_CONSTANT:
            return ColorText(value);
        case SOUND_CONSTANT:
            return Escaped(NicifySlug(own));
        case MUSIC_CONSTANT: {
            // The slug "_none" stands for no music and gets a localized text in place of its own
            // name.
            if (own != "_none") return Escaped(NicifySlug(own));
            std::string none = Localization::Get("no_music");
            return isColored ? none : NicifySlug(none);
        }
        case TRANSITION_CONSTANT:
            return NicifySlug(ToText(TransitionType(id)));
        case EASING_CONSTANT:
            return NicifySlug(ToText(EasingType(id)));
        case SPRITE_CONSTANT:
            return Escaped(SpriteText(own, isColored ? "/" : " / "));
        case OBJECT_CONSTANT:
            return ObjectText(id);
        case OBJECT_SET_CONSTANT: {
            constexpr size_t MOST = 5;
            if (!value.intListValue || value.intListValue->empty()) return std::string(NOTHING);
            const std::vector<int32_t>& ids = *value.intListValue;
            // With 7 ids this writes five objects on five lines, and the dots returned below
            // follow the fifth on its line. NewLine adds four to the count, as Write has counted
            // the first line already.
            for (size_t n = 0; n < std::min(MOST, ids.size()); ++n) {
                if (n > 0) NewLine(depth);
                text += ObjectText(ids[n]);
            }
            return ids.size() > MOST ? "..." : "";
        }
        case SCRIPT_CONSTANT: {
            if (id == 0) return std::string(NOTHING);
            const auto* found = level.ravuScripts.Find(id);
            return found ? Escaped((*found)->name) : Missing("missing_script");
        }
        case LAYER_CONSTANT: {
            if (id < 1) return std::string(NOTHING);
            std::shared_ptr<RavuLayer> layer = level.GetRavuLayer(id);
            return layer ? Escaped(layer->GetName()) : Missing("missing_layer");
        }
        default:
            break;
    }
    // Only variables and parameters should get this far: their types have no case above.
    if (id == 0) return std::string(NOTHING);
    if (IsParameter(value.type)) {
        return script ? NameIn(script->parameters, id, "missing_parameter") : Missing("missing_parameter");
    }
    // Variables of the script come before those of the level, so an id present in both gives the
    // script's name.
    bool isLocal =
        script && std::ranges::find(script->variables, id, &RavuVariable::id) != script->variables.end();
    if (isLocal) return NameIn(script->variables, id, "missing_variable");
    const auto* found = level.variables.Find(id);
    return found ? Escaped((*found)->name) : Missing("missing_variable");
}

// A square of it over a chequered one, as it may be transparent.
std::string Writer::ColorText(const RavuValue& value) const {
    std::string color = ToText(value.colorValue);
    if (isPlain) return color;
    return "<sprite name=\"color_background\"><color=" + color +
           "><sprite name=\"color_square\" tint=1></color>";
}

std::string Writer::ObjectText(int32_t id) const {
    if (id < 1) return std::string(NOTHING);
    std::shared_ptr<RavuObjectData> object = level.GetRavuObject(id);
    const auto* prefab = object ? GetLevelCatalogue().ravuPrefabs.Find(object->prefabId) : nullptr;
    // An object whose prefab isn't in the catalogue counts as missing too, since its name comes
    // from the prefab's type.
    if (!prefab) return Missing("missing_object", id);
    return NicifySlug(ToText((*prefab)->info->type)) + " " + std::to_string(id);
}

}

std::string RavuValueText::Type(RavuValueType type) {
    std::string_view name = EnumName(type);
    // Cuts off the category and the underscore: BOOL_PLAYER_ON_GROUND loses the five characters of
    // "BOOL_". A number outside the enumeration makes GetCategory throw.
    return NicifySlug(name.substr(EnumName(GetCategory(type)).size() + 1));
}

std::string RavuValueText::ToValueString(
    const RavuValue& value, const LevelData& level, const RavuScript* script, int* lineCount) {
    Writer writer(level, script, false);
    writer.Write(value, 0);
    if (lineCount) *lineCount = writer.lineCount;
    return std::move(writer.text);
}

std::string RavuValueText::ToObjectLines(const std::vector<int32_t>& ids, const LevelData& level) {
    std::string lines;
    for (int32_t id : ids) {
        if (!lines.empty()) lines += '\n';
        // Each id becomes a constant at the root, so it has no depth colour and the limit of five
        // for sets doesn't apply. Missing objects still stand out.
        lines += ToValueString({.type = OBJECT_CONSTANT, .intValue = id}, level, nullptr);
    }
    return lines;
}

std::string RavuValueText::ToShareString(const RavuScript& script, const LevelData& level) {
    Writer writer(level, &script, true);
    // Headings and values must go to the same string to stay in order.
    std::string& text = writer.text;
    auto line = [&](const std::string& content) { text += content + "\n"; };
    auto value = [&](const std::string& name, const RavuValue& content) {
        line("  " + name);
        // Depth 2 indents by four spaces, under the name with its two. The empty line after it
        // only ends the last line of the value.
        writer.Write(content, 2);
        line("");
    };
    auto numbered = [&](const auto& list, auto&& write) {
        for (size_t n = 0; n < list.size(); ++n) {
            // No line break here: the first line that the callback writes continues after the
            // number.
            text += std::to_string(n + 1) + ". ";
            write(*list[n]);
        }
    };
    auto declared = [](const auto& record) {
        return record.name + " (" + NicifySlug(EnumName(record.type)) + ")";
    };

    line(script.name + (script.function ? " (function)" : " (script)"));
    if (script.maxActivationCount != 0) line("Max activations: " + std::to_string(script.maxActivationCount));
    if (script.function) {
        line("Parameters");
        numbered(script.parameters, [&](const RavuScriptParameter& parameter) {
            line(declared(parameter));
            value("Default value", *parameter.defaultValue);
        });
    } else {
        line("Activations");
        numbered(script.activations, [&](const RavuScriptActivation& activation) {
            line(NicifySlug(EnumName(activation.type)));
            size_t n = 0;
            for (const RavuScriptActivationPropertySpec& property : activation.GetSpec().properties) {
                // Properties and values are matched by position. A trigger with too few values
                // makes this throw a ScriptError, and no text is returned.
                value(StringUtils::NicifyCamel(property.name), activation.Value(n++));
            }
        });
    }
    if (!script.variables.empty()) {
        line("Variables");
        numbered(script.variables, [&](const RavuVariable& variable) {
            line(declared(variable));
            value("Initial value", *variable.initialValue);
        });
    }
    line("Actions");
    numbered(script.actions, [&](const RavuScriptAction& action) {
        line(NicifySlug(EnumName(action.type)) + (action.wait ? "" : " (no wait)"));
        for (const RavuScriptActionPropertySpec& property : action.GetSpec().properties) {
            line("  " + std::string(property.name));
        }
    });
    // The name is a reference, so without the move the return would copy the string.
    return std::move(text);
}

}
