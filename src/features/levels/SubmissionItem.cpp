#include "src/features/levels/SubmissionItem.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/session/Assets.h"
#include "src/shared/texts/DurationText.h"

namespace Brastel {

void SubmissionItem::ShowLevel(
    const std::string& levelId, const std::string& thumbnail, const std::string& name, int version,
    DateTime date) {
    // Its author may go on while it is judged: each version has its own picture.
    const std::string key = levelId + "-" + std::to_string(version);
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(key, thumbnail));
    nameLabel->SetText(name);
    versionLabel->SetText(version < 2 ? "" : "v" + std::to_string(version));
    dateLabel->SetText(StringUtils::GetAgoString(date, ServerTime::Now()));
}

}
