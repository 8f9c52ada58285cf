// A text in the interface.
//
// What a template writes as `text` is a key, which the game translates; `shown`, and what code sets, is shown
// as it is. Tags (engine/draw/RichText.h) are read unless tags="false"; switch them off where players' texts
// are shown.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "engine/widgets/LayoutGroup.h"
#include "engine/widgets/Theme.h"

namespace Brastel {

class Label final : public Widget {
public:
    // What a template writes as text="friends" is looked up in engine/data/TextSource.h; new texts are taken
    // over when the label is next activated.
    const std::string& Text() const;
    void SetText(std::string_view value);  // takes no memory once the label has room for it
    // A number in a format: "{0:0.0} u/s".
    void SetText(std::string_view format, double number);

    Color GetColor() const { return color.a >= 0 ? color : Style().color; }
    void SetColor(Color value) { color = value; }
    void SetStyle(std::string name);

    // With the margins.
    float PreferredWidth();
    float PreferredHeight(float width);

    // 1: all of the text is seen in its own size. Below, it needs so much more room: letters get smaller, or
    // are cut off or run out of the element.
    float Fit();

    // The text as it is set in the element, and the upper left corner at which it starts.
    const TextLayout& Layout() { return Arrange(); }
    Vector2 Corner();

    void OnEnable() override;
    void Draw(Painter& painter) override;
    SizeWish Measure(Axis axis) override;
    void OnControlState(ControlState value) override { state = value; }

private:
    DESCRIBED_PRIVATELY(Label)

    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = value;
        MarkLayout();
    }
    const TextStyle& Style() const;
    const TextLayout& Arrange();
    TextSetting SettingFor(float width) const;

    std::string text;  // the key; empty for texts that code sets
    mutable std::string shown;
    std::string style = "body";
    Color color{0, 0, 0, -1};  // alpha below 0: the style's
    Alignment align{{0, 0.5f}};
    Insets margins;
    bool wrap = true, tags = true;
    // A line that is too long gets smaller letters, then a second line, then "…". In a text that wraps,
    // letters get smaller for a word that is too long for a line.
    bool shrink = false;

    mutable int translation = 0;  // number of the source that `shown` is from

    ControlState state;
    mutable const StateStyles<TextStyle>* found = nullptr;
    TextLayout layout;
    TextMesh mesh;
};
DESCRIBE(Label, text, shown, style, color, align, margins, wrap, tags, shrink)

}
