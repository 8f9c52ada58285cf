/*
 * Shows one of several options and lets the player pick another from a list that is built anew at
 * each opening. Open() puts everything under one object, a veil whose button closes the list and a
 * copy of the design with a row for each option, and PlaceList() fits it to the screen. A tap on a
 * row goes through Choose() to SetIndex(), which raises onChange only if the index differs.
 * `opened` tells open from closed, also for the control's look.
 */
#include "engine/controls/Dropdown.h"

#include <algorithm>

#include "engine/controls/Button.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/Toggle.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel {

REGISTER_COMPONENT(Dropdown)

namespace {

constexpr float GAP = 8;                // between the control and its list
constexpr float NARROWEST_LIST = 210;   // beside a narrow control
constexpr float MOST_OF_SCREEN = 0.7f;  // that a list covers in height

void Show(const Dropdown::Option* option, Label* label, Image* image) {
    if (label) label->SetText(option ? std::string_view(option->text) : "");
    if (!image) return;
    image->SetSprite(option ? option->picture : nullptr);
    // An option without a picture hides the whole image object, rather than leave an empty image.
    image->object->SetActive(image->GetSprite() != nullptr);
}

}

void Dropdown::SetOptions(std::vector<Option> value) {
    options = std::move(value);
    // The rows of an open list stand for the old options. The index is kept, and if it has no
    // option now, the control shows an empty text.
    Close();
    RefreshShown();
}

void Dropdown::SetIndexWithoutNotify(int value) {
    index = value;
    RefreshShown();
}

void Dropdown::SetIndex(int value) {
    if (index == value) return;
    SetIndexWithoutNotify(value);
    onChange.Raise(index);
}

void Dropdown::RefreshShown() {
    bool isThere = index >= 0 && index < int(options.size());
    Show(isThere ? &options[size_t(index)] : nullptr, caption.Get(), picture.Get());
}

void Dropdown::SetCaption(std::string_view text) {
    if (caption) caption->SetText(text);
}

void Dropdown::OnEnable() {
    Selectable::OnEnable();
    RefreshShown();
}

void Dropdown::OnDisable() {
    Close();
    Selectable::OnDisable();
}

void Dropdown::OnPointerClick(PointerEvent& event) {
    if (!event.IsPrimary() || !IsInteractable()) return;
    if (opened) {
        Close();
    } else {
        Open();
    }
}

void Dropdown::Open() {
    if (opened || !list) return;
    opened = Object::Make(Canvas::FloorOf(*object), "list of " + object->name);
    latest = this;
    auto* veil = opened->Add<Rectangle>();
    veil->SetInsets({});
    // A tap beside the list closes it.
    opened->Add<Button>()->onClick.Add(this, [this] { Close(); });

    Object* panel = list->object->CloneInactive(*opened);
    panel->SetActive(true);
    Toggle* design = panel->GetInTree<Toggle>(true);
    if (!design) {
        Log::Error("the list of the dropdown " + object->name + " has no toggle for its options");
        // Takes the half-built list away, veil included, which would otherwise lie over the
        // screen.
        return Close();
    }
    design->object->SetActive(false);
    Object* chosenRow = nullptr;
    for (int n = 0; n < int(options.size()); ++n) {
        Object* row = design->object->Clone(*design->object->Parent());
        // The design is hidden by now, so each row is switched on itself.
        row->SetActive(true);
        if (n == index) chosenRow = row;
        Show(&options[size_t(n)], row->GetInTree<Label>(), row->GetInTree<Image>(true));
        auto* toggle = row->Get<Toggle>();
        toggle->SetOnWithoutNotify(n == index);
        // The toggle's new state is ignored: a tap on the row already chosen closes the list too,
        // and SetIndex() then raises nothing.
        toggle->onChange.Add(this, [this, n](bool) { Choose(n); });
    }
    PlaceList(*Rectangle::Of(*panel), *veil);
    if (auto* view = panel->GetInTree<ScrollView>(); view && chosenRow) {
        const Rectangle& row = *Rectangle::Of(*chosenRow);
        float fromTop =
            view->Content()->Local().Max().y - view->Content()->object->ToLocal(row.object->Position()).y;
        // Puts the row at the middle of the view: 500 below the top in a view 300 high gives 350.
        view->SetOffset({0, fromTop - view->ViewSize().y / 2});
    }
    UpdateState();
}

void Dropdown::PlaceList(Rectangle& panel, const Rectangle& around) {
    panel.UpdateLayout();
    Rect own = Area().OnScreen();
    Vector2 low, high;
    if (!around.FromScreen(own.Min(), low) || !around.FromScreen(own.Max(), high)) return;
    // A list inside a scroll view is as high as its options, as far as there is room.
    float height = panel.Size().y;
    if (auto* view = panel.object->GetInTree<ScrollView>(true)) {
        // Adds what the view can't show: a panel of 300 with a view of 280 and content of 500
        // becomes 520.
        height += view->ContentSize().y - view->ViewSize().y;
    }
    Rect room = around.Local();
    height = std::min(height, room.height * MOST_OF_SCREEN);
    float below = low.y - room.y, above = room.y + room.height - high.y;
    // Down is preferred if the list fits there or has no less room than above. With a height of
    // 600, 300 below and 500 above it opens upwards, and is cut to 500 - 8 = 492.
    bool opensDown = below >= height + GAP || below >= above;
    panel.SetPlace({{0.5f, 0.5f}, {0.5f, 0.5f}, {0, 1}});
    float width = std::max(high.x - low.x, NARROWEST_LIST);
    panel.SetSize({width, std::min(height, std::max(below, above) - GAP)});
    // Starts at the control's left edge, or ends at its right one if it would come too close to
    // the room's edge. A control from 700 to 800 in a room that ends at 900: 700 + 210 is beyond
    // 892, so the list starts at 590.
    float left = low.x + width > room.Max().x - GAP ? high.x - width : low.x;
    float top = opensDown ? low.y - GAP : high.y + GAP + panel.Size().y;
    panel.SetPosition(Vector2{left, top} - room.Center());
    panel.UpdateLayout();
}

bool Dropdown::CloseOpened() {
    if (!latest || !latest->opened) return false;
    latest->Close();
    return true;
}

void Dropdown::Choose(int chosen) {
    // Closed first, so that a handler of onChange finds no open list and may open a new one.
    Close();
    SetIndex(chosen);
}

void Dropdown::Close() {
    if (!opened) return;
    opened->Destroy();
    opened = nullptr;
    if (object->IsActiveInTree()) UpdateState();
}

}
