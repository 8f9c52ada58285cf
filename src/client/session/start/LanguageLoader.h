// Which language the player reads, and the loading of its texts.
#pragma once

#include "engine/object/Routine.h"
#include "src/shared/texts/Localization.h"

namespace Brastel::Localization {

// Takes the device's language on the first start; it is saved once its texts are there. Afterwards the
// player's choice in the settings counts.
void InitializeSelectedLanguage();
Language GetDefaultLanguage();

// Loads the tables of the selected language. It ends with IsInitialized() false when the player has answered
// that they are missing; then run it again.
Routine Initialize();
bool IsInitialized();
void Shutdown();  // ends a load that is still running

}
