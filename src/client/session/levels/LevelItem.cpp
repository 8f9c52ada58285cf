/*
 * Fills the card of a level from its record and the session's data, and acts on taps. Where the
 * card stands decides what a tap does: with a level picker among its parents it selects the level,
 * otherwise it starts a practice run, whose context also tells whether the card stood in a
 * profile. The handlers read the data that Initialize has stored, so they must not run before it.
 */
#include "src/client/session/levels/LevelItem.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/shared/core/Colors.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/LevelProgress.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(LevelItem)

namespace {

// The first part of the progress that knows the level decides, and the others aren't looked at. A
// level without progress counts as not liked.
bool IsLiked(const std::string& levelId) {
    for (const auto& part : Session().UserProgressParts) {
        if (const LevelProgress* progress = part->levelProgresses.Find(levelId)) return progress->like;
    }
    return false;
}

}

void LevelItem::Initialize(const LevelItemData& newData) {
    data = newData;
    const Level& level = *data.level;
    const std::string version = std::to_string(level.version);  // each has its own picture
    thumbnailImage->SetSprite(
        Assets::Instance().GetLevelThumbnail(level.id + "-" + version, level.thumbnail));
    nameLabel->SetText(level.name);
    // A first version goes without a number: 1 shows nothing, 3 shows "v3".
    versionLabel->SetText(level.version < 2 ? "" : "v" + version);
    dateLabel->SetText(StringUtils::GetAgoString(level.creationDate, ServerTime::Now()));
    authorLabel->SetText(level.author.displayName);
    // A level without an author's run has a time of 0, as AuthorRuns::Set leaves it, and shows
    // dashes.
    authorTimeLabel->SetText(level.authorTime < 1 ? "--" : StringUtils::GetRunTimeString(level.authorTime));
    medalIcon->Initialize(Session().GetLevelMedal(level.id, level.version));
    likesLabel->SetText("<sprite name=\"like\" tint=1> " + std::to_string(data.likes));
    likesLabel->SetColor(IsLiked(level.id) ? GetColors().likedColor : GetColors().unlikedColor);
}

void LevelItem::OnClickPlay() {
    auto* picker = object->GetInParents<LevelPickerUIBase>();
    picker ? picker->SelectLevel(data.level->id, data.level->version) : Play();
}

void LevelItem::Play() {
    const Level& level = *data.level;
    auto context = Context::ForPractice(ContextOrigin::LEVEL_BROWSER, level.id, level.version);
    // The context starts out with the browser as its origin, which a profile replaces with itself
    // and its user. The mark of the daily level is set only outside of profiles.
    if (const auto* profile = object->GetInParents<ProfileUIBase>()) {
        context->origin = ContextOrigin::PROFILE;
        context->userProfile = profile->UserProfile;
    } else {
        context->dailyLevel = data.dailyLevel;
    }
    LevelActions::Play(level, std::move(context));
}

void LevelItem::OnLongPressTooltip() { LevelMenu::Show(*data.level, *object); }

void LevelItem::ShowUser() { TooltipBuilder::ShowUser(data.level->author.id); }

}
