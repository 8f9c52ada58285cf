// Links by which players show each other a level, a lobby or themselves: makes them, and opens those that
// come.
//
// One that comes while pop-ups wait for the player, a race is being looked for or an online game runs, is
// opened after that.
#pragma once

#include <string>

#include "src/client/session/platform/LinkWithParams.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct Lobby;

class LinkController : public Singleton<LinkController> {
public:
    // While the menu is there, links are opened as they come.
    void StartProcessingLinks();
    void StopProcessingLinks();
    // Opens the first waiting link that can be opened, and forgets the others. False when there is none.
    virtual bool ProcessLinks();
    // Opening anything else would end it.
    static bool IsInOnlineGame();
    // In one, or on the way to it.
    static bool IsOnlineGameNear();

    // To the clipboard, or to wherever the device shares texts.
    void ShareLevel(const std::string& levelId, int32_t levelVersion);
    void ShareLobby(const Lobby& lobby);
    void SharePlayer(const std::string& userId);

    void Update() override;

private:
    bool isProcessing = false;
};

}
