/*
 * Keeps the styles of the theme in tables filled from XML, first the built-in theme and then
 * whatever Load adds on top. Entries are stored under their full names, such as "button pressed";
 * Box and Text gather the variants of one name into a StateStyles on first request. These hold
 * pointers to the stored styles and are resolved again after each load, so references handed out
 * earlier show the new theme.
 */
#include "engine/widgets/Theme.h"

#include <map>
#include <pugixml.hpp>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/object/FieldText.h"
#include "engine/widgets/DefaultTheme.h"

namespace Brastel {

namespace {

// The transparent comparison allows lookups by string_view, and a map's nodes keep their addresses
// when others are added, which the pointers in StateStyles rely on.
template <class T>
using Named = std::map<std::string, T, std::less<>>;

struct Tables {
    Named<BoxStyle> boxes;
    Named<SpacingStyle> spacings;
    Named<StateStyles<BoxStyle>> boxStates;
    Named<StateStyles<TextStyle>> textStates;
};

// The tables without the built-in theme being ensured. AddEntries and FindBox need this one: they
// run while Get is still initializing its static, and must not enter it again.
Tables& Raw() {
    static Tables tables;
    return tables;
}

// Writes the attributes over a copy of the base style. An attribute that matches no field, or
// whose value can't be parsed, throws.
template <class Style>
Style Read(pugi::xml_node entry, Style style) {
    for (pugi::xml_attribute attribute : entry.attributes()) {
        std::string_view name = attribute.name();
        if (name == "name" || name == "base") continue;
        bool fits = false;
        VisitFields(style, [&](std::string_view field, auto& value) {
            if (field == name) fits = ParseField(std::string_view(attribute.value()), value);
        });
        if (fits) continue;
        throw FormatError(
            "theme: " + std::string(entry.name()) + " \"" + entry.attribute("name").value() +
            "\" can't have " + attribute.name() + "=\"" + attribute.value() + "\"");
    }
    return style;
}

// Fills in the states of a style; `find` answers null for a name that the theme lacks.
template <class Style, class Find>
void Resolve(StateStyles<Style>& states, const std::string& name, Find&& find) {
    static constexpr const char* TOUCHES[] = {"", " hovered", " pressed", " disabled"};
    for (int isOn = 0; isOn < 2; ++isOn) {
        const Style* plain = isOn ? find(name + " on") : find(name);
        // The row for "off" is filled first, so its plain style is there to stand in for a missing
        // "on".
        if (!plain) plain = states.styles[0][0];
        for (int touch = 0; touch < 4; ++touch) {
            const Style* own = touch > 0 ? find(name + (isOn ? " on" : "") + TOUCHES[touch]) : nullptr;
            // A missing "button on disabled" falls back to "button disabled" before "button on".
            // Other touches go straight to the plain style of their row, so "button pressed" isn't
            // used while the button is on.
            if (!own && touch == ControlState::DISABLED) own = find(name + TOUCHES[touch]);
            states.styles[isOn][touch] = own ? own : plain;
        }
    }
}

const BoxStyle* FindBox(const std::string& name) {
    auto found = Raw().boxes.find(name);
    return found == Raw().boxes.end() ? nullptr : &found->second;
}

const TextStyle* FindText(const std::string& name) {
    return HasTextStyle(name) ? &FindTextStyle(name) : nullptr;
}

void AddEntries(std::string_view xml) {
    pugi::xml_document document;
    pugi::xml_parse_result parsed = document.load_buffer(xml.data(), xml.size());
    if (!parsed) throw FormatError(std::string("theme: ") + parsed.description());
    Tables& tables = Raw();
    for (pugi::xml_node entry : document.document_element().children()) {
        if (entry.type() != pugi::node_element) continue;
        std::string_view kind = entry.name();
        std::string name = entry.attribute("name").value(), base = entry.attribute("base").value();
        if (kind == "Color") {
            Color color;
            if (!ParseField(std::string_view(entry.attribute("value").value()), color)) {
                throw FormatError("theme: the color \"" + name + "\" can't be read");
            }
            SetNamedColor(name, color);
        } else if (kind == "Text") {
            SetTextStyle(name, Read(entry, HasTextStyle(base) ? FindTextStyle(base) : TextStyle{}));
        } else if (kind == "Box") {
            // The base is copied as it is now: it has to come earlier, and later changes to it
            // don't reach this box. A box can name itself as base to change a few fields of its
            // earlier definition.
            tables.boxes[name] = Read(entry, FindBox(base) ? *FindBox(base) : BoxStyle{});
        } else if (kind == "Spacing") {
            tables.spacings[name] = Read(entry, SpacingStyle{});
        } else {
            throw FormatError("theme: there is no kind \"" + std::string(kind) + "\"");
        }
    }
    // Only after all entries, since a variant may follow its plain style or be new to a name that
    // was already resolved.
    for (auto& [name, states] : tables.boxStates) Resolve(states, name, FindBox);
    for (auto& [name, states] : tables.textStates) Resolve(states, name, FindText);
}

Tables& Get() {
    static const bool STARTED = (AddEntries(DEFAULT_THEME), true);
    (void)STARTED;
    return Raw();
}

}

void Theme::Load(std::string_view xml) {
    // Loads the built-in theme first, so that the entries given here override it and not the
    // reverse.
    Get();
    AddEntries(xml);
}

const StateStyles<BoxStyle>& Theme::Box(std::string_view name) {
    Tables& tables = Get();
    auto [found, isNew] = tables.boxStates.try_emplace(std::string(name));
    if (isNew) {
        if (!tables.boxes.contains(name)) {
            Log::Warning("the theme has no box \"" + std::string(name) + "\"");
            // Adds a default box, so that Resolve has a plain style to point to. HasBox answers
            // true for the name from then on.
            tables.boxes[std::string(name)];
        }
        Resolve(found->second, found->first, FindBox);
    }
    return found->second;
}

const StateStyles<TextStyle>& Theme::Text(std::string_view name) {
    Tables& tables = Get();
    auto [found, isNew] = tables.textStates.try_emplace(std::string(name));
    if (isNew) {
        FindTextStyle(name);
        Resolve(found->second, found->first, FindText);
    }
    return found->second;
}

bool Theme::HasBox(std::string_view name) { return Get().boxes.contains(name); }
bool Theme::HasSpacing(std::string_view name) { return Get().spacings.contains(name); }

const SpacingStyle& Theme::Spacing(std::string_view name) {
    Tables& tables = Get();
    if (!tables.spacings.contains(name)) {
        Log::Warning("the theme has no spacing \"" + std::string(name) + "\"");
    }
    // Adds an unknown name with default values, so the warning comes once for each name.
    return tables.spacings[std::string(name)];
}

}
