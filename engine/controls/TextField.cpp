/*
 * Edits UTF-8 text in which `caret` and `anchor` are byte offsets, equal when nothing is selected.
 * While editing, OnInput takes typed text, a composition that isn't part of `text` yet, and keys;
 * their changes go through Replace, which raises onChange. Arrange builds `shown`, the text as it
 * is seen, and ToShown and FromShown translate offsets between the two. Corner arranges and
 * scrolls, so Draw and PlaceAt call it before they use `layout`.
 */
#include "engine/controls/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Unicode.h"
#include "engine/controls/Pointers.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/platform/Clipboard.h"

namespace Brastel {

REGISTER_COMPONENT(TextField)

namespace {

constexpr std::string_view DOT = "•";
constexpr float SMALLEST_SHARE = 0.6f;  // of the letters of a text that is too long
constexpr float CARET_WIDTH = 2.5f;
constexpr double BLINK_SECONDS = 0.53;
constexpr Color SELECTION_COLOR{0.5f, 0.16f, 1, 0.55f};

// Bytes of the form 10xxxxxx continue a UTF-8 character. The end of the text counts as outside, so
// loops over these bytes stop there.
bool IsInsideCharacter(std::string_view text, size_t place) {
    return place < text.size() && (static_cast<uint8_t>(text[place]) & 0xC0) == 0x80;
}

size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (size_t n = 0; n < text.size(); ++n) count += !IsInsideCharacter(text, n);
    return count;
}

}

// --- Text -------------------------------------------------------------------------------------------------

void TextField::ShowPlaceholder() {
    // A composition counts as text here, so the placeholder goes before the first letter is
    // committed.
    if (placeholder) placeholder->SetActive(text.empty() && composition.empty());
}

void TextField::SetTextWithoutNotify(std::string_view value) {
    // A limit of 0 or less means no limit.
    if (characterLimit > 0) value = Unicode::Part(value, 0, characterLimit);
    text = Unicode::Repaired(std::string(value));
    composition.clear();
    // The old offsets may lie outside the new text or within one of its characters.
    caret = anchor = text.size();
    ShowPlaceholder();
    MarkLayout();
}

void TextField::SetText(std::string_view value) {
    std::string old = text;
    SetTextWithoutNotify(value);
    if (text != old) onChange.Raise(text);
}

// Expects byte offsets at the starts of characters, with `from` not after `to`. Replacing nothing
// by nothing is no change, so Backspace at the very start raises no event. onChange comes last,
// when caret, anchor and placeholder already fit the new text.
void TextField::Replace(size_t from, size_t to, std::string_view replacement) {
    if (readOnly || (from == to && replacement.empty())) return;
    text.replace(from, to - from, replacement);
    MoveCaret(from + replacement.size());
    anchor = caret;
    wasChanged = true;
    ShowPlaceholder();
    MarkLayout();
    onChange.Raise(text);
}

// Typed and pasted text both pass through here. In a field with one line, "a\tb\nc" becomes "a
// bc". Tabs turn into blanks first, so an e-mail field drops them as well.
void TextField::Type(std::string_view added) {
    std::string fitting;
    while (!added.empty()) {
        char32_t c = Unicode::TakeFirst(added);
        if (c == '\t') c = ' ';
        bool isControl = (c < ' ' && !(c == '\n' && multiLine)) || c == 0x7F;
        if (!isControl && !(c == ' ' && contentKind == ContentKind::EMAIL)) Unicode::Append(fitting, c);
    }
    if (characterLimit > 0) {
        // The selection is about to be replaced and doesn't count: with a limit of 10, a text of 9
        // characters with 4 of them selected has room for 5. A text already over the limit gets
        // room for 0, not a negative number.
        int kept = Unicode::Length(text) - Unicode::Length(SelectedText());
        fitting = Unicode::Part(fitting, 0, std::max(characterLimit - kept, 0));
    }
    Replace(std::min(caret, anchor), std::max(caret, anchor), fitting);
}

std::string_view TextField::SelectedText() const {
    return std::string_view(text).substr(
        std::min(caret, anchor), std::max(caret, anchor) - std::min(caret, anchor));
}

