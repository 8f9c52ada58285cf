// What follows a call to the servers that the player waits for.
//
//     ClubService::JoinClub(id, WhenAnswered([=] { Join(id); }, [](std::shared_ptr<Club> club) { ... }));
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "src/client/session/DataController.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/SpinnerController.h"

namespace Brastel {

// Covers the screen until the answer comes. `then` gets that of a success; a failure is shown, with another
// try when there is a `retry`. An answer that was asked for in an earlier session changes nothing.
template <class Then>
auto WhenAnswered(std::function<void()> retry, Then then) {
    SpinnerController::Instance().Open();
    return [session = DataController::Instance().SessionId(), retry = std::move(retry),
            then = std::move(then)](auto result, auto... answers) {
        SpinnerController::Instance().Close();
        if (session != DataController::Instance().SessionId()) return;
        if (result == decltype(result)::SUCCESS) return then(std::move(answers)...);
        std::vector<AlertButton> buttons{AlertButton::Ok()};
        if (retry) buttons = {AlertButton::Retry(retry), AlertButton::Cancel()};
        AlertController::Instance().Open(GetText(result), std::move(buttons));
    };
}

}
