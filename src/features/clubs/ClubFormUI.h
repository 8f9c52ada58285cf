// The forms in which a club is founded, and changed by its admins.
#pragma once

#include <functional>

#include "engine/controls/Dropdown.h"
#include "engine/controls/Slider.h"
#include "engine/controls/TextField.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/shared/records/social/Club.h"

namespace Brastel {

// What the form says.
struct ClubSettings {
    std::string name, description, clubIcon;
    ClubJoinType joinType{};
    int requiredTrophies = 0;
    Country country{};
};

class ClubFormUI : public BaseUI {
public:
    void Open() override;

protected:
    DESCRIBED_PRIVATELY(ClubFormUI)
    void OnClickChangeIcon();
    void OnChangeRequiredTrophies();
    void OnClickSubmit();
    // Also to try again: all but the texts is read anew.
    void Submit(const std::string& name, const std::string& description);
    void Fill(const ClubSettings& settings);
    void SetSubmitText(const std::string& text);
    ClubSettings Read() const;  // the texts without white space around them

    virtual void UpdateButton() {}
    virtual bool CanPay(const ClubSettings& settings) const = 0;  // else a toast says what is missing
    virtual void Send(const ClubSettings& settings, std::function<void()> retry) = 0;

    Ref<ClubIconView> clubIconView;
    Ref<TextField> nameInputField, descriptionInputField;
    Ref<Label> requiredTrophiesLabel, infoLabel;
    Ref<Object> submitButton;
    Ref<Slider> requiredTrophiesSlider;
    Ref<Dropdown> joinTypeDropdown, countryDropdown;

    std::vector<Country> countries;  // as they stand in the list
    std::string clubIcon;
};
DESCRIBE_DERIVED(
    ClubFormUI, BaseUI, clubIconView, nameInputField, descriptionInputField, requiredTrophiesLabel, infoLabel,
    submitButton, requiredTrophiesSlider, joinTypeDropdown, countryDropdown, OnClickChangeIcon,
    OnChangeRequiredTrophies, OnClickSubmit, UpdateButton)

class CreateClubUI final : public ClubFormUI {
public:
    static constexpr std::string_view VIEW = "views/create_club";
    void Open() override;

private:
    bool CanPay(const ClubSettings& settings) const override;
    void Send(const ClubSettings& settings, std::function<void()> retry) override;
};
DESCRIBE_DERIVED(CreateClubUI, ClubFormUI)

class UpdateClubUI final : public ClubFormUI {
public:
    static constexpr std::string_view VIEW = "views/update_club";
    void Open() override;

private:
    void UpdateButton() override;
    bool CanPay(const ClubSettings& settings) const override;
    void Send(const ClubSettings& settings, std::function<void()> retry) override;
};
DESCRIBE_DERIVED(UpdateClubUI, ClubFormUI)

}
