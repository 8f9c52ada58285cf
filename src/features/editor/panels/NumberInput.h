// A number that is typed after a tap, or changed by dragging sideways over it. It stands on a TextField.
//
//     input->Show(position.x);
//     input->onType.Add(this, [this](float number) { ... });
//     input->onDrag.Add(this, [this](float way) { Show(start + 0.1f * way); });
//
// Dragging up or down moves the list around it.
#pragma once

#include <string>

#include "engine/controls/TextField.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class ScrollView;

class NumberInput final : public Widget {
public:
    Event<float> onType;  // what can't be read raises a toast instead
    Event<> onDragStart, onDragEnd;
    Event<float> onDrag;  // pixels to the right since the press

    void Show(float number);
    void Show(int32_t number) { ShowText(std::to_string(number)); }
    void ShowSeveral() { ShowInstead("-"); }                           // things with different numbers
    void ShowInstead(std::string_view words) { ShowText("", words); }  // until a number is typed

    bool Takes(PointerKind kind) const override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

    void OnCreate() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(NumberInput)
    TextField& Field() const { return *object->Get<TextField>(); }
    void ShowText(std::string text, std::string_view words = "");
    void Read(const std::string& typed);
    void EndDrag();

    Ref<Label> placeholder;
    std::string shown;
    bool isDragged = false;
    Ref<ScrollView> list;  // has the drag
};
DESCRIBE(NumberInput, placeholder, onType, onDragStart, onDragEnd, onDrag)

}
