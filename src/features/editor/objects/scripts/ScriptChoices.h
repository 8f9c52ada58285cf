// What authors of scripts choose from, as entries of the generic picker.
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "src/client/ui/dialogs/GenericPickerUI.h"
#include "src/shared/level/scripts/RavuScript.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

// The values are ids.
std::vector<GenericItemData> ScriptChoices(bool onlyFunctions);
// First those of the script, if there is one, then those of the level. Without a category all of them.
std::vector<GenericItemData> VariableChoices(
    const RavuScript* script, std::optional<RavuValueCategory> category = {});
// The variable that a script means by the id, or null.
std::shared_ptr<RavuVariable> FindVariable(const RavuScript* script, int32_t variableId);

// All kinds of an enumeration, by their readable names. The values are the kinds.
template <class Enum>
const std::vector<GenericItemData>& KindChoices() {
    static const std::vector<GenericItemData> choices = [] {
        std::vector<GenericItemData> all;
        for (auto [name, kind] : ENUM_ENTRIES<Enum>)
            all.push_back({.text = StringUtils::NicifySlug(name), .value = kind});
        std::ranges::sort(all, {}, &GenericItemData::text);
        return all;
    }();
    return choices;
}

}
