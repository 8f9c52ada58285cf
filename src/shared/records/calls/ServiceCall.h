// What the servers can be asked: a table for each service, which clients and servers read.
//
//     static constexpr Call<Takes<std::string>, std::shared_ptr<Club>, std::vector<User>> GetClub{
//         "club/getClub", {"clubId"}, {"club", "members"}};
//
// The client posts a record to the route and gets one back. Their members stand here in the same order as
// their types: first what the call takes, then what it answers. An empty text, and data of no bytes, is
// written as null. A refusal says {"code": NAME}, with a value of the service's result.
//
// Each table is a template of whatever reads it: ClubCalls<ServiceCall> is the bare description, and the
// client makes functions of the same rows. A row costs the compiler nothing until somebody uses it.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

struct DateTime;
template <class K, class V>
class OrderedMap;

template <class... Types>
struct Takes;

// Always there, though a record, a list or a text may be null, unless one of the functions below says more.
struct AnswerMember {
    enum class Presence { ALWAYS, SOMETIMES, WITH_FLAG, WITHOUT_FLAG };

    constexpr AnswerMember(const char* name) : name(name) {}

    const char* name;
    Presence presence = Presence::ALWAYS;
    const char* flag = nullptr;     // another member, true or false
    const char* inError = nullptr;  // a refusal may have it as well, under this name
};

constexpr AnswerMember Sometimes(const char* name) {
    AnswerMember member(name);
    member.presence = AnswerMember::Presence::SOMETIMES;
    return member;
}
constexpr AnswerMember When(const char* flag, const char* name) {
    AnswerMember member(name);
    member.presence = AnswerMember::Presence::WITH_FLAG;
    member.flag = flag;
    return member;
}
constexpr AnswerMember Unless(const char* flag, const char* name) {
    AnswerMember member = When(flag, name);
    member.presence = AnswerMember::Presence::WITHOUT_FLAG;
    return member;
}
constexpr AnswerMember AlsoInErrors(const char* name, const char* inError) {
    AnswerMember member(name);
    member.inError = inError;
    return member;
}

template <class Result, class Arguments, class... Answers>
struct ServiceCall;

template <class Result, class... Arguments, class... Answers>
struct ServiceCall<Result, Takes<Arguments...>, Answers...> {
    constexpr ServiceCall(
        const char* route, std::array<const char*, sizeof...(Arguments)> parameters = {},
        std::array<AnswerMember, sizeof...(Answers)> answers = {}, int timeout = 15)
        : route(route), parameters(parameters), answers(answers), timeout(timeout) {}

    const char* route;
    std::array<const char*, sizeof...(Arguments)> parameters;  // without any, nothing is posted
    std::array<AnswerMember, sizeof...(Answers)> answers;
    int timeout;  // seconds that a client waits
};

}
