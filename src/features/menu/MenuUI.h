// The menu page: a bar at its top, its tabs at the bottom, and between them the one that is open.
#pragma once

#include <array>

#include "engine/widgets/FadeGroup.h"
#include "src/features/menu/BottomBar.h"
#include "src/features/menu/TopBar.h"

namespace Brastel {

class MenuUI final : public MenuUIBase {
public:
    void Open(MenuPanel panel) override;
    void OpenPanel(MenuPanel menuPanel, bool animateButtons = true) override;
    void Close(std::function<void()> callback = nullptr) override;
    void Back() override;  // to the play tab; there it asks whether to quit

    Panel* GetPanel(MenuPanel menuPanel) override;
    std::optional<MenuPanel> GetOpenPanel() const override { return openPanel; }
    void UpdateTopBar() override { topBar->UpdateUI(); }
    bool JoinQueue(QueueType queueType, bool needLeader) override;
    void ShowPerformance(bool isShown) { performanceLabel->SetActive(isShown); }

private:
    DESCRIBED_PRIVATELY(MenuUI)
    void ClosePanel();
    void EnterQueue(QueueType queueType);
    Routine SlideIn(float way);

    Ref<TopBar> topBar;
    Ref<BottomBar> bottomBar;
    Ref<Rectangle> panelContainer;
    Ref<FadeGroup> panelFade;
    Ref<Object> pageGround;  // behind all tabs but that from which one plays
    Ref<Object> performanceLabel;

    std::array<Ref<Panel>, size_t(EnumCount<MenuPanel>())> panels;  // those that were opened before
    std::optional<MenuPanel> openPanel;
    RoutineHandle sliding;
};
DESCRIBE_DERIVED(MenuUI, BaseUI, topBar, bottomBar, panelContainer, panelFade, pageGround, performanceLabel)

}
