// The names by which levels store properties, their choices and what scripts do, as players read them. Each
// has a text, whose key is made of it: "property_scale_x" for scaleX, "choice_linear_gradient" for
// LINEAR_GRADIENT.
#pragma once

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel::StoredNames {

inline std::string Property(std::string_view name) {
    return Localization::Get("property_" + StringUtils::CamelToSlug(name));
}
inline std::string Choice(std::string_view name) {
    return Localization::Get("choice_" + StringUtils::CamelToSlug(name));
}
inline std::string Action(std::string_view name) {
    return Localization::Get("action_" + StringUtils::CamelToSlug(name));
}

}
