// A canvas of 1280 × 720 pixels with one unit for each, and hands to use it.
#pragma once

#include <gtest/gtest.h>

#include "engine/controls/Pointers.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Rectangle.h"

namespace Brastel {

class InterfaceFixture : public testing::Test {
protected:
    InterfaceFixture() {
        Display::SetSize({1280, 720});
        canvas = runtime.AddScene("test").Add("canvas")->Add<Canvas>();
        Frame();
    }

    // While what the handlers of a test write to still exists.
    void TearDown() override { runtime.RemoveScene(canvas->object->GetScene()); }

    // An element with its lower left corner at a place of its parent.
    Object* AddElement(Object& parent, Rect place, std::string name = "") {
        Object* element = Object::Make(parent, std::move(name));
        auto* area = element->Add<Rectangle>();
        area->SetPlace({{0, 0}, {0, 0}, {0, 0}});
        area->SetPosition(place.Min());
        area->SetSize(place.Size());
        return element;
    }
    Object* AddElement(Rect place, std::string name = "") {
        return AddElement(*canvas->object, place, std::move(name));
    }

    void Frame(double seconds = 0.016) { runtime.RunFrame(seconds); }
    void Touch(TouchPhase phase, Vector2 position, int finger = 0) {
        input.FeedTouch(finger, phase, position);
        Frame();
    }
    void Tap(Vector2 position) {
        Touch(TouchPhase::BEGAN, position);
        Touch(TouchPhase::ENDED, position);
    }
    void Tap(const Object& element) { Tap(Rectangle::Of(element)->OnScreen().Center()); }
    void PressKey(Key key) {
        input.FeedKey(key, true);
        input.FeedKey(key, false);
        Frame();
    }
    void Type(std::string_view text) {
        input.FeedText(text);
        Frame();
    }

    Runtime runtime;
    Input& input = Input::Current();
    Canvas* canvas = nullptr;
};

}
