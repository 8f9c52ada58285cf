// Bytes as text: RFC 4648 with the standard alphabet, padded. Nothing else is accepted.
#pragma once

#include <string>
#include <string_view>

#include "engine/files/Bytes.h"

namespace Brastel {

std::string ToBase64(ByteSpan bytes);
Bytes FromBase64(std::string_view text);  // throws FormatError

}
