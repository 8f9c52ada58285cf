// The times for each medal of a level, and what the highest ones mean.
#include "engine/widgets/Label.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

// Defined wholly in this source file, so other code reaches it through LevelMedalsUIBase.
class LevelMedalsUI final : public LevelMedalsUIBase {
public:
    void Open(
        const std::string& levelId, int32_t levelVersion, int64_t silverMedalTime, int64_t goldMedalTime,
        int64_t authorTime) override;

private:
    DESCRIBED_PRIVATELY(LevelMedalsUI)

    Ref<Label> silverTimeLabel, goldTimeLabel, authorTimeLabel, championTimeLabel, descriptionLabel;
    Ref<Object> championGo;
};
DESCRIBE_DERIVED(
    LevelMedalsUI, BaseUI, silverTimeLabel, goldTimeLabel, authorTimeLabel, championTimeLabel,
    descriptionLabel, championGo)
REGISTER_COMPONENT(LevelMedalsUI)

void LevelMedalsUI::Open(
    const std::string& levelId, int32_t levelVersion, int64_t silverMedalTime, int64_t goldMedalTime,
    int64_t authorTime) {
    BaseUI::Open();
    auto orNone = [](int64_t time) {
        // A time below 1 counts as not set and reads "--" instead of a zero time.
        return time < 1 ? std::string("--") : std::string(StringUtils::GetRunTimeString(time));
    };
    silverTimeLabel->SetText(orNone(silverMedalTime));
    goldTimeLabel->SetText(orNone(goldMedalTime));
    authorTimeLabel->SetText(orNone(authorTime));
    std::string description = Localization::Get("author_medal_description");
    // Null when this version of the level isn't ranked. Then the champion row is hidden and its
    // label left as it was, which is why the row has to be switched on every opening.
    const RankedLevel* ranked = Session().TryGetRankedLevel(levelId, levelVersion);
    championGo->SetActive(ranked != nullptr);
    if (ranked) {
        championTimeLabel->SetText(orNone(ranked->championMedalTime));
        // The text grows in order: author medal, champion medal if the level is ranked, and at
        // last the call to collect them all, parted by blank lines.
        description += "<br><br>" + Localization::Get("champion_medal_description");
    }
    descriptionLabel->SetText(description + "<br><br>" + Localization::Get("collect_all_medals"));
}

}
