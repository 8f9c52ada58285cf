// A box in a style of the theme: panel, row, the face of a button.
#pragma once

#include "engine/widgets/Theme.h"

namespace Brastel {

class StyledBox final : public Widget {
public:
    void SetStyle(std::string name);
    void SetColor(Color value) { color = value; }  // instead of the style's
    void ResetColor() { color = NO_COLOR; }

    void Draw(Painter& painter) override;
    float Alpha() const override { return Style().alpha; }
    bool IsSolid() const override { return solid; }
    void OnControlState(ControlState value) override { state = value; }

private:
    DESCRIBED_PRIVATELY(StyledBox)
    const BoxStyle& Style() const;

    static constexpr Color NO_COLOR{0, 0, 0, -1};

    std::string style = "panel";
    std::string shape;  // another style, whose radius and lip are taken: the same button in other sizes
    bool solid = true;  // false: touches go through it
    Color color = NO_COLOR;
    ControlState state;
    mutable const StateStyles<BoxStyle>* found = nullptr;
};
DESCRIBE(StyledBox, style, shape, solid, color)

}
