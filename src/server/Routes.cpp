/*
 * Walks a JSON argument depth first and throws the INVALID_DATA refusal at the first text, list or
 * member name over the route's limits; a length equal to the limit passes.
 */
#include "src/server/Routes.h"

#include "src/server/Refusal.h"

namespace Brastel {

void RequireLengths(const Json& argument, const RouteOptions& options) {
    switch (argument.GetKind()) {
        case Json::Kind::TEXT:
            return Require(argument.ToText().size() <= options.longestText);
        case Json::Kind::LIST:
            Require(argument.GetElements().size() <= options.longestList);
            for (const Json& element : argument.GetElements()) RequireLengths(element, options);
            return;
        case Json::Kind::RECORD:
            for (const Json::Member& member : argument.GetMembers()) {
                // Names come from the client too, so they count as texts.
                Require(member.name.size() <= options.longestText);
                RequireLengths(member.value, options);
            }
            return;
        default:
            return;
    }
}

}
