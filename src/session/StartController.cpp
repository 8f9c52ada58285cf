/*
 * Brings the game up as a coroutine: first the texts, then the assets, and then either the menu or
 * the first lesson.
 */
#include "src/session/StartController.h"

#include "src/assets/Assets.h"
#include "src/core/local/LocalData.h"
#include "src/core/records/Catalogues.h"
#include "src/match/Context.h"
#include "src/match/GameScreen.h"
#include "src/screens/Screens.h"
#include "src/ui/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(StartController)

Routine StartController::StartGame() {
    Localization::InitializeSelectedLanguage();
    while (!Localization::IsInitialized()) co_await Localization::Initialize();
    // As with the texts, Initialize is awaited again until it has worked, so no screen opens
    // without assets.
    Assets& assets = Assets::Instance();
    while (!assets.IsInitialized()) co_await assets.Initialize();
    const std::vector<StockLevel>& lessons = GetCatalogues().levels.tutorialLevels;
    // An empty list goes to the menu as well, since front() needs an element.
    if (LocalData::Instance().tutorialSkipped || lessons.empty()) {
        Screens::Instance().OpenMenu();
    } else {
        GameScreen::Play(lessons.front(), ContextOrigin::FIRST_LAUNCH);
    }
}

}
