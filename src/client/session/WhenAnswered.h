// What follows a call to the servers.
//
//     ClubService::JoinClub(id, WhenAnswered([=] { Join(id); }, [](bool joined, ...) { ... }));
//
// covers the screen until the answer comes, and says what went wrong. An answer that was asked for before
// another player signed in belongs to nobody, and changes nothing.
#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "src/client/session/DataController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"

namespace Brastel {

// The callback, which does nothing once the session of this moment has ended.
template <class Callback>
auto InThisSession(Callback callback) {
    return
        [session = DataController::Instance().SessionId(), callback = std::move(callback)](auto... answers) {
            if (session == DataController::Instance().SessionId()) callback(std::move(answers)...);
        };
}

// The same, and covers the screen until the answer comes.
template <class Callback>
auto WhileCovered(Callback callback) {
    SpinnerController::Instance().Open();
    return [callback = InThisSession(std::move(callback))](auto... answers) {
        SpinnerController::Instance().Close();
        callback(std::move(answers)...);
    };
}

// Says what went wrong; with another try when there is a `retry`.
template <class Result>
void ShowProblem(Result result, std::function<void()> retry = nullptr) {
    std::vector<AlertButton> buttons{AlertButton::Ok()};
    if (retry) buttons = {AlertButton::Retry(std::move(retry)), AlertButton::Cancel()};
    AlertController::Instance().Open(GetText(result), std::move(buttons));
}

// Covers the screen until the answer comes. `then` gets that of a success; a failure is shown.
template <class Then>
auto WhenAnswered(std::function<void()> retry, Then then) {
    return WhileCovered([retry = std::move(retry), then = std::move(then)](auto result, auto... answers) {
        if (result != decltype(result)::SUCCESS) return ShowProblem(result, retry);
        then(std::move(answers)...);
    });
}

// For what nobody waits for, such as a line of a chat: a failure is a short message, a success nothing.
inline auto ToastProblem() {
    return InThisSession([](auto result) {
        if (result != decltype(result)::SUCCESS) ToastController::Instance().Show(GetText(result));
    });
}

}
