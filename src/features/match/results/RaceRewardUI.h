// What a race has brought: trophies, experience, and tokens line by line.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/features/match/results/ResultFrame.h"

namespace Brastel {

// Declares the page that shows what a race has brought, and the row it repeats for single amounts.
// A row is given a text and a number, and one animation named "Show" serves for both its hidden
// and its shown state. The page holds one pool of such rows for experience and one for tokens,
// next to the animated totals.
struct RacePlayer;

// A line of text and number.
class RaceRewardBreakdownItem final : public Component, public IPoolItem<std::pair<std::string, int>> {
public:
    void Initialize(const std::pair<std::string, int>& entry) override;
    void Show() { animController->PlayAnimation("Show"); }
    // Sets "Show" to its initial state without playing it, which is where Show() starts from.
    void Hide() { animController->SetAnimationInitialState("Show"); }

    std::pair<std::string, int> Entry;

private:
    DESCRIBED_PRIVATELY(RaceRewardBreakdownItem)

    Ref<AnimController> animController;
    Ref<Label> descriptionLabel, valueLabel;
};
DESCRIBE(RaceRewardBreakdownItem, animController, descriptionLabel, valueLabel)

class RaceRewardUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/race_reward";

    void Open() override;
    // Overridden to do nothing, so the back action doesn't close this page.
    void Back() override {}
    void OnClickNext();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(RaceRewardUI)
    using Lines = ItemPool<RaceRewardBreakdownItem, std::pair<std::string, int>>;

    void Prepare(const RacePlayer& player);
    // Takes the player by value: a coroutine can outlive the call that started it, and a reference
    // could dangle after the first wait.
    Routine ShowRewards(RacePlayer player);
    RoutineHandle Count(NumericValueAnimator& counter, int from, int to);

    Ref<ResultFrame> frame;
    Ref<AnimController> trophyAnimController, trophyChangeAnimController;
    Ref<NumericValueAnimator> trophyAnimator;
    Ref<Label> trophyChangeLabel;
    Ref<AnimController> xpAnimController;
    Ref<Object> xpContainer;
    Ref<LevelBar> levelBar;
    Ref<AnimController> tokenAnimController;
    Ref<Object> tokenContainer;
    Ref<NumericValueAnimator> totalTokenAnimator;
    Ref<AnimController> tokenDoublerAnimController;
    Ref<NumericValueAnimator> tokenDoublerAnimator;
    std::shared_ptr<const AudioPreset> valueChangeAudioPreset;

    // Optional, so the page can be constructed before its pools are; they must be filled before
    // use.
    std::optional<Lines> xpPool, tokenPool;
};
DESCRIBE_DERIVED(
    RaceRewardUI, BaseUI, frame, trophyAnimController, trophyChangeAnimController, trophyAnimator,
    trophyChangeLabel, xpAnimController, xpContainer, levelBar, tokenAnimController, tokenContainer,
    totalTokenAnimator, tokenDoublerAnimController, tokenDoublerAnimator, valueChangeAudioPreset, OnClickNext)

}
