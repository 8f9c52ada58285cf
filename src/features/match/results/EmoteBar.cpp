/*
 * Lets the player send one of the emotes sent last, or pick one from a panel of those in the
 * inventory. A button passes its emote up to the bar, whose SendEmote updates the saved list of
 * recent ones, closes panel and bar, and then hands the emote to the page, the match and the
 * analytics. OnCreate builds both pools, so it must have run before Show or OnClickOpenPanel fills
 * them.
 */
#include "src/features/match/results/EmoteBar.h"

#include "engine/content/Content.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

REGISTER_COMPONENT(EmoteButtonItem)
REGISTER_COMPONENT(EmoteBar)

void EmoteButtonItem::Initialize(const std::string& value) {
    emote = value;
    emoteView->Initialize(emote);
    newGo->SetActive(BadgeController::Instance().GetAlert("emotes_" + emote) > 0);
}

void EmoteButtonItem::OnClickSend() { object->GetInParents<EmoteBar>()->SendEmote(emote); }

bool EmoteBar::Exists(const std::string& emote) {
    return Content::Current().Has<Sprite>("textures/ui/emotes/" + emote);
}

void EmoteBar::OnCreate() {
    shortcutPool.emplace(*shortcutContainer);
    panelPool.emplace(*panelContainer);
}

void EmoteBar::Show() {
    isOpen = true;
    animController->PlayAnimation("Open");
    shortcutPool->Set(LocalData::Instance().lastSentEmotes);
    openPanelButton->SetActive(!Session().UserInventory->emotes.empty());
    panelAnimController->object->SetActive(false);
}

void EmoteBar::Hide() {
    isOpen = false;
    animController->PlayAnimation("Close", true);
}

void EmoteBar::HideImmediate() {
    isOpen = false;
    animController->object->SetActive(false);
}

void EmoteBar::OnClickOpenPanel() {
    panelAnimController->PlayAnimation("Open");
    panelPool->Set(Session().UserInventory->emotes);
    // Comes after the pool is filled: the buttons read their alert in Initialize, and clearing
    // first would take the mark off new emotes.
    BadgeController::Instance().ClearAlerts("emotes_");
}

void EmoteBar::OnClickClosePanel() { panelAnimController->PlayAnimation("Close", true); }

void EmoteBar::SendEmote(const std::string& emote) {
    // isOpen is false from the start of the closing animation, so a second click during it sends
    // nothing.
    if (!isOpen) return;
    std::vector<std::string>& recent = LocalData::Instance().lastSentEmotes;
    // Taking the emote out before putting it in front keeps it from standing there twice: A, B, C
    // becomes C, A, B once C is sent.
    std::erase(recent, emote);
    recent.insert(recent.begin(), emote);
    if (recent.size() > Constants::MAX_EMOTE_SHORTCUTS) recent.resize(Constants::MAX_EMOTE_SHORTCUTS);
    LocalData::Save();

    if (panelAnimController->object->IsActive()) OnClickClosePanel();
    Hide();
    object->GetInParents<EmotesBase>()->ShowEmote(Context::Instance()->playerId, emote);
    GameScreen::Instance().match->SendEmoteMessage(emote);
    Analytics::LogEvent(Analytics::EVENT_SEND_EMOTE, {{"emote", emote}});
}

}
