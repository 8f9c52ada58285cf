/*
 * Keeps the component types that are known by name, and searches a type's own fields and handlers.
 * The registry stores pointers, so a registered entry has to outlive it.
 */
#include "engine/object/ComponentType.h"

#include <map>

#include "engine/object/ComponentTypeOf.h"

namespace Brastel {

namespace {

struct Registry {
    std::map<std::string, const ComponentType*, std::less<>> byName;
    std::vector<const ComponentType*> all;
};

Registry& GetRegistry() {
    // Built at first use, so registrations that run while other source files initialize their
    // statics find it ready in whatever order they come.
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
    // The first type under a name stays; a later one enters neither collection, though the result
    // is still true.
    if (registry.byName.emplace(type.name, &type).second) registry.all.push_back(&type);
    return true;
}

std::span<const ComponentType* const> ComponentType::All() { return GetRegistry().all; }

}
