// A player in the standings and results of every mode: place, face and name, and then what that mode counts.
//
// One row serves them all: what a record doesn't say isn't shown. Standings.h makes the records.
#pragma once

#include <functional>
#include <optional>

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/TimeDifferenceLabel.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/AudioPreset.h"
#include "src/shared/records/match/Player.h"

namespace Brastel {

struct RacePlayerItemData {
    Player player;
    bool isMine = false;
    std::optional<int> position;  // below 0: not placed yet; null: the mode has no places
    std::optional<int64_t> time;  // milliseconds, 0 or less: not finished yet; null: it doesn't count
    int64_t bestTime = 0;         // of all players
    int teamId = 0;               // whose colour surrounds the face; 0: no teams
    bool disconnected = false, unfairRace = false;

    // What the race is worth: trophies, a rating, or points.
    std::string valueIcon;    // address of a sprite
    std::string gain, total;  // "+8" and "1248"
    // Revives, deaths and damage of a team that survives together.
    std::vector<int> counts;

    std::string runId;
    std::string emote;        // shown last
    UserTooltipParams about;  // what a report of the player is about
};

class RacePlayerItem final : public Component, public IPoolItem<RacePlayerItemData> {
public:
    void Initialize(const RacePlayerItemData& data) override;
    void Show();  // comes, with a sound
    void Hide();  // until then
    void ShowEmote(const std::string& emote);
    void AnimateEliminated();

    void OnClickPlayer();
    void OnLongPressTooltip();

    RacePlayerItemData Data;
    std::function<void(const RacePlayerItemData&)> onClick;

private:
    DESCRIBED_PRIVATELY(RacePlayerItem)
    void ShowPlayer();
    void ShowTime();
    void ShowValues();

    Ref<AnimController> animController, emoteAnimController, eliminatedAnimController;
    Ref<PlaceTile> placeTile;
    Ref<Object> noPlaceGo;  // keeps the face off the edge
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<StyledBox> teamRing;
    Ref<Object> disconnectedGo, unfairRaceGo;
    Ref<Label> displayNameLabel, clubLabel, timeLabel;
    Ref<TimeDifferenceLabel> timeDifferenceLabel;
    Ref<Image> valueIcon;
    Ref<Label> gainLabel, totalLabel;
    Ref<Object> valueGo, countsGo;
    std::vector<Ref<Label>> countLabels;
    Ref<EmoteView> emoteView;
    std::shared_ptr<const AudioPreset> itemShowAudioPreset;
};
DESCRIBE(
    RacePlayerItem, animController, emoteAnimController, eliminatedAnimController, placeTile, noPlaceGo,
    playerIconView, skinView, teamRing, disconnectedGo, unfairRaceGo, displayNameLabel, clubLabel, timeLabel,
    timeDifferenceLabel, valueGo, valueIcon, gainLabel, totalLabel, countsGo, countLabels, emoteView,
    itemShowAudioPreset, OnClickPlayer, OnLongPressTooltip)

}
