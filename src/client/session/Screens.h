// The one way from screen to screen.
//
// Every call closes the current screen and the dialogs that don't stay, makes the context current that the
// next one runs with, and opens that one, all before it returns.
#pragma once

#include "src/client/session/Screen.h"

namespace Brastel {

struct Context;

class Screens final : public Singleton<Screens> {
public:
    void OpenMenu();                                // with the pop-ups that wait for the player
    void OpenMenu(std::function<void()> callback);  // without
    void OpenGame(std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context);
    void OpenReplay(
        std::shared_ptr<RunData> runData, std::shared_ptr<LevelData> levelData,
        std::shared_ptr<Context> context);
    void OpenReplay(
        std::vector<std::shared_ptr<RunData>> runDatas, std::shared_ptr<LevelData> levelData,
        std::shared_ptr<Context> context);
    void OpenReplayValidator(
        std::shared_ptr<RunData> runData, std::shared_ptr<LevelData> levelData,
        std::shared_ptr<Context> context);
    void OpenEditor();
    void OpenEditor(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData);
    void OpenRavuEditor();
    void OpenRavuEditor(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData);
    void OpenBroadcast(std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context);

    // Leaves no screen open.
    void Close(std::function<void()> callback);
    void CloseCurrentScreen(
        const std::shared_ptr<LevelData>& nextScreenLevelData, std::function<void()> callback);

    Screen* CurrentScreen() const { return currentScreen.Get(); }  // null between start and first screen
    MenuScreenBase& Menu() const { return *menuScreen; }
    GameScreenBase& Game() const { return *gameScreen; }

private:
    DESCRIBED_PRIVATELY(Screens)
    // Without a context, an empty one becomes current.
    template <class T, class Call>
    void Switch(
        const Ref<T>& screen, std::shared_ptr<LevelData> levelData, std::shared_ptr<Context> context,
        Call open);

    Ref<MenuScreenBase> menuScreen;
    Ref<GameScreenBase> gameScreen;
    Ref<ReplayScreenBase> replayScreen, replayValidatorScreen;
    Ref<EditorScreenBase> editorScreen, ravuEditorScreen;
    Ref<LevelScreen> broadcastScreen;

    Ref<Screen> currentScreen;
};
DESCRIBE(
    Screens, menuScreen, gameScreen, replayScreen, replayValidatorScreen, editorScreen, ravuEditorScreen,
    broadcastScreen)

}
