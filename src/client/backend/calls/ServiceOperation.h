// The calls of all services as functions. What they take and answer stands in src/shared/records/calls.
//
//     UserService::SetCountry(Country::FR);
//     ClubService::GetClub(clubId, [this](ClubServiceResult result, std::shared_ptr<Club> club,
//                                         std::vector<User> members) {
//         if (result != ClubServiceResult::SUCCESS) return ShowAlert(GetText(result));
//         ...
//     });
//
// A call answers once, mostly in a later frame; whatever it was to bring is empty unless it is a SUCCESS.
// Every failure goes into the log. A callback whose owner may be destroyed before the answer comes
// holds a Ref, not `this`.
#pragma once

#include <functional>
#include <span>
#include <tuple>
#include <typeinfo>
#include <utility>

#include "engine/data/Json.h"
#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

enum class RequestResult : int32_t;

namespace Detail {

// How the types of all calls are written and read is compiled in ServiceTypes.cpp, and there alone: whoever
// calls a service doesn't need it.
template <class T>
Json WriteParameter(const T& value);
template <class T>
void ReadAnswer(const Json& json, void* value);
template <class Result>
int32_t ReadResult(const Json& json);

struct AnswerValue {
    const AnswerMember& member;
    void* value;
    void (*read)(const Json& json, void* value);
};

struct ResultType {
    const std::type_info& type;
    int32_t unauthenticated, timeout, unknownError;
    int32_t (*read)(const Json& json);
};

template <class Result>
inline const ResultType RESULT_TYPE{
    typeid(Result), int32_t(Result::UNAUTHENTICATED), int32_t(Result::TIMEOUT),
    int32_t(Result::UNKNOWN_ERROR), ReadResult<Result>};

using Reply = std::function<void(RequestResult, const std::string& answer)>;

void SendCall(
    const char* route, std::span<const char* const> names, std::vector<Json> values, int timeout,
    Reply reply);
// Fills the values and gives the result of the service. False: they are to be emptied again.
bool ReadReply(
    const ResultType& type, RequestResult request, const std::string& answer,
    std::initializer_list<AnswerValue> values, int32_t& result);

}

template <class Result, class Arguments, class... Answers>
class ServiceOperation;

template <class Result, class... Arguments, class... Answers>
class ServiceOperation<Result, Takes<Arguments...>, Answers...>
    : public ServiceCall<Result, Takes<Arguments...>, Answers...> {
public:
    using Base = ServiceCall<Result, Takes<Arguments...>, Answers...>;
    using Base::Base;
    using Callback = std::function<void(Result, Answers...)>;

    void operator()(const Arguments&... arguments, Callback callback = nullptr) const {
        Detail::SendCall(
            this->route, this->parameters, {Detail::WriteParameter(arguments)...}, this->timeout,
            [this, callback = std::move(callback)](RequestResult request, const std::string& text) {
                Answer(request, text, callback, std::index_sequence_for<Answers...>());
            });
    }

private:
    template <size_t... N>
    void Answer(
        RequestResult request, const std::string& text, const Callback& callback,
        std::index_sequence<N...>) const {
        std::tuple<Answers...> values;
        int32_t result;
        const bool isWhole = Detail::ReadReply(
            Detail::RESULT_TYPE<Result>, request, text,
            {{this->answers[N], &std::get<N>(values), Detail::ReadAnswer<Answers>}...}, result);
        if (!isWhole) values = {};
        if (callback) callback(Result(result), std::move(std::get<N>(values))...);
    }
};

}
