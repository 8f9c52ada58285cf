// The base of the screens: menu, game, replays, editors, broadcast. One of them is open at a time, and
// Screens leads from one to the other.
//
// Each derives from the kind below that names how it opens.
#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/base/Vector.h"
#include "src/client/ui/dialogs/INavigatable.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct LevelData;
struct LocalLevel;
struct RunData;

class Screen : public DeferredCalls, public INavigatable {
public:
    bool IsOpen() const { return isOpen; }
    virtual void Open();
    // The next screen's level is the same object as the own one when it shows that very level: what was built
    // of it can then be kept.
    virtual void Close(
        const std::shared_ptr<LevelData>& nextScreenLevelData, std::function<void()> callback = nullptr);
    void Back() override {}

    bool IsFocused() const;  // no dialog lies over it

private:
    bool isOpen = false;
};

class MenuScreenBase : public Screen {
public:
    using Screen::Open;  // with the pop-ups that wait for the player
    virtual void Open(std::function<void()> callback) = 0;
    // One after the other, for pages that open without the menu page.
    virtual void ShowPendingRewards() = 0;
    // False while pop-ups wait for the player: links and animations wait for that.
    bool StartFlowDone() const { return startFlowDone; }

protected:
    bool startFlowDone = false;
};

class LevelScreen : public Screen {
public:
    using Screen::Open;
    virtual void Open(std::shared_ptr<LevelData> levelData) = 0;
};

class GameScreenBase : public LevelScreen {
public:
    std::deque<Vector2> Trajectory;  // where the character was last, when an author tries a level
};

class ReplayScreenBase : public Screen {
public:
    using Screen::Open;
    // The first run leads.
    virtual void Open(
        std::vector<std::shared_ptr<RunData>> runDatas, std::shared_ptr<LevelData> levelData) = 0;
};

class EditorScreenBase : public Screen {
public:
    using Screen::Open;  // with the level that was edited last
    virtual void Open(std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData) = 0;
};

}
