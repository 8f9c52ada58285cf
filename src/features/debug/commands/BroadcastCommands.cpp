// What the screens of a tournament that is broadcast show: its round, teams, bans and scores.
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/debug/commands/RaceTestData.h"
#include "src/features/match/broadcast/BroadcastLevelsUI.h"
#include "src/features/match/broadcast/BroadcastScreen.h"
#include "src/features/match/broadcast/BroadcastTeamsUI.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/GameParams.h"

namespace Brastel {

namespace {

constexpr const char* TEST_LEVEL_ID = "f98b8b5b-0e97-4b67-9b53-6a8cec883203";
constexpr int32_t TEST_LEVEL_VERSION = 1;

// Sets the field, saves it, and then updates the two broadcast pages if they are open; FindOpen
// gives null for a closed one, and nothing is opened here. The pages come last, so that they are
// updated with the new value in place.
template <class Value>
void Keep(Value LocalData::* field, Value value) {
    LocalData::Instance().*field = std::move(value);
    LocalData::Save();
    if (auto* teams = Dialogs::FindOpen<BroadcastTeamsUI>()) teams->UpdateUI();
    if (auto* levels = Dialogs::FindOpen<BroadcastLevelsUI>()) levels->UpdateUI();
}

// Value is deduced from the field, so the argument of the command has the field's own type and one
// template serves fields of different types.
template <class Value>
void AddValue(
    LogConsole& console, const char* name, const char* description, const char* parameter,
    Value LocalData::* field) {
    console.Add(name, description, {parameter}, [field](Value value) { Keep(field, std::move(value)); });
}

// Countries need a step of their own, from text to Country. If ParseCountry refuses the text it
// has logged that already, and the field keeps its value.
void AddTeam(LogConsole& console, const char* name, const char* description, Country LocalData::* field) {
    console.Add(name, description, {"country"}, [field](const std::string& text) {
        Country country{};
        if (ParseCountry(text, country)) Keep(field, country);
    });
}

// Whatever is open is closed first, so that the page stands alone.
template <class Page>
void OpenAlone() {
    NavigationController::Instance().CloseAllUIs();
    Dialogs::Get<Page>().Open();
}

void OpenTestBroadcast() {
    // Everything below waits for the level; if loading fails, the current screen stays.
    LoadLevelWithCallback(TEST_LEVEL_ID, TEST_LEVEL_VERSION, [](const std::shared_ptr<LevelData>& levelData) {
        auto params = std::make_shared<TeamRaceGameParams>();
        params->levelId = levelData->id;
        params->levelVersion = levelData->version;
        auto context = std::make_shared<Context>();
        context->origin = ContextOrigin::LOBBY;
        context->gameParams = params;
        context->teamRace = std::make_shared<TeamRace>(TeamRaceTestData::GetTeamRaceFromMenu());
        // The level, the parameters and the teams have to be in the context by now, as the screen
        // gets it here.
        Screens::Instance().OpenBroadcast(levelData, context);
        // Needs the broadcast screen to be the current one as soon as OpenBroadcast returns; a
        // cast to a reference throws std::bad_cast for another kind of screen.
        dynamic_cast<BroadcastScreen&>(*Screens::Instance().CurrentScreen()).DebugStartLevel();
    });
}

}

void AddBroadcastCommands(LogConsole& console) {
    console.Add("testBroadcast", "Open the broadcast screen with test data", {}, OpenTestBroadcast);
    AddValue(console, "zptRound", "Set the ZPT round", "round", &LocalData::zptRound);
    AddValue(
        console, "zptRoundPreview", "Set the ZPT round preview flag", "preview", &LocalData::zptRoundPreview);
    AddTeam(console, "zptTeam1", "Set the ZPT team 1", &LocalData::zptTeam1);
    AddTeam(console, "zptTeam2", "Set the ZPT team 2", &LocalData::zptTeam2);
    AddValue(console, "zptTeam1Ban", "Set the ZPT team 1 ban", "levelId", &LocalData::zptTeam1Ban);
    AddValue(console, "zptTeam2Ban", "Set the ZPT team 2 ban", "levelId", &LocalData::zptTeam2Ban);
    console.Add("zptTeams", "Open the ZPT teams UI", {}, OpenAlone<BroadcastTeamsUI>);
    console.Add("zptLevels", "Open the ZPT levels UI", {}, OpenAlone<BroadcastLevelsUI>);
    AddValue(console, "zptTeam1Score", "Set the ZPT team 1 score", "value", &LocalData::zptTeam1Score);
    AddValue(console, "zptTeam2Score", "Set the ZPT team 2 score", "value", &LocalData::zptTeam2Score);
    console.Add("zptResetScores", "Reset the ZPT scores", {}, [] {
        // Keep deduces Value from both arguments, so the type of the field has to be int, like
        // that of the 0. Each call saves and updates the pages once.
        Keep(&LocalData::zptTeam1Score, 0);
        Keep(&LocalData::zptTeam2Score, 0);
    });
}

}