// `from` may lie after `to`, as in a drag to the left; the caret is at `to` either way. `from`
// isn't moved to the start of a character, so it has to be one.
void TextField::SelectText(size_t from, size_t to) {
    MoveCaret(to);
    anchor = std::min(from, text.size());
}

void TextField::MoveCaret(size_t place) {
    // An offset within a character falls back to its start, as cutting there would break the
    // UTF-8.
    caret = std::min(place, text.size());
    while (IsInsideCharacter(text, caret)) --caret;
    // The blinking starts anew, so the caret is seen right after each move.
    blinkStart = GetClock().realTime;
}

// Returns the place unchanged at either end of the text. By whole words in "one two", it goes back
// from 7 to 4 and then to 0, and forward from 0 to 3 and then to 7.
size_t TextField::Neighbour(size_t place, int direction, bool wholeWord) const {
    auto isBlank = [&](size_t at) { return text[at] == ' ' || text[at] == '\n'; };
    auto step = [&] {
        if (direction < 0 ? place == 0 : place >= text.size()) return false;
        // size_t(-1) wraps around, so adding it goes one byte back. A character of three bytes
        // takes three rounds.
        do place += size_t(direction);
        while (IsInsideCharacter(text, place));
        return true;
    };
    if (!wholeWord) {
        step();
        return place;
    }
    // Over the blanks, then to the far end of the word.
    auto next = [&] { return direction < 0 ? place - 1 : place; };
    auto isAtEnd = [&] { return direction < 0 ? place == 0 : place >= text.size(); };
    while (!isAtEnd() && isBlank(next())) step();
    while (!isAtEnd() && !isBlank(next())) step();
    return place;
}

// --- Editing ----------------------------------------------------------------------------------------------

void TextField::OnEnable() {
    Selectable::OnEnable();
    ShowPlaceholder();
    if (startsEditing && Input::HasKeyboard()) Run(StartWhenShown());
}

// Whoever opens the dialog fills the field first.
Routine TextField::StartWhenShown() {
    co_await NextFrame();
    StartEditing();
}

void TextField::OnDisable() {
    // Comes before the base class so that typing stops and onEndEdit is still raised for changes.
    EndEditing();
    Selectable::OnDisable();
}

void TextField::StartEditing() {
    if (isEditing || !IsInteractable()) return;
    // Keys and texts go to the selected control, so without this the field would get none.
    Pointers::Current().Select(this);
    isEditing = true;
    wasChanged = false;
    SelectText(selectsAll ? 0 : text.size(), text.size());
    UpdateState();
    Input::Current().StartTyping(Area().OnScreen());
}

void TextField::EndEditing() {
    if (!isEditing) return;
    // Cleared before anything else is called, so a handler that ends the editing again returns at
    // once.
    isEditing = false;
    // An unfinished composition is dropped, not typed.
    composition.clear();
    anchor = caret;
    Input::Current().StopTyping();
    ShowPlaceholder();
    UpdateState();
    if (std::exchange(wasChanged, false)) onEndEdit.Raise(text);
}

void TextField::OnInput(const InputEvent& event) {
    if (!isEditing) return Selectable::OnInput(event);
    switch (event.kind) {
        case InputEvent::Kind::TEXT:
            composition.clear();
            return Type(event.text);
        case InputEvent::Kind::COMPOSITION:
            // Kept out of `text`: it raises no onChange and isn't held to the character limit
            // until it arrives as TEXT.
            composition = readOnly ? "" : event.text;
            ShowPlaceholder();
            return MarkLayout();
        case InputEvent::Kind::KEY:
            // An input method uses the keys itself while it has something ready.
            if (event.down && composition.empty()) OnKey(event);
            return;
        default:
            return;
    }
}

