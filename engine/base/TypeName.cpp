#include "engine/base/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>

namespace Brastel {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    char* demangled = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = demangled ? demangled : type.name();
    std::free(demangled);
    size_t colon = name.find('<') == std::string::npos ? name.rfind("::") : std::string::npos;
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}
