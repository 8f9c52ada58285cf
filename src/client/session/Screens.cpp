/*
 * Leads from one screen to the next through Switch, to which the Open calls give the target
 * screen, the level, the context and a small function that does the opening. Switch has
 * CloseCurrentScreen shut the old screen, then sets the context, and only then opens the new
 * screen. The functions capture locals by reference, which holds because all of them run before
 * the call returns.
 */
#include "src/client/session/Screens.h"

#include "engine/controls/Pointers.h"
#include "engine/platform/Device.h"
#include "src/client/session/Context.h"
#include "src/client/ui/dialogs/NavigationController.h"

namespace Brastel {

REGISTER_COMPONENT(Screens)

void Screens::CloseCurrentScreen(
    const std::shared_ptr<LevelData>& nextScreenLevelData, std::function<void()> callback) {
    Pointers::Current().Select(nullptr);  // a text being written is kept while what it belongs to is there
    NavigationController::Instance().CloseOnScreenChange([&] {
        if (currentScreen) currentScreen->Close(nextScreenLevelData);
        // CurrentScreen gives null from here until Switch names the next one; after Close it stays
        // null.
        currentScreen = nullptr;
    });
    callback();
}

template <class T, class Call>
void Screens::Switch(
    const Ref<T>& screen, std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context, Call open) {
    // Checked before anything is closed, so a missing screen throws while the current one is still
    // open.
    if (!screen) throw MissingValueError("there is no " + TypeName(typeid(T)) + " to open");
    CloseCurrentScreen(levelData, [&] {
        // Has to come before the next line, which moves the context away and would leave nothing
        // to compare.
        Device::KeepScreenOn(context != nullptr);  // a run is shown
        context ? Context::SetContext(std::move(context)) : Context::ResetContext();
        // Set before the opening, so that whatever the new screen runs while it opens already
        // finds it as the current one.
        currentScreen = screen.Get();
        open(*screen);
    });
}

void Screens::Close(std::function<void()> callback) {
    // No level is handed on, and the callback runs when the screen is closed and the context
    // reset.
    CloseCurrentScreen(nullptr, [&] {
        Context::ResetContext();
        callback();
    });
}

void Screens::OpenMenu() {
    Switch(menuScreen, nullptr, nullptr, [](MenuScreenBase& screen) { screen.Open(); });
}

void Screens::OpenMenu(std::function<void()> callback) {
    Switch(menuScreen, nullptr, nullptr, [&](MenuScreenBase& screen) { screen.Open(std::move(callback)); });
}

void Screens::OpenGame(std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context) {
    // The level is copied into Switch and not moved, because the function still needs it
    // afterwards. The closing screen and the new one thus get the same object.
    Switch(gameScreen, levelData, std::move(context), [&](LevelScreen& screen) { screen.Open(levelData); });
}

void Screens::OpenReplay(
    std::shared_ptr<RunData> runData, std::shared_ptr<LevelData> levelData,
    std::shared_ptr<Context> context) {
    // A single run becomes a list of one, so both forms share one path.
    OpenReplay(std::vector{std::move(runData)}, std::move(levelData), std::move(context));
}

void Screens::OpenReplay(
    std::vector<std::shared_ptr<RunData>> runDatas, std::shared_ptr<LevelData> levelData,
    std::shared_ptr<Context> context) {
    Switch(replayScreen, levelData, std::move(context), [&](ReplayScreenBase& screen) {
        screen.Open(std::move(runDatas), levelData);
    });
}

void Screens::OpenReplayValidator(
    std::shared_ptr<RunData> runData, std::shared_ptr<LevelData> levelData,
    std::shared_ptr<Context> context) {
    Switch(replayValidatorScreen, levelData, std::move(context), [&](ReplayScreenBase& screen) {
        screen.Open({std::move(runData)}, levelData);
    });
}

void Screens::OpenEditor() {
    Switch(editorScreen, nullptr, nullptr, [](EditorScreenBase& screen) { screen.Open(); });
}

void Screens::OpenEditor(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData) {
    Switch(editorScreen, levelData, nullptr, [&](EditorScreenBase& screen) {
        screen.Open(std::move(localLevel), levelData);
    });
}

void Screens::OpenRavuEditor() {
    Switch(ravuEditorScreen, nullptr, nullptr, [](EditorScreenBase& screen) { screen.Open(); });
}

void Screens::OpenRavuEditor(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData) {
    Switch(ravuEditorScreen, levelData, nullptr, [&](EditorScreenBase& screen) {
        screen.Open(std::move(localLevel), levelData);
    });
}

void Screens::OpenBroadcast(std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context) {
    Switch(
        broadcastScreen, levelData, std::move(context), [&](LevelScreen& screen) { screen.Open(levelData); });
}

}
