// The part of web addresses behind the question mark.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/OrderedMap.h"

namespace Brastel::HttpUtils {

// "?link=LEVEL&levelId=a+b"; empty without parameters.
std::string GetQueryString(const OrderedMap<std::string, std::string>& parameters);

// The parameters of an address. Whatever isn't a name and value is left out.
OrderedMap<std::string, std::string> ParseQuery(std::string_view address);

}
