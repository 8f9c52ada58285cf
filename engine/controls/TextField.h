// A text that the player edits.
//
// A tap starts editing and sets the caret; Enter, Escape or a press elsewhere ends it. Tab goes on to the
// next field of the dialog. While there is no text, the element `placeholder` is shown. Places in the text
// are bytes; its limit counts UTF-16 units.
#pragma once

#include "engine/controls/Selectable.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/Theme.h"

namespace Brastel {

enum class Key : uint8_t;

enum class ContentKind { STANDARD, CUSTOM, EMAIL, PASSWORD };
DESCRIBE_ENUM(ContentKind, STANDARD, CUSTOM, EMAIL, PASSWORD)
// What a keyboard on the screen should offer, where the system lets the program choose.
enum class KeyboardKind { DEFAULT, NUMBERS_AND_PUNCTUATION, EMAIL };
DESCRIBE_ENUM(KeyboardKind, DEFAULT, NUMBERS_AND_PUNCTUATION, EMAIL)

class TextField final : public Selectable {
public:
    Event<const std::string&> onChange;   // the text is another one, by the player or by SetText
    Event<const std::string&> onEndEdit;  // once for each edit in which the player changed the text
    Event<const std::string&> onSubmit;   // Enter

    int characterLimit = 0;  // 0: none
    bool multiLine = false, readOnly = false;
    bool startsEditing = false;  // as soon as it is shown, where there are real keys
    bool selectsAll = false;     // the tap that starts editing selects the whole text: typing replaces it
    ContentKind contentKind = ContentKind::STANDARD;
    KeyboardKind keyboardKind = KeyboardKind::DEFAULT;

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    void SetTextWithoutNotify(std::string_view value);

    bool IsEditing() const { return isEditing; }
    void StartEditing();
    void EndEditing();
    size_t Caret() const { return caret; }
    void SelectText(size_t from, size_t to);  // the caret comes to stand at `to`
    std::string_view SelectedText() const;

    void OnEnable() override;
    void OnDisable() override;
    void Draw(Painter& painter) override;
    SizeWish Measure(Axis axis) override;
    void OnControlState(ControlState value) override { state = value; }
    bool EditsText() const override { return isEditing; }
    void OnDeselect() override { EndEditing(); }
    void OnInput(const InputEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    // Dragging selects text while it is edited; before, it moves the list around the field.
    bool Takes(PointerKind kind) const override;

protected:
    bool LooksOn() const override { return isEditing; }

private:
    DESCRIBED_PRIVATELY(TextField)
    void OnKey(const InputEvent& event);
    void GoToField(int direction);
    Routine StartWhenShown();
    void Type(std::string_view added);
    void Replace(size_t from, size_t to, std::string_view replacement);
    void MoveCaret(size_t place);
    size_t Neighbour(size_t place, int direction, bool wholeWord) const;
    void ShowPlaceholder();

    const TextStyle& Style() const;
    const TextLayout& Arrange();
    Rect Inner() const;
    Vector2 Corner();  // the upper left one of the text, scrolled so that the caret is in view
    // Between places in the text and in what is shown: dots, and what an input method holds ready.
    size_t ToShown(size_t place) const;
    size_t FromShown(size_t place) const;
    size_t PlaceAt(Vector2 local);

    std::string text;
    std::string textStyle = "input";
    Insets padding{16, 10, 16, 10};
    Alignment align;  // sideways, of one line
    Ref<Object> placeholder;

    std::string composition;       // stands at the caret
    size_t caret = 0, anchor = 0;  // the selection lies between them
    bool isEditing = false, wasChanged = false;
    double blinkStart = 0;
    Vector2 scroll;
    ControlState state;
    std::string shown;
    TextLayout layout;
    TextMesh mesh;
};
DESCRIBE_DERIVED(
    TextField, Selectable, text, textStyle, padding, align, placeholder, characterLimit, multiLine, readOnly,
    startsEditing, selectsAll, contentKind, keyboardKind, onChange, onEndEdit, onSubmit)

}
