/*
 * Shows one tab at a time between the two bars and takes the player from there into a queue.
 * GetPanel builds a tab when it is first wanted and keeps it in panels; openPanel names the one on
 * view, and OpenPanel and ClosePanel change it. Queueing takes two steps: JoinQueue checks the
 * group by what the session knows, then EnterQueue asks the servers, and only their success closes
 * the page and opens the queue's dialog.
 */
#include "src/features/menu/MenuUI.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/platform/Application.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/MatchmakingService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/match/Farewells.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/records/social/UserRoom.h"

namespace Brastel {

REGISTER_COMPONENT(MenuUI)

namespace {

constexpr float PAGE_WAY = 24, PAGE_TIME = 0.12f;  // units, seconds
constexpr float PANEL_BOTTOM = 86;                 // the height of the lower bar

}

void MenuUI::Open(MenuPanel panel) {
    BaseUI::Open();
    topBar->UpdateUI();
    OpenPanel(panel, false);
    ShowPerformance(LocalData::Instance().settings.general.showPerformanceStats);
}

void MenuUI::OpenPanel(MenuPanel menuPanel, bool animateButtons) {
    // Close empties openPanel, so a reopened page gets past this even with the tab it had before.
    if (openPanel == menuPanel) return;
    Panel* panel = GetPanel(menuPanel);
    if (!panel) return;
    // Has to be read before ClosePanel, which empties openPanel. With nothing open it is false.
    const bool isRight = openPanel && menuPanel > *openPanel;
    ClosePanel();
    panel->Open();
    pageGround->SetActive(menuPanel != MenuPanel::PLAY);
    // Two slides at once would both write the container's insets and alpha.
    sliding.Stop();
    sliding = Run(SlideIn(!animateButtons ? 0 : isRight ? PAGE_WAY : -PAGE_WAY));
    bottomBar->SetOpenButton(menuPanel, animateButtons);
    openPanel = menuPanel;
    NavigationController::Instance().onView.Raise(TypeName(typeid(*panel)));
}

// The page comes from its side.
Routine MenuUI::SlideIn(float way) {
    for (float time = 0; way != 0 && time < PAGE_TIME; time += GetClock().unscaledDeltaTime) {
        // The offset falls with the square of what is left: after 0.06 of 0.12 seconds left is
        // 0.5, so 24 units have shrunk to 6 while alpha is 0.5. The opposite signs move both edges
        // alike and keep the width.
        const float left = 1 - time / PAGE_TIME;
        panelContainer->SetInsets({way * left * left, PANEL_BOTTOM, -way * left * left, 0});
        panelFade->alpha = 1 - left;
        co_await NextFrame();
    }
    panelContainer->SetInsets({0, PANEL_BOTTOM, 0, 0});
    panelFade->alpha = 1;
}

void MenuUI::ClosePanel() {
    if (!openPanel) return;
    panels[size_t(*openPanel)]->Close();
    openPanel = std::nullopt;
}

void MenuUI::Close(std::function<void()> callback) {
    BaseUI::Close(std::move(callback));
    ClosePanel();
}

void MenuUI::Back() {
    // With no tab open the comparison holds too, so this opens the play tab.
    if (openPanel != MenuPanel::PLAY) return OpenPanel(MenuPanel::PLAY);
    Ask("quit_game_confirm", [] { Application::Current().Quit(); });
}

Panel* MenuUI::GetPanel(MenuPanel menuPanel) {
    Ref<Panel>& panel = panels[size_t(menuPanel)];
    if (panel || !MenuTabs::Exists(menuPanel)) return panel.Get();
    const std::string_view view = MenuTabs::GetView(menuPanel);
    Object* root = Content::Current().Get<Template>(view)->InstantiateInactive(*panelContainer->object);
    panel = root->Get<Panel>();
    if (!panel) throw MissingValueError(std::string(view) + " has no panel at its root");
    // The panel is stored by now, so a hook that calls GetPanel gets it instead of a second copy.
    root->RunCreationHooks();
    return panel.Get();
}

// True means that the checks here were passed, not that the servers agreed: their answer comes
// later, in EnterQueue.
bool MenuUI::JoinQueue(QueueType queueType, bool needLeader) {
    const auto refuse = [](const char* key, auto... arguments) {
        ShowToast(key, arguments...);
        return false;
    };
    DataController& data = Session();
    if (queueType == QueueType::NONE) return false;
    const std::string groupId = data.UserRoom ? data.UserRoom->groupId : "";
    const bool isAwaited = data.Group && data.Group->queueType == queueType;  // the others are there already
    if (!groupId.empty() && needLeader && !data.IsGroupLeader() && !isAwaited) {
        return refuse("only_group_leader_can_do_this");
    }
    const int members = !groupId.empty() && data.Group ? int(data.Group->members.size()) : 0;
    const int minimum = data.ServerConstants->minQueueGroupSize.GetOr(queueType, 0);
    const int maximum = data.ServerConstants->maxQueueGroupSize.GetOr(queueType, 0);
    // A lone player counts as 0 members, so a minimum of 2 turns them away and a minimum of 1
    // doesn't.
    if (minimum >= 2 && members < minimum) return refuse("game_mode_min_group_size", minimum);
    // A queue without an entry gets a maximum of 0, which turns away a group of any size but lets
    // a lone player through.
    if (members > maximum && members > 0) return refuse("game_mode_max_group_size", maximum);
    Farewells::Instance().EnterQueue([=, this] { EnterQueue(queueType); });
    return true;
}

void MenuUI::EnterQueue(QueueType queueType) {
    const DataController& data = Session();
    const auto has = [&](Feature feature) { return Contains(data.UserInventory->features, feature); };
    const bool forceGeneration1Levels =
        FirebaseManager::Instance().remoteConfig.GetBool(RemoteConfig::FORCE_GENERATION_1_LEVELS) &&
        !has(Feature::SEASON_LEVELS);
    const std::string groupId = data.UserRoom ? data.UserRoom->groupId : "";
    // Taken before the request, since the room may have changed by the time of the answer.
    const std::string earlierRaceId = data.UserRoom ? data.UserRoom->raceId : "";
    MatchmakingService::JoinQueue(
        queueType, has(Feature::MEDIUM_LEVELS), has(Feature::HARD_LEVELS), has(Feature::SEASON_LEVELS),
        groupId, LocalData::Instance().pendingRaceResultVisualisation, forceGeneration1Levels,
        WhileCovered([=, this](MatchmakingServiceResult result) {
            if (result != MatchmakingServiceResult::SUCCESS) {
                Farewells::Instance().LeaveQueue(earlierRaceId);  // the answer alone may have been lost
                return ShowProblem(result);
            }
            if (auto& room = Session().UserRoom) room->SetInQueue(queueType, ServerTime::Now());
            Close();
            Dialogs::Get<QueueUIBase>().Open();
        }));
}

}
