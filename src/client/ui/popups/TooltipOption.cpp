/*
 * Fills a menu entry as plain text or as a styled button with an optional badge, and runs its
 * callback when it is tapped.
 */
#include "src/client/ui/popups/TooltipOption.h"

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(TooltipOptionItem)

void TooltipOptionItem::Initialize(const TooltipOption& option) {
    tooltipOption = option;
    const std::string text = option.key.empty() ? option.text : Localization::Get(option.key);
    const bool isButton = option.type != TooltipOptionType::TEXT;
    buttonGo->SetActive(isButton);
    textGo->SetActive(!isButton);
    if (!isButton) return textLabel->SetText(text);

    // Follows the order of TooltipOptionType; TEXT has no style here because it has returned
    // above.
    static constexpr const char* STYLES[] = {"item", "good item", "danger item"};
    buttonLabel->SetStyle(STYLES[size_t(option.type)]);
    const bool hasBadge = option.role != TooltipOptionRole::NONE;
    buttonLabel->SetText(hasBadge ? "<sprite name=\"" + LowerCaseName(option.role) + "\"> " + text : text);
}

void TooltipOptionItem::OnClickButton() {
    // A copy survives even if the callback gives this item another option.
    if (auto callback = tooltipOption.callback) callback();
}

}
