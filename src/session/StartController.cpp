#include "src/session/StartController.h"

#include "src/assets/Assets.h"
#include "src/screens/Screens.h"
#include "src/ui/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(StartController)

Routine StartController::StartGame() {
    Localization::InitializeSelectedLanguage();
    while (!Localization::IsInitialized()) co_await Localization::Initialize();
    Assets& assets = Assets::Instance();
    while (!assets.IsInitialized()) co_await assets.Initialize();
    Screens::Instance().OpenMenu();
}

}
