// The card of a level that somebody has handed in, to a contest or as a level of the day.
#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/client/ui/dialogs/Dialogs.h"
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
    // Who has handed it in is hidden at first, so that nobody judges by names.
    template <class List>
    static TooltipOption NamesOption() {
        return {
            .text = "Toggle names",
            .callback =
                [] {
                    auto& list = Dialogs::Get<List>();
                    list.ShowNames = !list.ShowNames;
                    list.UpdateUI();
                },
            .role = TooltipOptionRole::ADMIN,
            .order = int(TooltipOrder::ADMIN_SPECIFIC)};
    }

private:
    void ShowLevel(
        const std::string& levelId, const std::string& thumbnail, const std::string& name, int version,
        DateTime date);

    Ref<Image> thumbnailImage;
    Ref<Label> nameLabel, versionLabel, dateLabel, authorLabel;
    Ref<Object> authorGo;
};
DESCRIBE(SubmissionItem, thumbnailImage, nameLabel, versionLabel, dateLabel, authorLabel, authorGo)

}
