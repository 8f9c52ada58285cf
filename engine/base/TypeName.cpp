/*
 * Turns a compiler's type name into a short readable one. Templates take their own path, as their
 * last :: may lie inside the brackets.
 */
#include "engine/base/TypeName.h"

#include <cxxabi.h>

#include <cctype>
#include <cstdint>
#include <cstdlib>

namespace Brastel {

// "std::vector<Brastel::Saw*, std::allocator<Brastel::Saw*> >" is vector<Saw*>.
static std::string ShortenTemplate(std::string name) {
    if (const size_t end = name.find(", std::allocator<"); end != std::string::npos)
        name = name.substr(0, end) + ">";
    for (size_t end; (end = name.find("::")) != std::string::npos;) {
        // Walks back over the identifier before the ::, so that a whole qualifier goes at once.
        size_t start = end;
        while (start > 0 && (std::isalnum(uint8_t(name[start - 1])) || name[start - 1] == '_')) --start;
        name.erase(start, end + 2 - start);
    }
    return name;
}

std::string TypeName(const std::type_info& type) {
    int status = 0;
    char* demangled = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = demangled ? demangled : type.name();
    // The demangler's buffer comes from malloc; free also accepts the null of a failure.
    std::free(demangled);
    if (name.find('<') != std::string::npos) return ShortenTemplate(std::move(name));
    size_t colon = name.rfind("::");
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}
