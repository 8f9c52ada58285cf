// For what the servers have to hear though the line may be cut just then. It is said again until they do.
//
//     Run(UntilHeard([](Heard heard) { LobbyService::StopGame(heard); }));
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/object/Routine.h"

namespace Brastel {

// Takes the answer to a call, which may come after whoever waits for it has gone.
class Heard {
public:
    template <class Result>
    void operator()(Result result) const {
        *answer = result == Result::SUCCESS;
    }
    const std::optional<bool>& Answer() const { return *answer; }

private:
    std::shared_ptr<std::optional<bool>> answer = std::make_shared<std::optional<bool>>();
};

// Ends once it was heard. Each time it waits until it is due, and after a failure for so many seconds.
Routine UntilHeard(std::function<void(Heard)> say, std::function<bool()> isDue = nullptr, double pause = 3);

// A rule says no; all else is a fault of the line or of the server.
template <class Result>
bool IsRefusal(Result result) {
    return result != Result::SUCCESS && result < Result::UNAUTHENTICATED;
}

}
