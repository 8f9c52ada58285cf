// Small forms by which players report a player, a level or a club to the moderators.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/social/TooltipBuilder.h"

namespace Brastel {

enum class ReportServiceResult : int32_t;

// Where the reasons and the reporter's words come from, the same in all of them.
class ReportForm final : public Component {
public:
    // Each dialog calls this when it opens, so no reason or text from an earlier report is left.
    // The reasons have to be in the order of the enum to which the dialog casts Reason().
    void Reset(std::vector<std::string> reasons);
    // Counts from 0 in the order given to Reset, and is 0 right after it.
    int Reason() const { return reasonDropdown->Index(); }
    // Hands out a reference and not a copy, so copy it if it must outlast the next Reset.
    const std::string& Text() const { return textInputField->Text(); }

private:
    DESCRIBED_PRIVATELY(ReportForm)

    Ref<Dropdown> reasonDropdown;
    Ref<TextField> textInputField;
};
DESCRIBE(ReportForm, reasonDropdown, textInputField)

class UserReportUI final : public UserReportUIBase {
public:
    // The four strings after the user's id say where the report arose. They are sent along with it
    // unchanged.
    void Open(
        const std::string& userId, const std::string& runId, const std::string& raceId,
        const std::string& eventId, const std::string& messageText) override;

private:
    DESCRIBED_PRIVATELY(UserReportUI)
    using UserReportUIBase::Open;
    // Sends the report, and is called again as its own retry.
    void OnClickReport();

    Ref<ReportForm> form;
    std::string userId;
    // Set anew by each Open, so a report never carries the context of an earlier one.
    UserTooltipParams context;
};
DESCRIBE_DERIVED(UserReportUI, BaseUI, form, OnClickReport)

class ClubReportUI final : public ClubReportUIBase {
public:
    void Open(const std::string& clubId) override;

private:
    DESCRIBED_PRIVATELY(ClubReportUI)
    using ClubReportUIBase::Open;
    void OnClickReport();

    Ref<ReportForm> form;
    // A copy, because the report is sent long after Open has returned.
    std::string clubId;
};
DESCRIBE_DERIVED(ClubReportUI, BaseUI, form, OnClickReport)

class LevelReportUI final : public LevelReportUIBase {
public:
    void Open(const std::string& levelId) override;

private:
    DESCRIBED_PRIVATELY(LevelReportUI)
    using LevelReportUIBase::Open;
    void OnClickReport();

    Ref<ReportForm> form;
    std::string levelId;
};
DESCRIBE_DERIVED(LevelReportUI, BaseUI, form, OnClickReport)

}
