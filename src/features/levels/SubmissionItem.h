// The card of a level that somebody has handed in, to a contest or as a level of the day.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/shared/records/levels/Level.h"

namespace Brastel {

class SubmissionItem : public Component {
protected:
    DESCRIBED_PRIVATELY(SubmissionItem)

    // LevelSubmission or DailyLevelSubmission, which name the same things alike.
    template <class Submission>
    void Show(const Submission& submission, bool showsName) {
        ShowLevel(
            submission.levelId, submission.levelThumbnail, submission.levelName, submission.levelVersion,
            submission.date);
        authorGo->SetActive(showsName);
        authorLabel->SetText(submission.displayName);
    }
    // Whatever else can be done with it: sharing, the cache, ids for moderators, and what administrators get.
    template <class Submission>
    static void AddOptions(
        TooltipBuilder::Options& options, const Submission& submission, std::function<void()> toggleNames) {
        AddLevelOptions(
            options, submission.levelId, submission.levelVersion, submission.userId,
            submission.levelId + " - " + submission.userId + " - " + submission.levelName + " - " +
                submission.displayName,
            std::move(toggleNames));
    }

private:
    void ShowLevel(
        const std::string& levelId, const std::string& thumbnail, const std::string& name, int version,
        DateTime date);
    static void AddLevelOptions(
        TooltipBuilder::Options& options, const std::string& levelId, int levelVersion,
        const std::string& userId, const std::string& info, std::function<void()> toggleNames);

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, dateLabel, authorLabel;
    Ref<Object> authorGo;
};
DESCRIBE(SubmissionItem, thumbnailImage, nameLabel, versionLabel, dateLabel, authorLabel, authorGo)

}
