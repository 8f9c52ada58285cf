#include "engine/object/ComponentType.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>

#include "engine/object/ComponentTypeOf.h"

namespace Brastel {

namespace {

struct Registry {
    std::map<std::string, const ComponentType*, std::less<>> byName;
    std::vector<const ComponentType*> all;
};

Registry& GetRegistry() {
    static Registry registry;
    return registry;
}

}

const FieldAccess* ComponentType::FindField(std::string_view fieldName) const {
    for (const FieldAccess& field : fields) {
        if (field.name == fieldName) return &field;
    }
    return nullptr;
}

const HandlerAccess* ComponentType::FindHandler(std::string_view handlerName) const {
    for (const HandlerAccess& handler : handlers) {
        if (handler.name == handlerName) return &handler;
    }
    return nullptr;
}

const ComponentType* ComponentType::Find(std::string_view name) {
    auto found = GetRegistry().byName.find(name);
    return found == GetRegistry().byName.end() ? nullptr : found->second;
}

bool ComponentType::Register(const ComponentType& type) {
    Registry& registry = GetRegistry();
    if (registry.byName.emplace(type.name, &type).second) registry.all.push_back(&type);
    return true;
}

std::span<const ComponentType* const> ComponentType::All() { return GetRegistry().all; }

std::string Detail::TypeNameOf(const std::type_info& info) {
    int status = 0;
    char* demangled = abi::__cxa_demangle(info.name(), nullptr, nullptr, &status);
    std::string name = demangled ? demangled : info.name();
    std::free(demangled);
    size_t colon = name.find('<') == std::string::npos ? name.rfind("::") : std::string::npos;
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}
