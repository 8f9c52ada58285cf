/*
 * Fills a player's card and moves it between the two ends of its "Show" animation. Initialize
 * leaves the card at the final state, so it is visible without Show; for an entrance the caller
 * hides it after filling it, then shows it.
 */
#include "src/features/match/queue/QueuePlayerItem.h"

#include "src/client/audio/Audio.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(QueuePlayerItem)

void QueuePlayerItem::Initialize(const Player& player) {
    animController->SetAnimationFinalState("Show");
    playerIconView->Initialize(player.playerIcon);
    skinView->Initialize(player.skin);
    nameLabel->SetText(player.displayName);
    clubLabel->SetText(player.clubName);
    // Players without a club get no empty line on the plate.
    clubLabel->object->SetActive(!player.clubName.empty());
    const bool isOwn = player.id == Session().User->id;
    plate->SetStyle(isOwn ? "card on" : "card");
    glowGo->SetActive(isOwn);
}

void QueuePlayerItem::Show() {
    animController->PlayAnimation("Show");
    Audio::PlaySound(showAudioPreset);
}

void QueuePlayerItem::Hide() { animController->SetAnimationInitialState("Show"); }

}
