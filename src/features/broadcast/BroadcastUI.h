// The frame around the pictures of a broadcast: the two teams with their racers, the score of the tournament, the
// time that is left, and who leads.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/toasts/SlideToast.h"
#include "src/features/match/StandingsList.h"

namespace Brastel {

class BroadcastScreen;
struct TeamRace;

// A team's corner: its country, and a place for the picture of each racer.
class BroadcastTeamReference final : public Component {
public:
    Ref<Label> countryLabel;
    Ref<Image> flagIcon;
    std::vector<Ref<Rectangle>> transforms;
    std::vector<Ref<SlideToast>> slideToasts;
    std::vector<Ref<Label>> displayNameLabels;
};
DESCRIBE(BroadcastTeamReference, countryLabel, flagIcon, transforms, slideToasts, displayNameLabels)

class BroadcastUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/broadcast";

    using BaseUI::Open;
    void Open(BroadcastScreen& screen);
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;

    // Names the racer, and gives the pixels of the screen for his picture; none when there is no place.
    std::optional<Rect> ShowRacer(size_t team, size_t slot, const std::string& displayName);
    void UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace);
    void UpdateTimerUI();
    void ShowTeamRaceFinished();

    void Update() override;

private:
    DESCRIBED_PRIVATELY(BroadcastUI)
    void ShowLeader(const TeamRace& race, const TeamRace& prevRace);

    Ref<BroadcastScreen> broadcastScreen;
    Ref<Label> scoreLabel, timerLabel, statusLabel;
    Ref<AnimController> statusAnimController;
    std::vector<Ref<BroadcastTeamReference>> teamReferences;
    Ref<StandingsList> playerRanking;
    std::shared_ptr<const AudioPreset> positionChangeAudioPreset;
};
DESCRIBE_DERIVED(BroadcastUI, BaseUI, scoreLabel, timerLabel, statusLabel, statusAnimController, teamReferences,
                 playerRanking, positionChangeAudioPreset)

}
