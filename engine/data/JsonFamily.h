// Records of one base class whose JSON says which kind it is.
//
//     struct Event { EventType type{}; ...; virtual ~Event() = default; };      // Event.h
//     HAS_JSON_FAMILY(Event)
//
//     const JsonFamily<Event>& FamilyOf(std::type_identity<Event>) {            // where all kinds are known
//         static const JsonFamily<Event> FAMILY = JsonFamily<Event>("type", &Event::type)
//                                                     .With<PirateEvent>(EventType::PIRATE)
//                                                     .With<CupEvent>(EventType::CUP);
//         return FAMILY;
//     }
#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/data/JsonBinding.h"

namespace Brastel {

template <class Base>
class JsonFamily {
public:
    template <class Enum>
    JsonFamily(std::string member, Enum Base::*)
        : member(std::move(member)),
          readKind([](const Json& json) { return int32_t(FromJson<Enum>(json)); }) {}

    template <class Derived, class Enum>
    JsonFamily With(Enum kind) && {
        kinds.push_back(
            {int32_t(kind), &typeid(Derived),
             []() -> std::unique_ptr<Base> { return std::make_unique<Derived>(); },
             [](const Json& json, Base& record) { FromJson(json, static_cast<Derived&>(record)); },
             [](const Base& record) { return ToJson(static_cast<const Derived&>(record)); }});
        return std::move(*this);
    }

    // An empty record of that kind. Throws ArgumentError when there is none.
    template <class Enum>
    std::unique_ptr<Base> Make(Enum kind) const {
        return Find(int32_t(kind)).make();
    }

    std::unique_ptr<Base> Read(const Json& json) const {
        const Json& kindMember = json[member];
        const Kind* kind = nullptr;
        try {
            kind = &Find(readKind(kindMember));
        } catch (...) {
            RethrowInside(member);
        }
        std::unique_ptr<Base> record = kind->make();
        kind->read(json, *record);
        return record;
    }
    Json Write(const Base& record) const {
        for (const Kind& kind : kinds) {
            if (*kind.type == typeid(record)) return kind.write(record);
        }
        return ToJson(record);
    }

private:
    struct Kind {
        int32_t number;
        const std::type_info* type;
        std::unique_ptr<Base> (*make)();
        void (*read)(const Json&, Base&);
        Json (*write)(const Base&);
    };
    const Kind& Find(int32_t number) const {
        for (const Kind& kind : kinds) {
            if (kind.number == number) return kind;
        }
        throw ArgumentError("there is no record for kind " + std::to_string(number));
    }

    std::string member;
    int32_t (*readKind)(const Json&);
    std::vector<Kind> kinds;
};

}
