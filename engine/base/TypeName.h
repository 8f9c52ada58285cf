// The names that types have in the source, for registries, logs and errors.
#pragma once

#include <string>
#include <typeinfo>

namespace Brastel {

std::string TypeName(const std::type_info& type);  // without the namespace

}
