// Builds the table entry of a component type from its hooks and its description. Included by Object.h.
#pragma once

#include <string>
#include <type_traits>

#include "engine/base/TypeName.h"
#include "engine/object/Component.h"
#include "engine/object/ComponentType.h"
#include "engine/object/FieldReader.h"
#include "engine/object/Object.h"

namespace Brastel {

namespace Detail {

// For a component type the object's own component of that type is looked up. Without one the
// result is false and `ref` keeps its value.
template <class T>
bool SetReference(Ref<T>& ref, Object& object) {
    if constexpr (std::is_same_v<T, Object>) {
        ref = &object;
    } else {
        T* found = object.Get<T>();
        if (!found) return false;
        ref = found;
    }
    return true;
}

// A string could grow the same way, but is left out so that it is copied as a plain value.
template <class T>
concept GrowingList = !std::is_same_v<T, std::string> && requires(T& list) {
    list.push_back(*list.begin());
    list.resize(1);
};

// Copies one described value and redirects the references in it through the map. The order of the
// cases matters: events and references could be assigned too, but an event's assignment copies
// nothing, and a reference would go on pointing into the source tree.
template <class T>
void CopyValue(const T& source, T& copy, const CopyMap& map) {
    if constexpr (std::is_base_of_v<EventBase, T>) {
        copy.bindings.clear();
        for (const EventBase::Binding& binding : source.bindings) {
            copy.bindings.push_back(
                {map.Find(binding.target), binding.handler, binding.hasArgument, binding.argument,
                 map.Find(binding.object)});
        }
    } else if constexpr (std::is_same_v<T, Ref<Object>>) {
        copy = map.Find(source);
    } else if constexpr (IsRef<T>) {
        using Target = typename RefTarget<T>::Type;
        // The map only knows objects and plain components, so the reference goes in as a
        // Ref<Component> and is cast back. This relies on the map answering with a component of
        // the same type.
        copy = static_cast<Target*>(map.Find(Ref<Component>(source.Get())).Get());
    } else if constexpr (GrowingList<T>) {
        // Clearing first makes every element a fresh one, so that nothing of the copy's earlier
        // elements shines through.
        copy.clear();
        copy.resize(source.size());
        for (size_t n = 0; n < source.size(); ++n) {
            // The elements of a vector<bool> are proxies, which can't be passed on as a `T&`.
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                copy[n] = source[n];
            } else {
                CopyValue(source[n], copy[n], map);
            }
        }
    } else if constexpr (std::is_copy_assignable_v<T>) {
        copy = source;
        // The assignment has brought over the whole record, members without a description
        // included, but its references still point into the source tree. Visiting the described
        // members again redirects them.
        if constexpr (IsRecord<T>) {
            VisitMembers(std::type_identity<T>{}, [&](std::string_view, auto member) {
                if constexpr (std::is_member_object_pointer_v<decltype(member)>) {
                    CopyValue(source.*member, copy.*member, map);
                }
            });
        }
    }
}

// `Class` may be a base of T that declares the member. The functions cast to T unchecked, so they
// may only be called with a component that is a T.
template <class T, class Class, class Field>
FieldAccess MakeFieldAccess(std::string_view name, Field Class::* member) {
    FieldAccess access{name, &typeid(Field), {}, {}, {}, {}, {}, {}};
    if constexpr (std::is_base_of_v<EventBase, Field>) {
        access.event = [member](Component& c) -> EventBase& { return static_cast<T&>(c).*member; };
    } else if constexpr (IsRef<Field>) {
        access.setReference = [member](Component& c, Object& o) {
            return SetReference(static_cast<T&>(c).*member, o);
        };
        access.isEmptyReference = [member](const Component& c) {
            return !(static_cast<const T&>(c).*member);
        };
    } else if constexpr (requires(std::string_view text, Field& field) { ParseField(text, field); }) {
        access.setText = [member](Component& c, std::string_view text) {
            return ParseField(text, static_cast<T&>(c).*member);
        };
    }
    // Decided apart from the cases above: a reference gets `setReference` and `read`, a list of
    // records only `readChild`, and an event neither of the two readers.
    if constexpr (IsAttributeField<Field>()) {
        access.read = [member](Component& c, std::string_view text, FieldSource& source) {
            return ReadField(text, static_cast<T&>(c).*member, source);
        };
    } else if constexpr (!std::is_base_of_v<EventBase, Field>) {
        access.readChild = [member](Component& c, FieldSource& child) {
            return ReadChild(static_cast<T&>(c).*member, child);
        };
    }
    return access;
}

// Calls the method with the argument that the template wrote.
template <class T, class Class, class Argument>
bool BindFixed(
    T* self, void (Class::*method)(Argument), EventBase& event, const EventBase::Binding& binding) {
    using Value = std::remove_cvref_t<Argument>;
    // The argument is resolved once, while binding, and the listener keeps the result: for
    // OnClickTab(2) with an int parameter the text "2" is parsed here, not at each raise. The
    // arguments of the event itself are ignored.
    Value value{};
    if constexpr (IsRef<Value>) {
        if (!binding.object || !SetReference(value, *binding.object)) return false;
    } else if constexpr (IsText<Value>) {
        if (!ParseField(binding.argument, value)) return false;
    } else {
        return false;
    }
    // With the target as owner, the listener falls silent when the target is destroyed, which
    // keeps the raw `self` from being used after that. The handler's name is the token: binding
    // OnClickTab(1) and then OnClickTab(2) of one target to the same event leaves only the second.
    event.AddPlain(Ref<Tracked>(self), [self, method, value] { (self->*method)(value); }, binding.handler);
    return true;
}

template <class T, class Class, class... Args>
HandlerAccess MakeHandlerAccess(std::string_view name, void (Class::*method)(Args...)) {
    // The count is needed because the fold over no arguments is true.
    constexpr bool TAKES_OBJECT = sizeof...(Args) == 1 && (IsRef<std::remove_cvref_t<Args>> && ...);
    return {
        name, TAKES_OBJECT, [method](Component& target, EventBase& event, const EventBase::Binding& binding) {
            T* self = static_cast<T*>(&target);
            if (binding.hasArgument) {
                if constexpr (sizeof...(Args) == 1) {
                    return BindFixed(self, method, event, binding);
                } else {
                    return false;
                }
            }
            if constexpr (sizeof...(Args) == 0) {
                event.AddPlain(Ref<Tracked>(self), [self, method] { (self->*method)(); }, binding.handler);
                return true;
            } else {
                // Only an event with exactly the method's parameter types matches. A method that
                // takes `const std::string&` doesn't suit an Event<std::string>, while one without
                // parameters suits any event through the branch above.
                auto* typed = dynamic_cast<Event<Args...>*>(&event);
                if (!typed) return false;
                typed->Add(
                    Ref<Tracked>(self), [self, method](Args... args) { (self->*method)(args...); },
                    binding.handler);
                return true;
            }
        }};
}

}

