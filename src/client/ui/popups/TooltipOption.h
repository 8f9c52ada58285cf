// The entries of context menus, and how each is shown.
#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

DESCRIBED_ENUM(TooltipOptionType, NEUTRAL_BUTTON, SUCCESS_BUTTON, DANGER_BUTTON, TEXT)

// Who alone gets the entry; it carries their badge.
DESCRIBED_ENUM(TooltipOptionRole, NONE, LEVEL_REVIEWER, MODERATOR, ADMIN)

struct TooltipOption {
    std::string key;   // of its localized label,
    std::string text;  // or the label itself
    std::function<void()> callback;
    TooltipOptionType type{};
    TooltipOptionRole role{};
    int order = 0;
};

class TooltipOptionItem final : public Component, public IPoolItem<TooltipOption> {
public:
    void Initialize(const TooltipOption& option) override;
    void OnClickButton();

private:
    DESCRIBED_PRIVATELY(TooltipOptionItem)

    Ref<Object> buttonGo, textGo;
    Ref<Label> buttonLabel, textLabel;
    TooltipOption tooltipOption;
};
DESCRIBE(TooltipOptionItem, buttonGo, textGo, buttonLabel, textLabel, OnClickButton)

}
