// Commands that a developer types while the program runs. What they answer goes to the log, which the
// console's window shows.
//
//     console.Add("trophies", "Get the trophies", {}, [] { return Session::User().trophies; });
//     console.Add("trophies", "Set the trophies", {"trophies"}, [](int trophies) { ... });
//     console.Run("trophies 300");
//
// Commands of one name differ in their number of arguments, which are texts, numbers or truth values. A text
// with blanks stands in quotation marks. What is typed for a parameter called "password" never reaches the
// log.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Error.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/object/FieldText.h"

namespace Brastel {

class LogConsole {
public:
    LogConsole();                  // with one command, "help", which lists all
    static LogConsole& Current();  // that of the current runtime

    // Replaces one of the same name and number of parameters.
    template <class Call>
    void Add(std::string name, std::string description, std::vector<std::string> parameters, Call call) {
        Add(Command{
            std::move(name), std::move(description), std::move(parameters),
            Reading(std::function(std::move(call)))});
    }
    void Remove(std::string_view name);  // whatever its arguments

    // Whatever is wrong with the line or in the command ends in the log.
    void Run(std::string_view line);

    // Whether the window is open: keys aren't shortcuts then.
    bool isShown = false;

private:
    using Arguments = std::span<const std::string>;
    struct Command {
        std::string name, description;
        std::vector<std::string> parameters;
        std::function<Json(Arguments)> call;
    };

    void Add(Command command);
    void Help() const;

    template <class Value>
    static Value Read(const std::string& text) {
        Value value{};
        // "True" as well, as answers show it.
        if (!ParseField(std::is_same_v<Value, bool> ? ToLower(text) : text, value))
            throw FormatError("\"" + text + "\" doesn't fit");
        return value;
    }

    template <class Result, class... Parameters>
    static std::function<Json(Arguments)> Reading(std::function<Result(Parameters...)> call) {
        return [call = std::move(call)](Arguments texts) -> Json {
            return [&]<size_t... N>(std::index_sequence<N...>) -> Json {
                std::tuple values{Read<std::remove_cvref_t<Parameters>>(texts[N])...};
                if constexpr (std::is_void_v<Result>) {
                    std::apply(call, values);
                    return {};
                } else {
                    return Json(std::apply(call, values));
                }
            }(std::index_sequence_for<Parameters...>{});
        };
    }

    std::vector<Command> commands;  // in the order in which they were added
};

}
