/*
 * Shows what a race has brought: trophies, then experience, then tokens with their doublers. Open
 * looks up the player in the race of the context, Prepare puts the page into its state before the
 * rewards, and ShowRewards brings the values in one by one. The lines that Prepare puts into the
 * pools decide which steps ShowRewards plays. OnClickNext marks the result as seen and leaves for
 * the menu.
 */
#include "src/features/match/results/RaceRewardUI.h"

#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/platform/AdController.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/match/Race.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(RaceRewardBreakdownItem)
REGISTER_COMPONENT(RaceRewardUI)

namespace {

constexpr double REWARD_PAUSE = 0.25;   // seconds of real time between two steps
constexpr float COUNT_DURATION = 0.5f;  // of scaled time

}

void RaceRewardBreakdownItem::Initialize(const std::pair<std::string, int>& entry) {
    Entry = entry;
    // A new line starts out fully shown; Prepare hides it afterwards, and Show brings it in when
    // its turn comes.
    animController->SetAnimationFinalState("Show");
    descriptionLabel->SetText(Entry.first);
    valueLabel->SetText(std::to_string(Entry.second));
}

void RaceRewardUI::OnCreate() {
    xpPool.emplace(*xpContainer);
    tokenPool.emplace(*tokenContainer);
}

void RaceRewardUI::Open() {
    BaseUI::Open();
    frame->Begin();
    const RacePlayer* player = Context::Instance()->race->GetPlayerWithId(Context::Instance()->playerId);
    // With no result to show, the page leads on at once, and the fields keep what they had.
    if (!player || !player->result) return frame->LeadOn(false);
    Prepare(*player);
    frame->LeadOnAfter(Run(ShowRewards(*player)));
}

void RaceRewardUI::Prepare(const RacePlayer& player) {
    const RacePlayerResult& result = *player.result;
    const RacePlayerTokenChange& tokens = result.tokenChange;
    // Positions count from 0, so 3 is shown as 4. The value -1 means no place, and the text made
    // here is then not used.
    const std::string place = player.position == 0 ? Localization::Get("winner")
                                                   : Localization::Get("position_x", player.position + 1);
    for (const auto& block :
         {trophyAnimController, trophyChangeAnimController, xpAnimController, tokenAnimController}) {
        block->SetAnimationInitialState("Show");
    }
    trophyAnimator->SetValue(result.prevTrophies, 0, 0);
    trophyChangeLabel->SetText(Standings::Signed(result.trophyChange));

    const bool hasPlace = player.position != -1;
    // At most one line. The level bar moves along with it in ShowRewards, so without a place it
    // stays at the previous level.
    xpPool->Set(
        hasPlace ? std::vector{std::pair(place, result.xpChange)}
                 : std::vector<std::pair<std::string, int>>());
    levelBar->SetValue(result.prevLevel, result.prevXp);

    std::vector<std::pair<std::string, int>> lines;
    if (hasPlace && tokens.tokensUsed >= 1) lines.emplace_back(place, tokens.tokensUsed);
    if (tokens.newLeagueBonus >= 1)
        lines.emplace_back(Localization::Get("new_league"), tokens.newLeagueBonus);
    if (tokens.levelUpBonus >= 1) lines.emplace_back(Localization::Get("level_up"), tokens.levelUpBonus);
    tokenPool->Set(lines);
    totalTokenAnimator->SetValue(0, 0, 0);
    // Has to follow both calls of Set, since it goes over the items that these have made active.
    for (auto* pool : {&*xpPool, &*tokenPool}) {
        for (const auto& item : pool->GetActiveItems()) item->Hide();
    }
    tokenDoublerAnimController->SetAnimationInitialState("Open");  // keeps its room until it comes
    tokenDoublerAnimController->object->SetActive(tokens.tokenDoublersUsed >= 1);
    tokenDoublerAnimator->SetValue(result.prevTokenDoublers, 0, 0);
}

RoutineHandle RaceRewardUI::Count(NumericValueAnimator& counter, int from, int to) {
    return counter.Animate(from, to, 0, 0, valueChangeAudioPreset, COUNT_DURATION);
}

// Takes a copy of the player, because the routine runs across many frames. The reference to the
// result points into that copy and holds as long as the routine does.
Routine RaceRewardUI::ShowRewards(RacePlayer player) {
    const RacePlayerResult& result = *player.result;
    RoutineHandle step = frame->Play(*trophyAnimController, "Show");
    co_await step;
    co_await RealSeconds(REWARD_PAUSE);
    if (result.trophyChange != 0) {
        // Not awaited, so the change appears while the trophies count.
        trophyChangeAnimController->PlayAnimation("Show");
        step = Count(*trophyAnimator, result.prevTrophies, result.trophies);
        co_await step;
    }
    co_await RealSeconds(REWARD_PAUSE);

    step = frame->Play(*xpAnimController, "Show");
    co_await step;
    co_await RealSeconds(REWARD_PAUSE);
    for (const auto& line : xpPool->GetActiveItems()) {
        line->Show();
        step = levelBar->Animate(result.prevLevel, result.prevXp, result.level, result.xp);
        co_await step;
        co_await RealSeconds(REWARD_PAUSE);
    }

    step = frame->Play(*tokenAnimController, "Show");
    co_await step;
    co_await RealSeconds(REWARD_PAUSE);
    // Carries the sum from line to line, so the counter goes on where it stopped: lines of 20 and
    // 10 count from 0 to 20, then from 20 to 30.
    int total = 0;
    for (const auto& line : tokenPool->GetActiveItems()) {
        line->Show();
        step = Count(*totalTokenAnimator, total, total + line->Entry.second);
        co_await step;
        total += line->Entry.second;
        co_await RealSeconds(REWARD_PAUSE);
    }
    // One number serves twice: it decides whether doublers are shown, and it is what they add to
    // the total. With 30 used, a total of 30 goes on to 60.
    if (const int doubled = result.tokenChange.tokenDoublersUsed; doubled >= 1) {
        step = frame->Play(*tokenDoublerAnimController, "Open");
        co_await step;
        co_await RealSeconds(REWARD_PAUSE);
        // Runs beside the count of the total and has no sound of its own, so that the sound is not
        // played twice. Both take the same time, and the routine waits for the second.
        tokenDoublerAnimator->Animate(
            result.prevTokenDoublers, result.tokenDoublers, 0, 0, nullptr, COUNT_DURATION);
        step = Count(*totalTokenAnimator, total, total + doubled);
        co_await step;
        co_await RealSeconds(REWARD_PAUSE);
    }
    co_await RealSeconds(0.5);
}

void RaceRewardUI::OnClickNext() {
    if (!IsOpen()) return;
    // Cleared and saved on the click and before leaving, so the result stays marked as pending for
    // as long as the player has not gone on.
    LocalData::Instance().pendingRaceResultVisualisation = false;
    LocalData::Save();
    const RacePlayer* player = Context::Instance()->race->GetPlayerWithId(Context::Instance()->playerId);
    // Without a player or a result the condition is false, and no ad is asked for.
    AdController::Instance().GoToMenu(player && player->result && player->result->showAd);
}

}
