// How the server answers the calls of src/shared/records/calls: with functions that take and give what the
// call's row says, under its names.
//
//     BlockedUser BlockUser(Call& call, const std::string& userId) { … }
//     routes.Add(FriendshipCalls<Served>::BlockUser, BlockUser);
//
// A function returns nothing, one thing, or a std::tuple of what the row answers. A record may come as a
// pointer, or as Json where clients get less than is stored. A null pointer and an empty optional are written
// as null, or left out where the row says that the member isn't always there.
#pragma once

#include <optional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "engine/data/JsonBinding.h"
#include "engine/files/Bytes.h"
#include "src/server/Refusal.h"
#include "src/server/Routes.h"
#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

namespace Detail {

// A member of the body. What lacks or doesn't fit refuses the call.
template <class T>
T ReadArgument(const Json& data, const char* name, const RouteOptions& options) {
    if (IS_OPTIONAL<T> && !data.Find(name)) return T();
    try {
        if constexpr (!std::same_as<T, Bytes>) RequireLengths(data[name], options);
        return FromJson<T>(data[name]);
    } catch (const Error&) {
        throw InvalidData();
    }
}

template <class Answer, class Given>
std::optional<Json> WriteAnswer(Given&& given) {
    using Value = std::remove_cvref_t<Given>;
    if constexpr (std::same_as<Value, Json>) {
        return std::forward<Given>(given);
    } else if constexpr (std::same_as<Value, Answer>) {
        return ToJson(given);
    } else if constexpr (std::is_pointer_v<Value> || requires { given.has_value(); }) {
        if (!given) return std::nullopt;
        return WriteAnswer<Answer>(*given);
    } else {
        return ToJson(static_cast<const typename Answer::element_type&>(given));
    }
}

inline void AddAnswer(Json& answer, const AnswerMember& member, std::optional<Json> value) {
    if (value) {
        answer.Set(member.name, std::move(*value));
    } else if (member.presence == AnswerMember::Presence::ALWAYS) {
        answer.Set(member.name, nullptr);
    }
}

template <class T>
inline constexpr bool IS_TUPLE = false;
template <class... Types>
inline constexpr bool IS_TUPLE<std::tuple<Types...>> = true;
template <class First, class Second>
inline constexpr bool IS_TUPLE<std::pair<First, Second>> = true;

}

template <class Result, class... Arguments, class... Answers>
struct Served<Result, Takes<Arguments...>, Answers...>
    : ServiceCall<Result, Takes<Arguments...>, Answers...> {
    using Base = ServiceCall<Result, Takes<Arguments...>, Answers...>;
    using Base::Base;

    template <class Function>
    static constexpr bool FITS = std::is_invocable_v<Function, Call&, const Arguments&...>;

    std::tuple<Arguments...> Read(
        [[maybe_unused]] const Json& data, [[maybe_unused]] const RouteOptions& options) const {
        return [&]<size_t... N>(std::index_sequence<N...>) {
            return std::tuple<Arguments...>{
                Detail::ReadArgument<Arguments>(data, this->parameters[N], options)...};
        }(std::index_sequence_for<Arguments...>());
    }

    // What the work returns, as the body of the answer.
    Json Write(auto&& work) const {
        using Given = std::remove_cvref_t<decltype(work())>;
        Json answer = Json::Record();
        if constexpr (std::is_void_v<Given>) {
            static_assert(sizeof...(Answers) == 0, "the call's row says that it answers something");
            work();
        } else if constexpr (Detail::IS_TUPLE<Given>) {
            static_assert(
                sizeof...(Answers) == std::tuple_size_v<Given>,
                "the function returns more or fewer things than the call's row answers");
            const Given given = work();
            [&]<size_t... N>(std::index_sequence<N...>) {
                (Detail::AddAnswer(
                     answer, this->answers[N], Detail::WriteAnswer<Answers>(std::get<N>(given))),
                 ...);
            }(std::index_sequence_for<Answers...>());
        } else {
            static_assert(
                sizeof...(Answers) == 1,
                "the function returns one thing, but the call's row answers none or several");
            Detail::AddAnswer(answer, this->answers[0], Detail::WriteAnswer<Answers...>(work()));
        }
        return answer;
    }
};

template <class Row, class Function>
void Routes::Add(const Row& row, Function function, RouteOptions options) {
    static_assert(
        Row::template FITS<Function>,
        "the function must take a Call& and then what the call's row takes, in the same order");
    Put(row.route, options, [&row, function, options](const Server&, const Json& data) -> CallWork {
        return [&row, function, arguments = row.Read(data, options)](Call& call) {
            return row.Write([&] {
                return std::apply([&](const auto&... each) { return function(call, each...); }, arguments);
            });
        };
    });
}

template <class Row, class Read, class Function>
void Routes::AddUpload(const Row& row, Read read, Function function, RouteOptions options) {
    options.isUpload = true;
    Put(row.route, options,
        [&row, read, function, options](const Server& server, const Json& data) -> CallWork {
            auto upload = std::apply(
                [&](auto&&... each) { return read(server, std::move(each)...); }, row.Read(data, options));
            return [&row, function, upload = std::move(upload)](Call& call) {
                return row.Write([&] { return function(call, upload); });
            };
        });
}

}
