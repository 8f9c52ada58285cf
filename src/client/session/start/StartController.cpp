#include "src/client/session/start/StartController.h"

#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/ErrorHandler.h"
#include "src/client/session/LevelLoaderController.h"
#include "src/client/session/Screens.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(StartController)

void StartController::OnStart() { Run(StartGame()); }

Routine StartController::StartGame() {
    Localization::InitializeSelectedLanguage();
    while (!Localization::IsInitialized()) co_await Localization::Initialize();
    Assets& assets = Assets::Instance();
    while (!assets.IsInitialized()) co_await assets.Initialize();
    const std::vector<StockLevel>& lessons = GetCatalogues().levels.tutorialLevels;
    if (LocalData::Instance().tutorialSkipped || lessons.empty()) {
        Screens::Instance().OpenMenu();
    } else {
        OpenLesson(lessons.front());
    }
}

void StartController::OpenLesson(const StockLevel& lesson) {
    LevelLoaderController::Instance().LoadLevel(
        lesson.id, lesson.version,
        [this, lesson](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr error) {
            if (result != LevelLoaderResult::SUCCESS) {
                return ErrorHandler::HandleLevelLoaderError(result, error, [=, this] { OpenLesson(lesson); });
            }
            level->UpdateLevelInfo(lesson);
            Screens::Instance().OpenGame(
                level, Context::ForPractice(ContextOrigin::FIRST_LAUNCH, lesson.id, lesson.version));
        });
}

}
