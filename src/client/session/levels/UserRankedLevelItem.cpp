/*
 * Lists one ranked result of a player and starts its level on a tap; of the level itself only id
 * and version are kept, so both methods look it up in the session and have to cope with finding
 * none.
 */
#include "src/client/session/levels/UserRankedLevelItem.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/RankedLevelItem.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(UserRankedLevelItem)

void UserRankedLevelItem::Initialize(const UserRankedLevelItemData& newData) {
    data = newData;
    const UserRankedLevel& result = data.userRankedLevel;
    const RankedLevel* level = Session().TryGetRankedLevel(data.levelId, data.levelVersion);
    place->Initialize(data.position);
    // A result can outlast its level's rank: the name is then empty, while time, date and points
    // still show.
    levelNameLabel->SetText(level ? level->name : "");
    timeLabel->SetText(StringUtils::GetRunTimeString(result.time));
    dateLabel->SetText(StringUtils::GetAgoString(result.date, ServerTime::Now()));
    speedPointsLabel->SetText(GetSpeedPointsText(result.speedPoints));
}

// Versions that are no longer ranked can't be played.
void UserRankedLevelItem::OnClickSelect() {
    // Looked up anew, as the level may have lost its rank since Initialize.
    const RankedLevel* level = Session().TryGetRankedLevel(data.levelId, data.levelVersion);
    if (!level) return;
    auto context = Context::ForPractice(ContextOrigin::PROFILE_RANKED, level->id, level->version);
    // The item has to sit beneath a ProfileUIBase, whose profile goes along with the context.
    context->userProfile = object->GetInParents<ProfileUIBase>()->UserProfile;
    LevelActions::Play(*level, std::move(context));
}

}
