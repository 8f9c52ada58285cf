// How almost every call of a screen goes: nothing can be touched until the answer is there, a failure is
// shown with the offer to try again, and what follows a success is all that the screen writes.
//
//     void TrophyRoadRewardItem::Claim(const std::string& materialId) {
//         InventoryService::ClaimTrophyRoadReward(trophies, version, materialId,
//             WhenAnswered([=, this] { Claim(materialId); }, [=, this](std::shared_ptr<Reward> reward) { ... }));
//     }
//
// Calls that the servers may have done although no answer came are safe to make again: RequestController.h.
#pragma once

#include <functional>
#include <utility>

#include "src/client/session/DataController.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/SpinnerController.h"

namespace Brastel {

// Without a `retry` the failure is only shown. An answer that was asked for in an earlier session changes
// nothing.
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