// To the next field that can be edited, of all that stand in the same dialog or on the same page.
void TextField::GoToField(int direction) {
    std::vector<TextField*> fields;
    // Climbs until a parent holds at least two usable fields, so the nearest group that has a
    // choice is the one that counts.
    for (const Object* part = object->Parent(); part && fields.size() < 2; part = part->Parent()) {
        fields.clear();
        part->CollectInTree(fields);
        std::erase_if(fields, [](const TextField* field) { return !field->IsInteractable(); });
    }
    const auto own = std::ranges::find(fields, this);
    if (fields.size() < 2 || own == fields.end()) return EndEditing();
    // Adding the size first avoids going below zero: of 3 fields, going back from the first gives
    // 0 + 3 - 1 = 2, the last.
    const size_t place = size_t(own - fields.begin()) + fields.size() + size_t(direction);
    TextField& next = *fields[place % fields.size()];
    next.StartEditing();
    next.SelectText(0, next.text.size());
}

void TextField::OnKey(const InputEvent& event) {
    const Key key = event.key;
    const bool control = event.control, shift = event.shift;
    size_t from = std::min(caret, anchor), to = std::max(caret, anchor);
    auto go = [&](size_t place) {
        MoveCaret(place);
        // With Shift the anchor stays, which extends the selection or starts one.
        if (!shift) anchor = caret;
    };
    auto goSideways = [&](int direction) {
        // Without Shift, a selection collapses to the side that the arrow points to.
        if (from != to && !shift) return go(direction < 0 ? from : to);
        go(Neighbour(caret, direction, control));
    };
    // Goes by the caret's place in the layout, so it lands near the same x in the other line.
    // Heights grow upwards here, which is why UP adds a line.
    auto goToLine = [&](float lines) {
        const TextLayout& set = Arrange();
        Vector2 place = set.CaretAt(ToShown(caret));
        place.y += lines * set.Setting().size * set.Setting().lineHeight;
        go(FromShown(set.OffsetAt(place)));
    };
    auto goToEdge = [&](bool end) {
        // Home searches from the byte before the caret: in "ab\ncd" with the caret at 3 it finds
        // the break at 2 and stays at 3. At 0 that byte doesn't exist, and the subtraction would
        // wrap and search the whole text.
        size_t edge = end          ? text.find('\n', caret)
                      : caret == 0 ? std::string::npos
                                   : text.rfind('\n', caret - 1);
        go(edge == std::string::npos ? (end ? text.size() : 0) : end ? edge : edge + 1);
    };
    switch (key) {
        case Key::LEFT:
            return goSideways(-1);
        case Key::RIGHT:
            return goSideways(1);
        case Key::UP:
            return goToLine(1);
        case Key::DOWN:
            return goToLine(-1);
        case Key::HOME:
            return goToEdge(false);
        case Key::END:
            return goToEdge(true);
        case Key::BACKSPACE:
            // A selection is removed alone; without one it is the character before the caret, or
            // with Control everything back to the start of the word.
            return Replace(from == to ? Neighbour(caret, -1, control) : from, to, "");
        case Key::DELETE:
            return Replace(from, from == to ? Neighbour(caret, 1, control) : to, "");
        case Key::RETURN: {
            if (multiLine) return Type("\n");
            // A handler of onSubmit may remove this field, so it is touched again only if the Ref
            // still holds it.
            Ref<TextField> self = this;
            onSubmit.Raise(text);
            if (self) EndEditing();
            return;
        }
        case Key::TAB:
            return GoToField(shift ? -1 : 1);
        case Key::ESCAPE:
            return EndEditing();
        default:
            break;
    }
    if (!control) return;
    // A password can be pasted and selected but not copied or cut.
    bool isSecret = contentKind == ContentKind::PASSWORD;
    if (key == Key::A) SelectText(0, text.size());
    if (key == Key::V) Type(Clipboard::Get());
    if ((key == Key::C || key == Key::X) && from != to && !isSecret) {
        Clipboard::Set(std::string(SelectedText()));
        // In a read-only field Replace refuses, so cutting there just copies.
        if (key == Key::X) Replace(from, to, "");
    }
}

bool TextField::Takes(PointerKind kind) const {
    // Until it is edited, a drag goes on to an element further up, such as a list around the
    // field.
    return (kind != PointerKind::DRAG || isEditing) && Selectable::Takes(kind);
}