template <class T>
const ComponentType& ComponentTypeOf() {
    // One entry for each T, built at the first call. Its address stays the same, which the
    // registry depends on.
    static const ComponentType TYPE = [] {
        // Starts with everything zero, so what isn't filled in below stays null, false or 0:
        // `make` for an abstract type, `copyFields` for one without a description.
        ComponentType type{};
        type.name = TypeName(typeid(T));
        type.info = &typeid(T);
        // A member pointer's type names the class that declares the method. It is Component's only
        // if neither T nor a base between them overrides the hook, so an inherited override counts
        // as well.
        type.fixedUpdate = !std::is_same_v<decltype(&T::FixedUpdate), void (Component::*)()>;
        type.update = !std::is_same_v<decltype(&T::Update), void (Component::*)()>;
        type.lateUpdate = !std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>;
        type.moved = !std::is_same_v<decltype(&T::OnMoved), void (Component::*)()>;
        type.childrenChanged = !std::is_same_v<decltype(&T::OnChildrenChanged), void (Component::*)()>;
        type.contacts = !std::is_same_v<decltype(&T::OnContact), void (Component::*)(const Contact&)>;
        if constexpr (requires { T::UPDATE_ORDER; }) type.order = T::UPDATE_ORDER;
        // The lookup finds a TraitsOf inherited from the family's base class, and T is passed
        // along so that the base can examine the actual member.
        if constexpr (requires { T::template TraitsOf<T>(); }) type.traits = T::template TraitsOf<T>();
        if constexpr (!std::is_abstract_v<T>) {
            type.make = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
        }
        if constexpr (Described<T>) {
            type.copyFields = [](const Component& source, Component& copy, const CopyMap& map) {
                VisitMembers(std::type_identity<T>{}, [&](std::string_view, auto member) {
                    // A description lists methods beside fields; only fields have a value to copy.
                    if constexpr (std::is_member_object_pointer_v<decltype(member)>) {
                        Detail::CopyValue(
                            static_cast<const T&>(source).*member, static_cast<T&>(copy).*member, map);
                    }
                });
            };
            VisitMembers(std::type_identity<T>{}, [&](std::string_view name, auto member) {
                if constexpr (std::is_member_object_pointer_v<decltype(member)>) {
                    type.fields.push_back(Detail::MakeFieldAccess<T>(name, member));
                } else {
                    type.handlers.push_back(Detail::MakeHandlerAccess<T>(name, member));
                }
            });
        }
        return type;
    }();
    return TYPE;
}

}
