// What a moderator does about one player: their penalties, and what others have reported.
#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/client/ui/lists/PagedList.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

// The order is that of the toggles, since OnChooseTab casts their index to this type.
DESCRIBED_ENUM(ManagePenaltiesTab, PENALTIES, REPORTS)

class PenaltyItem final : public Component, public IPoolItem<UserPenalty> {
public:
    // Keeps a copy of the penalty besides filling the labels, because OnClickTooltip needs its id
    // later.
    void Initialize(const UserPenalty& penalty) override;
    void OnClickTooltip();

private:
    DESCRIBED_PRIVATELY(PenaltyItem)

    Ref<Label> typeLabel, textLabel, creationDateLabel, endDateLabel, seenLabel;

    UserPenalty penalty;
};
DESCRIBE(PenaltyItem, typeLabel, textLabel, creationDateLabel, endDateLabel, seenLabel, OnClickTooltip)

class ReportItem final : public Component, public IPoolItem<UserReport> {
public:
    // Puts the text on one line and hides the context label when the report carries no message.
    void Initialize(const UserReport& report) override;

private:
    DESCRIBED_PRIVATELY(ReportItem)

    Ref<Label> reasonLabel, textLabel, dateLabel, contextLabel;
};
DESCRIBE(ReportItem, reasonLabel, textLabel, dateLabel, contextLabel)

class ManagePenaltiesUI final : public ManagePenaltiesUIBase {
public:
    void Open(const Brastel::User& user) override;
    // Public because PenaltyItem calls it once the moderator has confirmed. It returns before the
    // server has answered.
    void DeletePenalty(const std::string& penaltyId);

    // Has to run before the first Open, which uses the pools and the paged list made here.
    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ManagePenaltiesUI)
    using ManagePenaltiesUIBase::Open;
    void OnChooseTab(int index);
    void OnChangePenaltiesTextDropdown();
    void OnClickPenaltiesAdd();
    void AddPenalty();
    // Draws the current tab from User and reports; call it after either has changed.
    void UpdateUI();
    void ResetAddUI();
    // Fills the dropdown and predefinedTexts together, so that an index means the same in both.
    void SetTextOptions();

    Ref<Label> displayNameLabel;
    Ref<ToggleGroup> tabs;
    Ref<Object> penaltiesGo, penaltyContainer, penaltiesNoPenaltyGo, reportContainer;
    Ref<Dropdown> penaltiesAddPenaltyTypeDropdown, penaltiesAddPenaltyTextDropdown,
        penaltiesAddPenaltyDurationDropdown;
    Ref<TextField> penaltiesAddPenaltyTextInputField;
    Ref<PagedListView> reportList;

    Brastel::User User;
    ManagePenaltiesTab currentTab{};
    // The texts behind the dropdown's options, index for index. The one option past its end is
    // "Custom".
    std::vector<std::string> predefinedTexts;
    // Replaced by each Open, so that reports about the previous player aren't shown for the next.
    std::shared_ptr<Pages<UserReport>> reports;
    // These three are optional because they are built on containers that aren't at hand until
    // OnCreate.
    std::optional<ItemPool<PenaltyItem, UserPenalty>> penaltyPool;
    std::optional<ItemPool<ReportItem, UserReport>> reportPool;
    std::optional<PagedList<ReportItem, UserReport>> reportPages;
};
DESCRIBE_DERIVED(
    ManagePenaltiesUI, BaseUI, displayNameLabel, tabs, penaltiesGo, penaltyContainer, penaltiesNoPenaltyGo,
    penaltiesAddPenaltyTypeDropdown, penaltiesAddPenaltyTextDropdown, penaltiesAddPenaltyDurationDropdown,
    penaltiesAddPenaltyTextInputField, reportContainer, reportList, OnChooseTab,
    OnChangePenaltiesTextDropdown, OnClickPenaltiesAdd)

}
