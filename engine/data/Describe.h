// One description of a type, written beside it, that serves everything that walks its members: JSON, local
// files, catalogues, wiring of templates and views, cloning, debugging.
//
//     struct RewardItem { RewardItemType type{}; std::string subType; int amount = 0; };
//     DESCRIBE(RewardItem, type, subType, amount)
//     DESCRIBE_DERIVED(CupRaceSession, RaceSession, rounds)   // the members of RaceSession come first
//     DESCRIBE_ENUM(Rarity, COMMON, RARE, EPIC)
//     DESCRIBED_ENUM(Rarity, COMMON, RARE, EPIC)   // declares it as well, numbered from 0
//
// Members may be fields and methods: views name those of components as handlers, and JSON carries what a
// record's `bool IsModerator() const` answers. A type with private ones says DESCRIBED_PRIVATELY(Type) in its
// body. The macros stand in the namespace of the type.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <string_view>
#include <type_traits>
#include <utility>

#define BRASTEL_PARENS ()
#define BRASTEL_EXPAND(...) BRASTEL_EXPAND4(BRASTEL_EXPAND4(BRASTEL_EXPAND4(BRASTEL_EXPAND4(__VA_ARGS__))))
#define BRASTEL_EXPAND4(...) BRASTEL_EXPAND3(BRASTEL_EXPAND3(BRASTEL_EXPAND3(BRASTEL_EXPAND3(__VA_ARGS__))))
#define BRASTEL_EXPAND3(...) BRASTEL_EXPAND2(BRASTEL_EXPAND2(BRASTEL_EXPAND2(BRASTEL_EXPAND2(__VA_ARGS__))))
#define BRASTEL_EXPAND2(...) BRASTEL_EXPAND1(BRASTEL_EXPAND1(BRASTEL_EXPAND1(BRASTEL_EXPAND1(__VA_ARGS__))))
#define BRASTEL_EXPAND1(...) __VA_ARGS__
#define BRASTEL_FOR_EACH(macro, context, ...) \
    __VA_OPT__(BRASTEL_EXPAND(BRASTEL_FOR_EACH_STEP(macro, context, __VA_ARGS__)))
#define BRASTEL_FOR_EACH_STEP(macro, context, first, ...) \
    macro(context, first) __VA_OPT__(BRASTEL_FOR_EACH_AGAIN BRASTEL_PARENS(macro, context, __VA_ARGS__))
#define BRASTEL_FOR_EACH_AGAIN() BRASTEL_FOR_EACH_STEP

#define BRASTEL_VISIT_MEMBER(Type, member) visit(std::string_view(#member), &Type::member);
#define BRASTEL_ENUM_ENTRY(Type, value) std::pair<std::string_view, Type>{#value, Type::value},

#define DESCRIBE(Type, ...)                                                                   \
    template <class Visitor>                                                                  \
    constexpr void VisitMembers(std::type_identity<Type>, [[maybe_unused]] Visitor&& visit) { \
        BRASTEL_FOR_EACH(BRASTEL_VISIT_MEMBER, Type, __VA_ARGS__)                             \
    }

#define DESCRIBE_DERIVED(Type, Base, ...)                                    \
    template <class Visitor>                                                 \
    constexpr void VisitMembers(std::type_identity<Type>, Visitor&& visit) { \
        VisitMembers(std::type_identity<Base>{}, visit);                     \
        BRASTEL_FOR_EACH(BRASTEL_VISIT_MEMBER, Type, __VA_ARGS__)            \
    }

#define DESCRIBED_PRIVATELY(Type) \
    template <class Visitor>      \
    friend constexpr void VisitMembers(std::type_identity<Type>, Visitor&& visit);

#define DESCRIBE_ENUM(Type, ...)                                        \
    constexpr auto EnumEntries(std::type_identity<Type>) {              \
        return std::to_array<std::pair<std::string_view, Type>>(        \
            {BRASTEL_FOR_EACH(BRASTEL_ENUM_ENTRY, Type, __VA_ARGS__)}); \
    }

#define DESCRIBED_ENUM(Type, ...)              \
    enum class Type : int32_t { __VA_ARGS__ }; \
    DESCRIBE_ENUM(Type, __VA_ARGS__)

// Peers may send names that this enumeration doesn't have yet: they read as its value 0.
#define UNKNOWN_NAMES_READ_AS_ZERO(Type) \
    constexpr bool ReadsUnknownNames(std::type_identity<Type>) { return true; }

// For large records that many files read and write: the header says JSON_COMPILED_ONCE(User), and one source
// file, which includes JsonBinding.h, COMPILE_JSON(User). The others then cost the compiler nothing.
#define JSON_COMPILED_ONCE(Type)                                \
    namespace Detail {                                          \
    extern template const JsonRecordType& RecordTypeOf<Type>(); \
    }
#define COMPILE_JSON(Type) template const JsonRecordType& Detail::RecordTypeOf<Type>();

// A base class whose kinds are told apart by a member, as JsonFamily.h explains.
#define HAS_JSON_FAMILY(Base) const JsonFamily<Base>& FamilyOf(std::type_identity<Base>);

namespace Brastel {

template <class Base>
class JsonFamily;
struct JsonRecordType;

namespace Detail {
template <class T>
const JsonRecordType& RecordTypeOf();

struct AnyVisitor {
    template <class Member>
    constexpr void operator()(std::string_view, Member) const {}
};
}

template <class T>
concept Described = requires { VisitMembers(std::type_identity<T>{}, Detail::AnyVisitor{}); };

template <class T>
concept DescribedEnum = std::is_enum_v<T> && requires { EnumEntries(std::type_identity<T>{}); };

// Calls `visit(name, field reference)` for every described field of the object, in order.
template <class T, class Visitor>
constexpr void VisitFields(T& object, Visitor&& visit) {
    VisitMembers(std::type_identity<std::remove_const_t<T>>{}, [&](std::string_view name, auto member) {
        if constexpr (std::is_member_object_pointer_v<decltype(member)>) visit(name, object.*member);
    });
}

template <DescribedEnum T>
inline constexpr auto ENUM_ENTRIES = EnumEntries(std::type_identity<T>{});

// The declared name of a value, or an empty text for a number without a name.
template <DescribedEnum T>
constexpr std::string_view EnumName(T value) {
    for (const auto& [name, entry] : ENUM_ENTRIES<T>) {
        if (entry == value) return name;
    }
    return {};
}

// Exact match of a declared name.
template <DescribedEnum T>
constexpr bool TryParseEnum(std::string_view text, T& value) {
    for (const auto& [name, entry] : ENUM_ENTRIES<T>) {
        if (name == text) {
            value = entry;
            return true;
        }
    }
    return false;
}

template <DescribedEnum T>
constexpr int EnumCount() {
    return static_cast<int>(ENUM_ENTRIES<T>.size());
}

}
