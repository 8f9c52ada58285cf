// The context menu: a few options beside what was pressed, with an arrow that points at it.
//
//     TooltipController::Instance().Open(*row, TooltipSide::RIGHT, true,
//                                        {{.key = "delete", .callback = ...}});
#pragma once

#include <optional>
#include <vector>

#include "engine/widgets/Rectangle.h"
#include "src/client/ui/dialogs/SingletonUI.h"
#include "src/client/ui/popups/TooltipOption.h"

namespace Brastel {

// Of the element, on which the menu opens.
DESCRIBED_ENUM(TooltipSide, LEFT, RIGHT, TOP, BOTTOM)

class TooltipController final : public SingletonUI<TooltipController> {
public:
    static constexpr float ARROW_OFFSET = 20;  // from the place that is pointed at to the panel

    using SingletonUI::Open;
    // Points at the middle of the element, or of its edge on that side. Options come by their order; choosing
    // one closes the menu first.
    void Open(const Object& element, TooltipSide side, bool fromCenter, std::vector<TooltipOption> options);
    // At a point of the screen.
    void Open(Vector2 position, TooltipSide side, std::vector<TooltipOption> options);
    void OnClickOverlay() { Back(); }

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(TooltipController)
    void Place(Vector2 position, TooltipSide side);

    Ref<Rectangle> panelTransform;
    Ref<Object> optionContainer;
    Ref<Rectangle> leftArrowTransform, rightArrowTransform, topArrowTransform, bottomArrowTransform;
    Ref<Rectangle> boundsTransform;  // the panel stays inside

    std::optional<ItemPool<TooltipOptionItem, TooltipOption>> optionPool;
};
DESCRIBE(
    TooltipController, animController, panelTransform, optionContainer, leftArrowTransform,
    rightArrowTransform, topArrowTransform, bottomArrowTransform, boundsTransform, OnClickOverlay)

}
