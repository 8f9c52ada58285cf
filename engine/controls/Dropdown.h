// One choice of a list that opens on a tap.
//
// `list` is the inactive design of the opened list: somewhere in it stands a Toggle with a Label, and maybe
// an Image, for an option. A copy of it opens above the dialog, at the chosen option; its first toggle is the
// design's and stays hidden, then comes one for each option.
#pragma once

#include <string>
#include <vector>

#include "engine/controls/Selectable.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class Dropdown final : public Selectable {
public:
    struct Option {
        std::string text;  // with tags
        std::shared_ptr<const Sprite> picture = nullptr;
    };

    Event<int> onChange;  // the player chose another option than before

    const std::vector<Option>& Options() const { return options; }
    void SetOptions(std::vector<Option> value);
    int Index() const { return index; }  // -1: none
    void SetIndex(int value);
    void SetIndexWithoutNotify(int value);

    // What the closed control shows, until the next change or refresh.
    void SetCaption(std::string_view text);
    void RefreshShown();

    void Open();
    void Close();
    Object* List() const { return opened.Get(); }  // the opened one, or null

    void OnEnable() override;
    void OnDisable() override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    bool LooksOn() const override { return bool(opened); }

private:
    DESCRIBED_PRIVATELY(Dropdown)
    void PlaceList(Rectangle& panel, const Rectangle& around);
    void Choose(int chosen);

    Ref<Rectangle> list;
    Ref<Label> caption;
    Ref<Image> picture;
    std::vector<Option> options;
    int index = -1;
    Ref<Object> opened;
};
DESCRIBE(Dropdown::Option, text, picture)
DESCRIBE_DERIVED(Dropdown, Selectable, list, caption, picture, options, index, onChange)

}
