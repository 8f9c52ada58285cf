// The 32-bit hash of a text that campaigns, notification ids and shared seeds are known by. Other programs
// compute the same one.
#pragma once

#include <cstdint>
#include <string_view>

namespace Brastel {

int32_t TextHash(std::string_view text);

}
