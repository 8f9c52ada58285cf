// Takes the player from the start of the program to the menu, or to the next lesson: texts, terms, sign-in,
// content, the player's data, then the screens. It does so again after a restart and a logout.
#pragma once

#include <memory>
#include <string>

#include "engine/files/FolderLock.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class Game;
struct StockLevel;

class StartController final : public Singleton<StartController> {
public:
    void OnStart() override;

    // Loads all anew for the same player, also the texts, whose language may have changed.
    void Restart();
    // For another player. `signOut`: the current one leaves this device; without it, another account has
    // signed in already, and its data come next.
    void Logout(bool signOut);

private:
    DESCRIBED_PRIVATELY(StartController)

    void OnAccountChanged();
    Routine StartGame();
    bool KeepFolder();
    Routine TellThatItRunsAlready();
    Routine SignIn();
    Routine GiveFilesTo(std::string userId, std::string server);
    Routine OfferTheirAccount();
    Routine AskForConsent();
    Routine AskForTracking();
    void StartAttribution();
    Routine RequireVersion();
    Routine AskForUpdate();
    Routine ShowPenalties();
    void OpenFirstScreen();
    // Closes all that is open. Then what it was about is done, and the start begins again.
    void Leave(const std::function<void()>& work);

    Ref<Game> game;  // what lies behind everything while no screen is open

    std::unique_ptr<FolderLock> folderLock;
    bool hasUserConsent = false;  // to advertisements
    bool attributionStarted = false;
    double latestVersion = 0;  // in real time: nobody waits longer for the version that the servers want
    bool isLeaving = false;
};
DESCRIBE(StartController, game)

}
