// The table of component types: what each is called, which hooks it overrides, how it is made, copied and
// wired.
//
// REGISTER_COMPONENT(SawView) in a source file makes a type known by name to templates and views.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/data/Describe.h"
#include "engine/object/Event.h"
#include "engine/object/Ref.h"

namespace Brastel {

class Component;
class FieldSource;
class Object;

// Follows references from a copied tree into its copy.
class CopyMap {
public:
    virtual ~CopyMap() = default;
    virtual Ref<Object> Find(const Ref<Object>& source) const = 0;
    virtual Ref<Component> Find(const Ref<Component>& source) const = 0;
};

// One described field, with its type hidden. Templates set fields through it.
struct FieldAccess {
    std::string_view name;
    const std::type_info* type;
    // What the field can't do is an empty function.
    std::function<bool(Component&, std::string_view)> setText;  // false: the text doesn't fit
    std::function<bool(Component&, Object&)> setReference;      // false: the object has no such component
    std::function<bool(const Component&)> isEmptyReference;
    std::function<EventBase&(Component&)> event;
    // As templates write it (FieldReader.h): an attribute, with references and assets; or a child element.
    std::function<bool(Component&, std::string_view, FieldSource&)> read;
    std::function<bool(Component&, FieldSource&)> readChild;
};

// One described method, as a handler of events.
struct HandlerAccess {
    std::string_view name;
    bool takesObject;  // its only argument is a reference
    // Makes the method a listener. False: the arguments of the event or the binding don't suit it.
    std::function<bool(Component& target, EventBase& event, const EventBase::Binding& binding)> bind;
};

struct ComponentType {
    std::string name;
    const std::type_info* info;
    std::unique_ptr<Component> (*make)();
    void (*copyFields)(const Component& source, Component& copy, const CopyMap& map);
    std::vector<FieldAccess> fields;
    std::vector<HandlerAccess> handlers;
    bool fixedUpdate, update, lateUpdate, contacts, moved, childrenChanged;
    // What a family of components wants to know of its members, say which further hooks they override. The
    // family's base class answers it in `template <class T> static constexpr uint32_t TraitsOf()`.
    uint32_t traits;
    int order;  // frame hooks of a lower order run first; `static constexpr int UPDATE_ORDER` in the type

    const FieldAccess* FindField(std::string_view name) const;
    const HandlerAccess* FindHandler(std::string_view name) const;

    static const ComponentType* Find(std::string_view name);
    static bool Register(const ComponentType& type);
    static std::span<const ComponentType* const> All();
};

// The entry of one type (ComponentTypeOf.h, which Object.h includes).
template <class T>
const ComponentType& ComponentTypeOf();

#define REGISTER_COMPONENT(Type) \
    [[maybe_unused]] static const bool registered##Type = ComponentType::Register(ComponentTypeOf<Type>());

}
