// The files of the content as bytes, for threads and programs without a runtime. Everybody else asks Content.
#pragma once

#include <optional>
#include <string_view>

#include "engine/files/Bytes.h"

namespace Brastel {

// Null when there is no such address. `kind` is that of the index: "text" or "bytes".
std::optional<Bytes> ReadContentFile(std::string_view kind, std::string_view address);

}
