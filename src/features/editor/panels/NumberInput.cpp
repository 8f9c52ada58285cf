/*
 * Turns typed text into numbers and sideways drags into distances, and raises both as events. It
 * doesn't adopt a new number by itself: the listener has to call Show with what it accepted.
 * OnBeginDrag decides whether a drag belongs to the surrounding list or to this input, and the
 * later drag events follow that choice.
 */
#include "src/features/editor/panels/NumberInput.h"

#include <cmath>

#include "engine/controls/ScrollView.h"
#include "engine/data/NumberText.h"
#include "src/client/local/LocalData.h"
#include "src/client/ui/UIUtils.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(NumberInput)

void NumberInput::OnCreate() {
    UIUtils::InitializeNumericFields(
        LocalData::Instance().settings.editor.defaultKeyboardForNumericPropertiesV2, {&Field()});
    Field().onEndEdit.Add(this, [this](const std::string& typed) { Read(typed); });
}

void NumberInput::OnDisable() { EndDrag(); }

void NumberInput::Show(float number) { ShowText(FormatNumber(number, "0.###")); }

// What the player is typing stays.
void NumberInput::ShowText(std::string text, std::string_view words) {
    placeholder->SetText(words);
    shown = std::move(text);
    if (!Field().IsEditing()) Field().SetTextWithoutNotify(shown);
}

void NumberInput::Read(const std::string& typed) {
    float number = 0;
    const bool isNumber = StringUtils::TryParse(typed, number);
    // The last shown text returns first, whether or not the typed one can be read. Typing "abc"
    // over "2.5" leaves "2.5" and a toast.
    Field().SetTextWithoutNotify(shown);
    if (isNumber) return onType.Raise(number);
    ShowToast("invalid_property");
}

// --- Dragging ---------------------------------------------------------------------------------------------

bool NumberInput::Takes(PointerKind kind) const { return !Field().IsEditing() && Widget::Takes(kind); }

void NumberInput::OnBeginDrag(PointerEvent& event) {
    list = onDrag.IsEmpty() ? object->GetInParents<ScrollView>() : ScrollView::MeantBy(event, *object);
    if (list) return list->OnBeginDrag(event);
    if (!Field().IsInteractable()) return;
    isDragged = true;
    onDragStart.Raise();
}

void NumberInput::OnDrag(PointerEvent& event) {
    if (list) return list->OnDrag(event);
    // The distance counts from the press, not from the previous event, so listeners add it to the
    // number they had at onDragStart.
    if (isDragged) onDrag.Raise(event.position.x - event.pressPosition.x);
}

void NumberInput::OnEndDrag(PointerEvent& event) {
    if (list) list->OnEndDrag(event);
    list = nullptr;
    EndDrag();
}

void NumberInput::EndDrag() {
    // The flag is cleared before the event, so a drag that OnDisable has ended isn't ended again
    // by OnEndDrag.
    if (std::exchange(isDragged, false)) onDragEnd.Raise();
}

}
