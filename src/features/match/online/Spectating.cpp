#include "src/features/match/online/Spectating.h"

#include "src/client/session/Context.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/GameUI.h"
#include "src/features/match/online/MatchGhosts.h"

namespace Brastel {

REGISTER_COMPONENT(Spectating)

int Spectating::GetPlayerId() const {
    const Context& context = *Context::Instance();
    if (MatchSession::Mode() == GameMode::CUP) {
        return context.cup && context.cup->spectatedPlayer ? context.cup->spectatedPlayer->playerId : 0;
    }
    return context.spectator ? FollowedPlayerId : 0;
}

void Spectating::UpdateCamera() {
    GameCamera& camera = *gameScreen->gameCamera;
    if (FollowedPlayerId == 0) {
        camera.StopFollow();
        camera.SetCharacter(nullptr);
        return camera.free.Start(true);
    }
    const auto& ghosts = match->ghosts->All;
    auto ghost = ghosts.find(FollowedPlayerId);
    const bool isOwn = FollowedPlayerId == Context::Instance()->playerId;
    camera.free.Stop();
    camera.SetCharacter(isOwn                   ? gameScreen->Character.Get()
                        : ghost != ghosts.end() ? ghost->second.character.Get()
                                                : nullptr);
    camera.StartFollow();
}

void Spectating::WatchOthers() {
    FollowedPlayerId = Context::Instance()->playerId;
    if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateSpectateUI();
}

void Spectating::FollowOwnCharacter() {
    FollowedPlayerId = 0;
    GameCamera& camera = *gameScreen->gameCamera;
    camera.free.Stop();
    camera.SetCharacter(gameScreen->Character.Get());
    camera.StartFollow();
    if (auto* display = Dialogs::FindOpen<GameUI>()) display->UpdateSpectateUI();
}

}
