// What follows a call to the servers.
//
//     ClubService::JoinClub(id, WhenAnswered([=] { Join(id); }, [](bool joined, ...) { ... }));
//
// covers the screen until the answer comes, and says what went wrong. Answers that come after the end of the
// session are dropped before they get here (RequestController.h).
#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "src/client/session/DataController.h"
#include "src/client/session/start/StartController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/calls/ServiceResults.h"

namespace Brastel {

// For what no service answers, such as a file or the player: the callback, which does nothing once the
// session of this moment has ended.
template <class Callback>
auto InThisSession(Callback callback) {
    return [session = Session().SessionId(), callback = std::move(callback)](auto... answers) {
        const auto* data = DataController::FindInstance();
        if (data && data->SessionId() == session) callback(std::move(answers)...);
    };
}

// Covers the screen until the answer comes.
template <class Callback>
auto WhileCovered(Callback callback) {
    SpinnerController::Instance().Open();
    return [callback = std::move(callback)](auto... answers) {
        SpinnerController::Instance().Close();
        callback(std::move(answers)...);
    };
}

// Whether the player can't race because of a ban. It came after they had started the program.
template <class Result>
bool IsBanFromRacing(Result result) {
    if constexpr (
        std::is_same_v<Result, MatchmakingServiceResult> || std::is_same_v<Result, LobbyServiceResult>) {
        return result == Result::USER_BANNED;
    }
    return false;
}

// Says what went wrong; with another try when there is a `retry`. A ban leads to the start, which says why,
// and until when.
template <class Result>
void ShowProblem(Result result, std::function<void()> retry = nullptr) {
    std::vector<AlertButton> buttons{AlertButton::Ok()};
    if (IsBanFromRacing(result)) {
        buttons = {AlertButton::Ok([] { StartController::Instance().Restart(); })};
    } else if (retry) {
        buttons = {AlertButton::Retry(std::move(retry)), AlertButton::Cancel()};
    }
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
    return [](auto result) {
        if (result != decltype(result)::SUCCESS) ToastController::Instance().Show(GetText(result));
    };
}

}