void TextField::OnPointerClick(PointerEvent& event) {
    Vector2 local;
    if (!event.IsPrimary() || !Area().FromScreen(event.position, local)) return;
    // With selectsAll, the click that starts the editing keeps the whole text selected, and the
    // next one places the caret.
    const bool wasEditing = isEditing;
    StartEditing();
    if (isEditing && (wasEditing || !selectsAll)) SelectText(PlaceAt(local), PlaceAt(local));
}

void TextField::OnDrag(PointerEvent& event) {
    Vector2 local, start;
    if (!Area().FromScreen(event.position, local) || !Area().FromScreen(event.pressPosition, start)) return;
    SelectText(PlaceAt(start), PlaceAt(local));
}

// --- Look -------------------------------------------------------------------------------------------------

const TextStyle& TextField::Style() const { return Theme::Text(textStyle).For(state); }

Rect TextField::Inner() const {
    Rect place = Area().Local();
    return {
        place.x + padding.left, place.y + padding.bottom,
        std::max(place.width - padding.left - padding.right, 0.0f),
        std::max(place.height - padding.bottom - padding.top, 0.0f)};
}

size_t TextField::ToShown(size_t place) const {
    // Each character is one dot, whatever its own length: after a single "é" of two bytes, place 2
    // becomes the size of one dot.
    if (contentKind == ContentKind::PASSWORD) return CountCharacters(text.substr(0, place)) * DOT.size();
    // The composition stands at the caret and moves what follows. With "abcd", the caret at 2 and
    // "xy" composed, "abxycd" is shown: 1 stays 1, 2 becomes 4 and 3 becomes 5.
    return place < caret ? place : place + composition.size();
}

size_t TextField::FromShown(size_t place) const {
    if (contentKind == ContentKind::PASSWORD) {
        size_t from = 0;
        for (size_t count = place / DOT.size(); count > 0; --count) from = Neighbour(from, 1, false);
        return from;
    }
    // A place within the composition falls back to the caret: in "abxycd" 3 gives 2, and 5 gives
    // 3. The inner minimum keeps the subtraction from wrapping below zero.
    return place <= caret ? place : std::max(caret, place - std::min(place, composition.size()));
}

// Starts afresh at each call, because text, caret, composition, look and width may have changed
// since the last one.
const TextLayout& TextField::Arrange() {
    shown.clear();
    if (contentKind == ContentKind::PASSWORD) {
        for (size_t n = CountCharacters(text); n > 0; --n) shown += DOT;
    } else {
        shown.append(text, 0, caret).append(composition).append(text, caret);
    }
    const TextStyle& look = Style();
    layout.SetText(shown, look.GetFont(), false);
    TextSetting setting{look.size, look.lineHeight, look.letterSpacing};
    if (multiLine) setting.width = Inner().width;
    layout.Set(setting);
    // While nobody edits it, all of it is seen, unless that takes letters too small to be read.
    const float share = Inner().width / std::max(layout.Size().x, 1.0f);
    // A text of 400 in a width of 300 is set at 0.75 of its size. One of 800 would need 0.375,
    // gets 0.6 and still runs out of the field.
    if (!multiLine && !isEditing && share < 1) {
        setting.size *= std::max(share, SMALLEST_SHARE);
        layout.Set(setting);
    }
    return layout;
}

// Gives the upper left corner of the text in local units, and first scrolls so that the caret can
// be seen.
Vector2 TextField::Corner() {
    Rect inner = Inner();
    const TextLayout& set = Arrange();
    size_t place = ToShown(caret);
    const TextLine& line = set.Lines()[set.LineAt(place)];
    auto keepIn = [](float& moved, float low, float high, float room, float length) {
        // Moves no further than needed: in a room of 100, a caret from 150 to 152.5 takes a scroll
        // of 0 to 52.5, and one of 80 stays. Ordering the bounds keeps the clamp valid when the
        // line is larger than the room. The second clamp stops at the ends of the text.
        moved = std::clamp(moved, std::min(high - room, low), std::max(low, high - room));
        moved = std::clamp(moved, 0.0f, std::max(length - room, 0.0f));
    };
    // Without editing, 0 scrolls back to the beginning of the text.
    float x = isEditing ? set.CaretAt(place).x : 0;
    keepIn(scroll.x, x, x + CARET_WIDTH, inner.width, set.Size().x + CARET_WIDTH);
    if (!multiLine) {
        // Just the spare width is shared out, so a text that fills the field starts at its left
        // edge.
        float left = std::max(inner.width - set.Size().x, 0.0f) * align.at.x;
        return {inner.x + left - scroll.x, inner.Center().y + set.Size().y / 2};
    }
    // Line tops are negative below the first line, so the sign is turned to get the distance from
    // the top.
    keepIn(scroll.y, -line.top, -line.top + line.height, inner.height, set.Size().y);
    return {inner.x - scroll.x, inner.y + inner.height + scroll.y};
}

