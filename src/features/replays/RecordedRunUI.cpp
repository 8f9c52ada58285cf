/*
 * Feeds the clock and the best-time label from the RecordedRunScreen handed to Open, and turns
 * clicks into other runs or a way out. Whichever browser opens, its choice ends in Watch, which
 * passes the runs, the level on screen and the current Context to Screens::OpenReplay, so that
 * Back can still tell where the viewing began. The other methods follow the screen pointer
 * unchecked, so Open has to come first.
 */
#include "src/features/replays/RecordedRunUI.h"

#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/popups/TooltipController.h"
#include "src/features/replays/EditorRunBrowserUI.h"
#include "src/features/replays/RecordedRunScreen.h"
#include "src/shared/core/Find.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

bool RecordedRunUI::IsFromEditor() {
    const ContextOrigin origin = Context::Instance()->origin;
    return origin == ContextOrigin::EDITOR || origin == ContextOrigin::EDITOR_GAME;
}

void RecordedRunUI::Open(RecordedRunScreen& screen) {
    // Has to be set before the rest, as UpdateBestRunUI reads the best run through it.
    recordedRunScreen = &screen;
    BaseUI::Open();
    UpdateBestRunUI();
}

void RecordedRunUI::ResetState() { clock->Reset(); }

void RecordedRunUI::UpdateBestRunUI() {
    clock->best = recordedRunScreen->BestRun;
    bestTimeLabel->SetText(
        clock->best ? StringUtils::GetTimerString(clock->best->time, TimerFormat::SHOW_NON_ZERO, false, true)
                    : "--:---");
}

void RecordedRunUI::GameLogicStateChanged(GameLogicState previous) {
    const CharacterEntity* character = recordedRunScreen->Character.Get();
    // Without a character the clock is told of 0 laps.
    clock->GameLogicStateChanged(*recordedRunScreen->game, previous, character ? character->laps : 0, true);
}

void RecordedRunUI::CharacterLapsChanged(int32_t laps) {
    clock->ShowLaps(*recordedRunScreen->game, laps, recordedRunScreen->game->GetTimeMillis());
}

void RecordedRunUI::OnClickTogglePlay() {
    if (IsOpen()) recordedRunScreen->TogglePlay();
}

// --- Other runs -------------------------------------------------------------------------------------------

void RecordedRunUI::OnClickRunBrowser() {
    if (!IsOpen()) return;
    if (IsFromEditor()) {
        Dialogs::Get<EditorRunBrowserUI>().Open(
            recordedRunScreen->LevelData->id, false,
            [this](std::shared_ptr<RunData> run) { Watch({std::move(run)}); });
    } else if (recordedRunScreen->RunData->teamSurvival) {
        BrowseTeamRuns();
    } else {
        BrowseRuns();
    }
}

void RecordedRunUI::OnLongPressRunBrowser() {
    // A long press offers both lists whatever kind of run is shown, while a click goes straight to
    // the one that fits it.
    if (!IsOpen() || IsFromEditor()) return;
    std::vector<TooltipOption> options(2);
    options[0] = {.key = "leaderboard", .callback = [this] { BrowseRuns(); }};
    options[1] = {.key = "coop_leaderboard", .callback = [this] { BrowseTeamRuns(); }};
    TooltipController::Instance().Open(*bestTimeGo, TooltipSide::BOTTOM, false, std::move(options));
}

void RecordedRunUI::BrowseRuns() {
    Dialogs::Get<RunBrowserUIBase>().Open(
        RunBrowserData(*recordedRunScreen->LevelData), false,
        [this](std::shared_ptr<RunData> run) { Watch({std::move(run)}); });
}

void RecordedRunUI::BrowseTeamRuns() {
    const LevelData& level = *recordedRunScreen->LevelData;
    // A team's result comes as several runs: in the viewer the first becomes the main run and the
    // others its ghosts.
    Dialogs::Get<TeamSurvivalRunBrowserUIBase>().Open(
        {level.id, level.version, ""}, [this](Runs runs) { Watch(std::move(runs)); });
}

void RecordedRunUI::Watch(Runs runs) {
    // The browsers for single runs wrap their choice without a check, so a null one ends here as
    // an empty list and nothing opens. IsOpen is asked again because the choice comes later than
    // the click.
    std::erase(runs, nullptr);
    if (runs.empty() || !IsOpen()) return;
    Screens::Instance().OpenReplay(std::move(runs), recordedRunScreen->LevelData, Context::Instance());
}

// --- The way back -----------------------------------------------------------------------------------------

void RecordedRunUI::Back() {
    if (!IsOpen()) return;
    Screens& screens = Screens::Instance();
    // Own references, so that level and context last through the change of screen below.
    const std::shared_ptr<LevelData> level = recordedRunScreen->LevelData;
    const std::shared_ptr<Context> context = Context::Instance();
    if (context->origin == ContextOrigin::EDITOR) {
        const auto* entry =
            FindBy(LocalData::Instance().GetLocalLevelList().localLevels, &LocalLevel::id, level->id);
        // The level may no longer be in the local list; then there is no entry to edit and the
        // menu opens.
        if (!entry) return screens.OpenMenu();
        level->ravuLevel ? screens.OpenRavuEditor(*entry, level) : screens.OpenEditor(*entry, level);
    } else if (context->origin >= ContextOrigin::ENDED_RACE_GAME && context->prevContext) {
        screens.OpenGame(level, context->prevContext);
    } else {
        screens.OpenMenu();
    }
}

}
