/*
 * Prepares the texts, then the assets, each step repeated until it reports that it is done, and
 * then opens either the menu or the first lesson.
 */
#include "src/features/menu/StartController.h"

#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/LanguageLoader.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(StartController)

Routine StartController::StartGame() {
    Localization::InitializeSelectedLanguage();
    while (!Localization::IsInitialized()) co_await Localization::Initialize();
    Assets& assets = Assets::Instance();
    while (!assets.IsInitialized()) co_await assets.Initialize();
    const std::vector<StockLevel>& lessons = GetCatalogues().levels.tutorialLevels;
    // Without lessons the menu opens too, so front is never asked of an empty list.
    if (LocalData::Instance().tutorialSkipped || lessons.empty()) {
        Screens::Instance().OpenMenu();
    } else {
        GameScreen::Play(lessons.front(), ContextOrigin::FIRST_LAUNCH);
    }
}

}
