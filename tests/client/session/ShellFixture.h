// The program's one scene on a small screen, which is soon drawn, as a player has it once the menu is there.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>

#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Rectangle.h"
#include "src/App.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Screens.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "tests/RunUntil.h"
#include "tests/TemporaryFolders.h"

namespace Brastel {

class ShellFixture : public testing::Test {
protected:
    struct Program {
        TemporaryFolders folders;
        Runtime runtime;
    };

    // Reading the pictures takes long where there is a window, so the tests of a suite share the program.
    static void SetUpTestSuite() {
        Display::SetSize({320, 180});
        Localization::Shutdown();  // other tests may have taken the texts away
        program = std::make_unique<Program>();
        LocalData::Load();
        LocalData::Instance().settings.general.languageSet = true;  // English
        LocalData::Instance().tutorialSkipped = true;               // else it starts with a lesson
        LocalData::Instance().termsAccepted = true;
        AddMainScene(program->runtime);
        RunUntil(program->runtime, [] { return Screens::Instance().CurrentScreen() != nullptr; }, 0.001);
        program->runtime.RunFrame(0.001);
    }
    static void TearDownTestSuite() {
        program = nullptr;
        Display::SetSize({1280, 720});
    }

    // All that was opened is closed, and forgets the test.
    void TearDown() override {
        NavigationController::Instance().CloseAllUIs();
        for (int n = 0; n < 40; ++n) runtime.RunFrame(0.5);
    }

    void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) runtime.RunFrame(std::min(seconds, 0.05));
    }
    void Tap(Vector2 position) {
        for (TouchPhase phase : {TouchPhase::BEGAN, TouchPhase::ENDED}) {
            input.FeedTouch(0, phase, position);
            runtime.RunFrame(0.001);
        }
    }
    void Tap(const Object& element) { Tap(Rectangle::Of(element)->OnScreen().Center()); }
    void PressBack() {
        input.FeedKey(Key::ESCAPE, true);
        input.FeedKey(Key::ESCAPE, false);
        runtime.RunFrame(0.001);
    }
    // What can be seen by that name.
    Object* Seen(std::string_view name) {
        return Seen(*Interface::Current().Canvases().front()->object, name);
    }
    // Whether a text can be read anywhere.
    bool CanRead(std::string_view text) {
        std::vector<Label*> labels;
        Interface::Current().Canvases().front()->object->CollectInTree(labels);
        return std::ranges::any_of(labels, [&](Label* label) { return label->Text() == text; });
    }
    void TapText(const std::string& text) {
        Wait(0.3);
        std::vector<Label*> labels;
        Interface::Current().Canvases().front()->object->CollectInTree(labels);
        const auto found = std::ranges::find_if(labels, [&](Label* label) { return label->Text() == text; });
        ASSERT_TRUE(found != labels.end()) << text;
        Tap(*(*found)->object);
        Wait(0.5);
    }

    // As the player does, into what is under the finger.
    void TapAndType(const Object& field, std::string_view text) {
        Tap(field);
        input.FeedText(text);
        input.FeedKey(Key::RETURN, true);
        input.FeedKey(Key::RETURN, false);
        runtime.RunFrame(0.001);
    }

    inline static std::unique_ptr<Program> program;
    Runtime& runtime = program->runtime;
    Input& input = Input::Current();

    static Object* Seen(Object& object, std::string_view name) {
        if (!object.IsActiveInTree()) return nullptr;
        if (object.name == name) return &object;
        for (Object* child : object.Children()) {
            if (Object* found = Seen(*child, name)) return found;
        }
        return nullptr;
    }
};

}
