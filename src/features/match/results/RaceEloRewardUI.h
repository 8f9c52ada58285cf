// What a rated race has done to the player's rating, and how far it is to the next league.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/rewards/NumericValueAnimator.h"
#include "src/features/match/results/ResultFrame.h"

namespace Brastel {

struct RaceEloRewardData {
    int eloChange = 0, elo = 0, leagueNum = 0, prevElo = 0, prevLeagueNum = 0;
    std::vector<int> leagueSteps;  // where each league begins
};

// A rating between the bounds of its league, and the league that comes next. It fills league after league.
class EloBar final : public Component {
public:
    static constexpr float MIN_DURATION = 0.5f, MAX_DURATION = 2;  // seconds, the latter for 50 points

    void SetValue(int elo, const std::vector<int>& leagueSteps);
    RoutineHandle Animate(int fromElo, int toElo, const std::vector<int>& leagueSteps);

private:
    DESCRIBED_PRIVATELY(EloBar)
    Routine Fill(int fromElo, int toElo, std::vector<int> leagueSteps);

    Ref<AnimController> leagueAnimController;  // "Show" celebrates a new league
    Ref<LeagueIcon> nextLeagueIcon;
    Ref<NumericValueAnimator> eloAnimator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
};
DESCRIBE(EloBar, leagueAnimController, nextLeagueIcon, eloAnimator, valueChangeAudioPreset)

class RaceEloRewardUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/race_elo_reward";

    using BaseUI::Open;
    void Open(const RaceEloRewardData& data);
    void Back() override {}
    void OnClickNext();

private:
    DESCRIBED_PRIVATELY(RaceEloRewardUI)
    Routine ShowRating(RaceEloRewardData data, int fromOnBar, int toOnBar);

    Ref<ResultFrame> frame;
    Ref<AnimController> eloAnimController, eloChangeAnimController, leagueAnimController;
    Ref<NumericValueAnimator> eloAnimator;
    Ref<Label> eloChangeLabel;
    Ref<LeagueIcon> leagueIcon;
    Ref<EloBar> eloBar;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;
};
DESCRIBE_DERIVED(
    RaceEloRewardUI, BaseUI, frame, eloAnimController, eloChangeAnimController, leagueAnimController,
    eloAnimator, eloChangeLabel, leagueIcon, eloBar, valueChangeAudioPreset, OnClickNext)

}
