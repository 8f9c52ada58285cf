/*
 * Moves actions between their live form and texts by way of a list of properties, which each
 * action fills while it is constructed. Reading a record starts from a new action with its
 * defaults and sets properties by name; copying, describing and serializing run over the same
 * list, so none of them has to know the fields of a kind. How a property is converted to and from
 * text is chosen at compile time by its type.
 */
#include "src/shared/level/scripts/GameScriptAction.h"

#include "src/shared/texts/ValueText.h"

namespace Brastel {

namespace {

using PropertyType = GameScriptActionPropertyType;

// What a field of each type is to the editor, unless its declaration says more.
template <class T>
GameScriptActionPropertySpec SpecOf(std::string_view name) {
    GameScriptActionPropertySpec spec{.name = name};
    if constexpr (std::is_same_v<T, bool>) spec.type = PropertyType::BOOL;
    if constexpr (std::is_same_v<T, std::string>) spec.type = PropertyType::STRING;
    if constexpr (std::is_same_v<T, Color>) spec.type = PropertyType::COLOR;
    if constexpr (std::is_same_v<T, std::vector<int32_t>>) spec.type = PropertyType::LINK;
    if constexpr (std::is_same_v<T, GameScriptIntValue>) spec.type = PropertyType::INT;
    if constexpr (std::is_same_v<T, GameScriptFloatValue>) spec.type = PropertyType::FLOAT;
    if constexpr (std::is_same_v<T, GameScriptVector2Value>) spec.type = PropertyType::VECTOR2;
    // A bare id is a link to a single entity, while the vector above leaves maxLinks at 0.
    if constexpr (std::is_same_v<T, int32_t>) {
        spec.type = PropertyType::LINK;
        spec.maxLinks = 1;
    }
    if constexpr (DescribedEnum<T>) {
        spec.type = PropertyType::ENUM;
        for (const auto& [valueName, value] : ENUM_ENTRIES<T>) spec.enumValues.push_back(valueName);
    }
    return spec;
}

}

GameScriptAction::AnyProperty::AnyProperty(GameScriptAction& action, GameScriptActionPropertySpec spec)
    : spec(std::move(spec)) {
    // Only the address is kept, since the Property around this base isn't constructed yet and
    // can't take virtual calls. The pointers lead into the action itself, so a memberwise copy of
    // an action would point to the properties of its source; that is why Copy builds a new one.
    action.properties.push_back(this);
}

template <class T>
GameScriptAction::Property<T>::Property(GameScriptAction& action, std::string_view name, T startValue)
    : Property(action, SpecOf<T>(name), std::move(startValue)) {}

template <class T>
std::string GameScriptAction::Property<T>::ToText() const {
    if constexpr (requires { value.ToText(); }) {
        return value.ToText();
    } else {
        // Qualified, because the member ToText would hide the free function.
        return Brastel::ToText(value);
    }
}

template <class T>
void GameScriptAction::Property<T>::SetText(std::string_view text) {
    if constexpr (requires { value.Set(text); }) {
        value.Set(text);
    } else if constexpr (std::is_same_v<T, Color>) {
        // A colour that can't be read becomes white and doesn't stop the loading of its record.
        if (!TryParse(text, value)) value = Color::White();
    } else {
        value = Parse<T>(text);
    }
}

// ToText and SetText are defined in this file, so a type that isn't listed here fails to link. A
// new one also needs its pointer in GameScriptPropertyValue, which Get returns.
template class GameScriptAction::Property<bool>;
template class GameScriptAction::Property<int32_t>;
template class GameScriptAction::Property<std::string>;
template class GameScriptAction::Property<std::vector<int32_t>>;
template class GameScriptAction::Property<Color>;
template class GameScriptAction::Property<GameScriptValueType>;
template class GameScriptAction::Property<GameScriptIntValue>;
template class GameScriptAction::Property<GameScriptFloatValue>;
template class GameScriptAction::Property<GameScriptVector2Value>;

std::shared_ptr<GameScriptAction> GameScriptAction::Copy() const {
    // The same type gives the same properties in the same order. So index n pairs properties of
    // equal type, which the static_cast in CopyFrom relies on.
    std::shared_ptr<GameScriptAction> copy = Create(type);
    copy->wait = wait;
    for (size_t n = 0; n < properties.size(); ++n) copy->properties[n]->CopyFrom(*properties[n]);
    return copy;
}

GameScriptAction::AnyProperty* GameScriptAction::FindProperty(std::string_view name) const {
    for (AnyProperty* property : properties) {
        if (property->spec.name == name) return property;
    }
    return nullptr;
}

GameScriptPropertyValue GameScriptAction::GetProperty(std::string_view name) const {
    AnyProperty* property = FindProperty(name);
    return property ? property->Get() : GameScriptPropertyValue();
}

void GameScriptAction::SetProperty(std::string_view name, std::string_view text) {
    if (AnyProperty* property = FindProperty(name)) property->SetText(text);
}

void GameScriptAction::ResetProperty(std::string_view name) {
    if (AnyProperty* property = FindProperty(name)) property->Reset();
}

GameScriptActionSpec GameScriptAction::GetSpec() const {
    GameScriptActionSpec spec;
    for (const AnyProperty* property : properties) spec.properties.push_back(property->spec);
    return spec;
}

SerializedGameScriptAction GameScriptAction::ToSerialized(int32_t version) const {
    SerializedGameScriptAction record{std::string(EnumName(type)), wait, {}};
    for (const AnyProperty* property : properties) {
        // For version 3, a property with firstVersion 4 is left out; the default version keeps
        // them all.
        if (version < property->spec.firstVersion) continue;
        record.properties.push_back({std::string(property->spec.name), property->ToText()});
    }
    return record;
}

std::shared_ptr<GameScriptAction> Create(const SerializedGameScriptAction& record) {
    GameScriptActionType type{};
    if (!TryParseEnum(record.type, type)) throw FormatError("Unknown script action \"" + record.type + "\"");
    std::shared_ptr<GameScriptAction> action = Create(type);
    action->wait = record.wait;
    // The call is virtual so that a kind can accept names from old levels. Properties that the
    // record lacks keep their defaults, and names that the kind doesn't know are dropped.
    for (const auto& [name, value] : record.properties) action->SetProperty(name, value);
    return action;
}

}
