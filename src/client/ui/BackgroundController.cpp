/*
 * Switches five background objects so that at most one is active. Both ShowGame and ShowEditor
 * hide all of them first, then turn on the one they want; ShowMenu goes through ShowGame.
 */
#include "src/client/ui/BackgroundController.h"

namespace Brastel {

REGISTER_COMPONENT(BackgroundController)

void BackgroundController::HideAll() {
    for (const Ref<Object>& background :
         {mountainsBackgroundGo, halloweenBackgroundGo, christmasBackgroundGo, customBackgroundGo,
          plainBackgroundGo}) {
        background->SetActive(false);
    }
}

// The empty colour is never applied, as only "custom" reads it.
void BackgroundController::ShowMenu() { ShowGame("mountains", {}); }

void BackgroundController::ShowGame(std::string_view theme, Color backgroundColor) {
    HideAll();
    if (theme == "mountains") mountainsBackgroundGo->SetActive(true);
    if (theme == "halloween") halloweenBackgroundGo->SetActive(true);
    if (theme == "christmas") christmasBackgroundGo->SetActive(true);
    // For other themes the custom sprite keeps its last colour, which the next "custom" call
    // replaces.
    if (theme != "custom") return;
    customBackgroundGo->SetActive(true);
    customBackgroundSpriteRenderer->SetColor(backgroundColor);
}

void BackgroundController::ShowEditor(Color backgroundColor) {
    HideAll();
    plainBackgroundGo->SetActive(true);
    plainBackgroundSpriteRenderer->SetColor(backgroundColor);
}

}
