/*
 * Picks a scene by the number on the command line and plays it as a routine over several frames.
 * Each scene first waits for the menu, then pauses between its actions; it ends by quitting or by
 * pressing a button of the debug page.
 */
#include "src/features/debug/AutomatedTestController.h"

#include "engine/base/Log.h"
#include "engine/platform/Application.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/debug/DebugUI.h"

namespace Brastel {

REGISTER_COMPONENT(AutomatedTestController)

namespace {

bool IsMenuOpen() { return Dialogs::FindOpen<MenuUIBase>(); }

}

void AutomatedTestController::OnStart() {
    if (!Application::HasArgument("-scenario")) return;
    LocalData::Instance().termsAccepted = true;
    LocalData::Instance().tutorialSkipped = true;
    // Text that is no number becomes 0, which matches no scene, so the program then simply goes on
    // running.
    StartScenario(std::atoi(Application::ArgumentAfter("-scenario").c_str()));
}

void AutomatedTestController::StartScenario(int scenario) {
    Log::Info("starting automated test scenario " + std::to_string(scenario));
    if (scenario == 1) Run(NormalScenario());
    if (scenario == 2) Run(FailedScenario(true));
    if (scenario == 3) Run(FailedScenario(false));
}

Routine AutomatedTestController::NormalScenario() {
    Until menu(IsMenuOpen);
    co_await std::move(menu);
    co_await RealSeconds(ACTION_DELAY);
    Quit();
}

Routine AutomatedTestController::FailedScenario(bool isCaught) {
    Until menu(IsMenuOpen);
    co_await std::move(menu);
    co_await RealSeconds(ACTION_DELAY);
    DebugUI& page = Dialogs::Get<DebugUI>();
    // The page is opened first and given time, then its button's own event is raised, so the error
    // takes the path of a real press.
    page.Open();
    co_await RealSeconds(ACTION_DELAY);
    (isCaught ? page.testExceptionButton : page.testExceptionUncaughtButton)->onClick.Raise();
}

void AutomatedTestController::Quit() {
    Log::Info("finish automated test");
    Application::Current().Quit();
}

}
