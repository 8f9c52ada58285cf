/*
 * Turns a key or a given text into placed letters. Measuring, fitting and drawing share one
 * `layout`, and each of them gives it the text and font before asking for a setting. What it holds
 * is the result of the last call, so Draw() goes through Corner() and Arrange() to set it anew for
 * the element's present width. Style and translation are looked up when first needed and then
 * kept.
 */
#include "engine/widgets/Label.h"

#include <cmath>

#include "engine/data/TextFormat.h"
#include "engine/data/TextSource.h"
#include "engine/opengl/Painter.h"

namespace Brastel {

REGISTER_COMPONENT(Label)

namespace {

constexpr float SMALLEST_LETTERS = 16;  // that can be read on a small screen
constexpr float TIGHT_LINES = 1.05f;    // the height of two lines where one would have stood

}

void Label::OnEnable() {
    if (text.empty() || translation == TextSource::Number()) return;
    Text();
    MarkLayout();
}

const std::string& Label::Text() const {
    // Only a label with a key is looked up, and only once for each number of the text source.
    if (!text.empty() && translation != TextSource::Number()) {
        translation = TextSource::Number();
        shown = TextSource::Find(text);
    }
    return shown;
}

void Label::SetText(std::string_view value) {
    // Compared before the key is cleared. The key goes even when the words are the same, or the
    // next change of the text source would replace what code has set.
    const bool isShown = Text() == value;
    text.clear();
    if (isShown) return;
    shown = value;
    MarkLayout();
}

void Label::SetText(std::string_view format, double number) {
    static std::string written;
    written.clear();
    const Json argument(number);
    AppendFormatted(written, format, std::span(&argument, 1));
    SetText(written);
}

void Label::SetStyle(std::string name) {
    if (style == name) return;
    style = std::move(name);
    // It points to the old style's entry, so Style() has to look it up again.
    found = nullptr;
    MarkLayout();
}

const TextStyle& Label::Style() const {
    if (!found) found = &Theme::Text(style);
    return found->For(state);
}

// --- Layout -----------------------------------------------------------------------------------------------

TextSetting Label::SettingFor(float width) const {
    // `layout` must already hold the text and font, since the widths below are measured with it.
    const TextStyle& look = Style();
    TextSetting setting{look.size, look.lineHeight, look.letterSpacing};
    setting.alignment = align.at.x < 0.25f   ? TextAlignment::LEFT
                        : align.at.x < 0.75f ? TextAlignment::CENTER
                                             : TextAlignment::RIGHT;
    float room = width - margins.left - margins.right;
    if (wrap) {
        setting.width = std::max(room, 0.0f);
        const float longest = shrink ? layout.LongestWord(setting) : 0;
        // With letters of 32, a longest word of 200 and room for 160, the size becomes 25.6. With
        // room for 50 it stops at 16. The outer min keeps a style below 16 from growing.
        if (longest > room && room > 0)
            setting.size = std::min(look.size, std::max(look.size * room / longest, SMALLEST_LETTERS));
    } else if (shrink) {
        const float natural = layout.NaturalWidth(setting);
        if (natural <= room || room <= 0) return setting;
        // Letters of 22 in a line of 400 shrink to 16.5 where there is room for 300, and the line
        // stays whole. With room for 200 they would need 11, so they stay at 16 and the line is
        // split or cut.
        if (look.size * room / natural < SMALLEST_LETTERS) {
            const float line = setting.size * setting.lineHeight;
            setting.size = std::min(look.size, SMALLEST_LETTERS);
            setting.width = room;
            // The longest word is measured at the size just set, so the order of these steps
            // matters.
            const bool mayBeTwo =
                Area().Size().y >= 2 * SMALLEST_LETTERS && layout.LongestWord(setting) <= room;
            setting.lines = mayBeTwo ? 2 : 1;
            setting.lineHeight = mayBeTwo ? TIGHT_LINES : line / setting.size;
            return setting;
        }
        setting.size *= room / natural;
        setting.lineHeight *= natural / room;  // the line itself stays as high
    }
    return setting;
}

float Label::PreferredWidth() {
    layout.SetText(Text(), Style().GetFont(), tags);
    // Rounded up, so that a label given just this width isn't short by a fraction of a unit.
    return std::ceil(layout.NaturalWidth(SettingFor(0))) + margins.left + margins.right;
}

float Label::PreferredHeight(float width) {
    layout.SetText(Text(), Style().GetFont(), tags);
    layout.Set(SettingFor(width));
    return layout.Size().y + margins.bottom + margins.top;
}

SizeWish Label::Measure(Axis axis) {
    if (axis == Axis::X) {
        const float width = PreferredWidth();
        return {wrap || shrink ? 0 : width, width, 0};  // others give way to what can't
    }
    // The height follows from the width, which must be settled first. It is minimum and preferred
    // at once, so lines aren't squeezed.
    float height = PreferredHeight(Area().Size().x);
    return {height, height, 0};
}

float Label::Fit() {
    const Vector2 size = Area().Size(), margin{margins.left + margins.right, margins.bottom + margins.top};
    const Vector2 room{size.x - margin.x, size.y - margin.y};
    layout.SetText(Text(), Style().GetFont(), tags);
    TextSetting setting = SettingFor(size.x);
    // Takes back what SettingFor() did to make the text fit; otherwise shrunken letters would
    // count as fitting.
    setting.size = Style().size;
    setting.lineHeight = Style().lineHeight;
    setting.lines = 0;
    if (!wrap) setting.width = std::numeric_limits<float>::infinity();
    const float wide = wrap ? layout.LongestWord(setting) : layout.NaturalWidth(setting);
    layout.Set(setting);
    const float high = layout.Size().y;
    float fit = wide > 0 ? std::min(1.0f, room.x / wide) : 1;
    // Boxes may be a little lower than a line: letters don't fill it.
    const float needed = high - setting.size * 0.35f;
    // The tighter axis decides: 200 wide with room for 150 gives 0.75, unless the height asks for
    // less. An empty text needs nothing and gives 1.
    return needed > 0 ? std::min(fit, room.y / needed) : fit;
}

const TextLayout& Label::Arrange() {
    PreferredHeight(Area().Size().x);
    return layout;
}

Vector2 Label::Corner() {
    Rect place = Area().Local();
    Vector2 room{place.width - margins.left - margins.right, place.height - margins.bottom - margins.top};
    Vector2 left = room - Arrange().Size();
    // y grows upwards, so the corner is measured down from the top edge: with 16 units left over
    // and an alignment of 0.5, it lies 8 below.
    return {
        place.x + margins.left + left.x * align.at.x,
        place.y + place.height - margins.top - left.y * (1 - align.at.y)};
}

// --- Look -------------------------------------------------------------------------------------------------

void Label::Draw(Painter& painter) {
    if (Text().empty()) return;
    Vector2 corner = Corner();
    const Matrix& world = object->WorldMatrix();
    float scale = world.xAxis.Length();
    if (!(scale > 0)) return;
    if (world.xAxis.y == 0 && world.xAxis.x > 0) {
        // On whole pixels, so that letters are as sharp as they were drawn.
        Vector2 place = world.Point(corner);
        // The way to the nearest pixel is in pixels, the corner in units: from 100.3 at a scale of
        // 1.5 it moves by -0.2. Turned texts are left where they are.
        corner += Vector2{std::round(place.x) - place.x, std::round(place.y) - place.y} / scale;
    }
    mesh.Update(layout, Style(), GetColor(), scale);
    mesh.Draw(painter, corner);
}

}
