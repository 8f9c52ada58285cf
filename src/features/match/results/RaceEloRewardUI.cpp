/*
 * Shows the change of a rating in steps: the number, the change, the league, and then the bar
 * towards the next one. Open sets the starting values and works out where the bar begins and ends,
 * and ShowRating plays the steps one after another. EloBar turns a rating into a position between
 * the bounds of its league, and its Fill goes through the leagues on the way.
 */
#include "src/features/match/results/RaceEloRewardUI.h"

#include <algorithm>

#include "src/client/session/Screens.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(EloBar)
REGISTER_COMPONENT(RaceEloRewardUI)

namespace {

constexpr double PAUSE = 0.25;  // seconds of real time between two steps

// Where a league begins and ends. The highest has no end: its bar is full.
std::pair<int, int> BoundsOf(int league, const std::vector<int>& steps) {
    // The steps must not be empty, or the clamps would get an upper limit below the lower one.
    // With steps 0, 100, 200, league 1 gives 0 and 100, while league 3 gives 200 twice.
    const int last = int(steps.size()) - 1;
    return {steps[size_t(std::clamp(league - 1, 0, last))], steps[size_t(std::clamp(league, 0, last))]};
}

// Who has fallen a little below a league keeps it: then the bar is empty, and leads to the league after it.
int OnBar(int elo, int league, const std::vector<int>& steps) {
    // With league 2 beginning at 100, a rating of 95 is drawn as 100.
    return steps.empty() ? elo : std::max(elo, BoundsOf(league, steps).first);
}

}

void EloBar::SetValue(int elo, const std::vector<int>& steps) {
    StopRoutines();  // an earlier change may still be on its way
    eloAnimator->Stop();
    if (steps.empty()) return eloAnimator->SetValue(0, 0, 1);
    const int league = Constants::GetLeagueNumFromElo(elo, steps);
    const auto [min, max] = BoundsOf(league, steps);
    nextLeagueIcon->InitializeCompetitiveLeague(std::min(league + 1, int(steps.size())));
    eloAnimator->SetValue(elo, min, max);
}

RoutineHandle EloBar::Animate(int fromElo, int toElo, const std::vector<int>& steps) {
    // Must come before Run, because SetValue stops the routines of this bar and would end the new
    // one as well.
    SetValue(fromElo, steps);
    return steps.empty() ? RoutineHandle() : Run(Fill(fromElo, toElo, steps));
}

// Takes a copy of the steps, as the routine runs on after the call that started it. A gain of 25
// points takes 1.25 seconds, one of 50 or more takes 2.
Routine EloBar::Fill(int fromElo, int toElo, std::vector<int> steps) {
    const float duration =
        MIN_DURATION + (MAX_DURATION - MIN_DURATION) * std::clamp(float(toElo - fromElo) / 50, 0.0f, 1.0f);
    const int first = Constants::GetLeagueNumFromElo(fromElo, steps);
    const int last = Constants::GetLeagueNumFromElo(toElo, steps);
    for (int league = first; league <= last; ++league) {
        const auto [min, max] = BoundsOf(league, steps);
        const int from = league == first ? fromElo : min, to = league == last ? toElo : max;
        // Shares out the time by points, so the speed stays even across leagues. From 90 to 120
        // with a bound at 100, a third of it goes to the first part. Equal ends would divide by
        // zero, hence the 1.
        const float share = fromElo < toElo ? float(to - from) / float(toElo - fromElo) : 1;
        nextLeagueIcon->InitializeCompetitiveLeague(std::min(league + 1, int(steps.size())));
        RoutineHandle counting =
            eloAnimator->Animate(from, to, min, max, valueChangeAudioPreset, duration * share);
        co_await counting;
        if (league == last) break;
        leagueAnimController->PlayAnimation("Show");
        while (leagueAnimController && leagueAnimController->IsPlaying()) co_await NextFrame();
    }
}

void RaceEloRewardUI::Open(const RaceEloRewardData& data) {
    BaseUI::Open();
    frame->Begin();
    for (const auto& block : {eloAnimController, eloChangeAnimController, leagueAnimController}) {
        block->SetAnimationInitialState("Show");
    }
    eloAnimator->SetValue(data.prevElo, 0, 0);
    eloChangeLabel->SetText(Standings::Signed(data.eloChange));
    leagueIcon->InitializeCompetitiveLeague(data.leagueNum);
    const int to = OnBar(data.elo, data.leagueNum, data.leagueSteps);
    // After a loss or no change both ends are equal, so the bar stands at the new rating at once
    // and ShowRating leaves it alone. The number itself still counts down.
    const int from = data.eloChange < 1 ? to : OnBar(data.prevElo, data.prevLeagueNum, data.leagueSteps);
    eloBar->SetValue(from, data.leagueSteps);
    frame->LeadOnAfter(Run(ShowRating(data, from, to)));
}

Routine RaceEloRewardUI::ShowRating(RaceEloRewardData data, int fromOnBar, int toOnBar) {
    RoutineHandle step = frame->Play(*eloAnimController, "Show");
    co_await step;
    co_await RealSeconds(PAUSE);
    if (data.eloChange != 0) {
        eloChangeAnimController->PlayAnimation("Show");
        step = eloAnimator->Animate(data.prevElo, data.elo, 0, 0, valueChangeAudioPreset, 0.5f);
        co_await step;
    }
    co_await RealSeconds(PAUSE);
    step = frame->Play(*leagueAnimController, "Show");
    co_await step;
    co_await RealSeconds(PAUSE);
    if (fromOnBar < toOnBar) {
        step = eloBar->Animate(fromOnBar, toOnBar, data.leagueSteps);
        co_await step;
        co_await RealSeconds(PAUSE);
    }
    co_await RealSeconds(0.5);
}

void RaceEloRewardUI::OnClickNext() {
    if (IsOpen()) Screens::Instance().OpenMenu();
}

}
