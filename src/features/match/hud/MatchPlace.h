// One's place among the others of a match, and the way to their list. It announces who has taken the lead.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/popups/SlideToast.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

struct Cup;
struct Practice;
struct Race;
struct RoundsRace;
struct TeamRace;
struct TeamSurvivalRace;

class MatchPlace final : public Component {
public:
    void Open();    // in the mode of the game that begins
    void Update();  // once more, from what is known
    void Hide();    // the announcements

    // What the match server has said, and what was known before; null to show it once more.
    void Show(const Practice& practice, const Practice* previous = nullptr);
    void Show(const Race& race, const Race* previous = nullptr);
    void Show(const TeamRace& race, const TeamRace* previous = nullptr);
    void Show(const TeamSurvivalRace& race, const TeamSurvivalRace* previous = nullptr);
    void Show(const RoundsRace& race, const RoundsRace* previous = nullptr);
    void Show(const Cup& cup, const Cup* previous = nullptr);

    void OnClickPositions();

private:
    DESCRIBED_PRIVATELY(MatchPlace)

    void ShowPosition(int position, int total);
    template <class Record>
    void ShowPositionIn(const Record& record);
    template <class Record>
    void ShowNewLeader(const Record& record, const Record& previous);

    Ref<Label> positionLabel;
    Ref<Image> positionIconImage;
    std::shared_ptr<const Sprite> rankingSprite, membersSprite;
    Ref<SlideToast> slideToast;
    std::shared_ptr<const AudioPreset> positionChangeAudioPreset;
};
DESCRIBE(
    MatchPlace, positionLabel, positionIconImage, rankingSprite, membersSprite, slideToast,
    positionChangeAudioPreset, OnClickPositions)

}
