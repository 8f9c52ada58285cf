// What players call to each other after a race: a bar with the emotes that were sent last, and a panel with
// all that one owns, if there are any. Whoever has sent one is done: the bar closes, and the page around it
// shows it.
#pragma once

#include <optional>

#include "src/client/animation/AnimController.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

// One to choose.
class EmoteButtonItem final : public Component, public IPoolItem<std::string> {
public:
    void Initialize(const std::string& emote) override;
    void OnClickSend();

private:
    DESCRIBED_PRIVATELY(EmoteButtonItem)

    Ref<EmoteView> emoteView;
    Ref<Object> newGo;
    std::string emote;
};
DESCRIBE(EmoteButtonItem, emoteView, newGo, OnClickSend)

class EmoteBar final : public Component {
public:
    void Show();
    void Hide();
    void HideImmediate();
    bool IsOpen() const { return isOpen; }

    void SendEmote(const std::string& emote);
    void OnClickOpenPanel();
    void OnClickClosePanel();

    void OnCreate() override;

    // Emotes come from other players, too: only those that the game has are shown.
    static bool Exists(const std::string& emote);

private:
    DESCRIBED_PRIVATELY(EmoteBar)

    Ref<AnimController> animController, panelAnimController;
    Ref<Object> shortcutContainer, openPanelButton, panelContainer;

    std::optional<ItemPool<EmoteButtonItem, std::string>> shortcutPool, panelPool;
    bool isOpen = false;
};
DESCRIBE(
    EmoteBar, animController, panelAnimController, shortcutContainer, openPanelButton, panelContainer,
    OnClickOpenPanel, OnClickClosePanel)

}
