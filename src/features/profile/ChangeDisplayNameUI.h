// Gives the player another name. The first change is free.
#pragma once

#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"

namespace Brastel {

// A dialog with one text field, a description and a confirm button. OnChangeName and
// OnClickConfirm are listed in the description below together with the widgets; ChangeDisplayName
// is not, and takes the name as an argument instead of reading the field.
class ChangeDisplayNameUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/change_display_name";

    void Open() override;

private:
    DESCRIBED_PRIVATELY(ChangeDisplayNameUI)
    void OnChangeName();
    void OnClickConfirm();
    void ChangeDisplayName(const std::string& displayName);

    Ref<Label> descriptionLabel, confirmButtonLabel;
    Ref<TextField> displayNameInputField;
};
DESCRIBE_DERIVED(
    ChangeDisplayNameUI, BaseUI, descriptionLabel, confirmButtonLabel, displayNameInputField, OnChangeName,
    OnClickConfirm)

}
