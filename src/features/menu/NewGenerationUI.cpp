/*
 * Announces a generation of levels twice: in the warmup before it starts and again once it runs.
 * ShouldShow compares what LocalData remembers with the game's settings, and Open writes there
 * what was shown, so the same announcement isn't due again.
 */
#include "src/features/menu/NewGenerationUI.h"

#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(NewGenerationUI)

bool NewGenerationUI::ShouldShow() {
    LocalData& local = LocalData::Instance();
    const GameSettings& settings = *Session().GameSettings;
    // 0 stands for nothing remembered yet: the current generation then counts as known and isn't
    // announced.
    if (local.lastShownGeneration == 0) {
        local.lastShownGeneration = settings.currentGeneration;
        local.Save();
    }
    if (settings.IsGenerationWarmupActive(ServerTime::Now())) return !local.generationWarmupShown;
    return local.lastShownGeneration < settings.currentGeneration;
}

void NewGenerationUI::Open() {
    PromptUI::Open();
    LocalData& local = LocalData::Instance();
    const GameSettings& settings = *Session().GameSettings;
    const bool isSoon = settings.IsGenerationWarmupActive(ServerTime::Now());
    // In the warmup for generation 4 the current one is still 3, and the label says 4.
    generationLabel->SetText(
        Localization::Get("generation_x", settings.currentGeneration + (isSoon ? 1 : 0)));
    titleLabel->SetText(
        Localization::Get(isSoon ? "new_generation_starting_soon" : "new_generation_started"));
    descriptionLabel->SetText(
        Localization::Get(isSoon ? "new_generation_try_levels_in_practice" : "new_generation_play_levels"));
    // Opened outside a warmup, this clears the mark, so the next warmup is announced again.
    local.generationWarmupShown = isSoon;
    if (!isSoon) local.lastShownGeneration = settings.currentGeneration;
    local.Save();
}

}