size_t TextField::PlaceAt(Vector2 local) {
    Vector2 corner = Corner();
    return FromShown(layout.OffsetAt(local - corner));
}

SizeWish TextField::Measure(Axis axis) {
    if (axis == Axis::X) return {0, 200, 0};
    const TextStyle& look = Style();
    // One line has the same height whatever is in it; several lines have to be set first to know
    // where they wrap.
    float height = multiLine ? Arrange().Size().y : look.size * look.lineHeight;
    return {0, height + padding.bottom + padding.top, 0};
}

void TextField::Draw(Painter& painter) {
    Rect inner = Inner();
    Vector2 corner = Corner();
    const Matrix& world = object->WorldMatrix();
    float scale = std::max(world.xAxis.Length(), 0.01f);
    Vector2 pixel = world.Point(corner);
    // Puts the corner on whole world units: with a scale of 2, a corner at 10.3 moves by -0.3,
    // which is -0.15 in local units.
    corner += Vector2{std::round(pixel.x) - pixel.x, std::round(pixel.y) - pixel.y} / scale;

    painter.Push();
    // Wider by the caret on both sides, so it isn't cut off at the edge of the text.
    painter.Clip(
        {inner.x - CARET_WIDTH, inner.y - padding.bottom, inner.width + 2 * CARET_WIDTH,
         inner.height + padding.bottom + padding.top});
    if (caret != anchor) {
        size_t from = ToShown(std::min(caret, anchor)), to = ToShown(std::max(caret, anchor));
        for (size_t n = 0; n < layout.Lines().size(); ++n) {
            const TextLine& line = layout.Lines()[n];
            // Leaves out the character between two lines. In "ab\ncd" the first line ends at 2,
            // and a selection from 1 to 4 gives one box for "b" and one for "c".
            size_t end = n + 1 < layout.Lines().size() ? layout.Lines()[n + 1].offset - 1 : shown.size();
            if (to <= line.offset || from >= end) continue;
            float left = layout.CaretAt(std::max<size_t>(from, line.offset)).x;
            float right = to < end ? layout.CaretAt(to).x : line.left + line.width;
            painter.DrawBox(
                {corner.x + left, corner.y + line.top - line.height, right - left, line.height},
                BoxLook::Plain(SELECTION_COLOR, 4));
        }
    }
    // Drawn after the selection, so the letters lie on top of it.
    mesh.Update(layout, Style(), Style().color, scale);
    mesh.Draw(painter, corner);
    if (isEditing) {
        size_t place = ToShown(caret);
        const TextLine& line = layout.Lines()[layout.LineAt(place)];
        float x = corner.x + layout.CaretAt(place).x, foot = corner.y + line.top - line.height;
        if (!composition.empty()) {
            // Untranslated, the caret's offset is where the composition begins in `shown`, and
            // ToShown gave its end; the line between them underlines it.
            float start = corner.x + layout.CaretAt(caret).x;
            painter.DrawBox({start, foot + 2, x - start, 2}, BoxLook::Plain(Style().color));
        }
        // Seen in the first half of each 1.06 seconds: 0.3 seconds after a move it shows, after
        // 0.7 it doesn't.
        bool isVisible = std::fmod(GetClock().realTime - blinkStart, 2 * BLINK_SECONDS) < BLINK_SECONDS;
        if (isVisible) {
            painter.DrawBox(
                {x, foot + line.height * 0.12f, CARET_WIDTH, line.height * 0.76f},
                BoxLook::Plain(Theme::Box("caret").For({}).color, CARET_WIDTH / 2));
        }
    }
    painter.Pop();
}

}
