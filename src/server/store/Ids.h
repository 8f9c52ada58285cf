// Ids and tokens that the server gives out.
#pragma once

#include <string>
#include <string_view>

namespace Brastel {

std::string MakeId();     // 22 random letters and digits
std::string MakeToken();  // 32 random bytes, as text for addresses
// What is kept of a token: enough to know it again, useless to whoever reads the file.
std::string HashToken(std::string_view token);

}
