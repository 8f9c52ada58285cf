// The frame around the pictures of a broadcast: the two teams with their racers, the score of the tournament,
// the time that is left, and who leads.
#pragma once

#include <map>

#include "engine/widgets/Image.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/popups/SlideToast.h"
#include "src/features/match/standings/StandingsList.h"
#include "src/features/match/standings/TeamRaceTeamItem.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

class BroadcastScreen;
struct TeamRace;
struct TeamRaceTeam;

// A team's side of the screen: its country, and for each racer a place for the picture, a name and a note.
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
    void OnClickMenu() { Back(); }

    struct PlacedRacer {
        Player player;
        Rectangle* frame;  // for the picture
    };
    // Shares the screen out among the racers of the current race, as far as there is room.
    std::vector<PlacedRacer> PlaceRacers();

    void UpdateTimerUI();
    void ShowScore();
    void ShowTeamRaceFinished();
    void UpdateTeamRaceUI(const TeamRace& race, const TeamRace* prevRace);

    void OnCreate() override;
    void Update() override;

private:
    DESCRIBED_PRIVATELY(BroadcastUI)
    void ShowLeader(const TeamRace& race, const TeamRace& prevRace);

    Ref<BroadcastScreen> broadcastScreen;
    Ref<Label> scoreLabel, timerLabel, statusLabel;
    Ref<AnimController> statusAnimController;
    std::vector<Ref<BroadcastTeamReference>> teamReferences;
    Ref<StandingsList> playerRanking;
    Ref<LayoutSorter> teamRankingLayoutSorter;
    std::shared_ptr<const AudioPreset> positionChangeAudioPreset;

    std::optional<RankedRows<TeamRaceTeamItem, TeamRaceTeamItemData>> teamRanking;
    std::map<int, Ref<SlideToast>> notes;  // by player id, over the picture of each
};
DESCRIBE_DERIVED(
    BroadcastUI, BaseUI, scoreLabel, timerLabel, statusLabel, statusAnimController, teamReferences,
    playerRanking, teamRankingLayoutSorter, positionChangeAudioPreset, OnClickMenu)

}
