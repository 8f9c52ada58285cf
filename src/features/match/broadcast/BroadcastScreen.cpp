/*
 * Shows a team race to spectators, with a RacerView for each player who has a place in the
 * display. Open connects to the match server; StartLobbyTeamRace then waits for the race to begin,
 * and StartLevel loads the racers, flies them in and sets Running. While that is set, FixedUpdate
 * steps the racers and Update draws them and watches for the end. ReceiveRace replaces the race in
 * Context, whose phase the routines poll frame by frame. EndTeamRace leads to the results, and
 * ShutdownGame clears the racers, both there and in Close.
 */
#include "src/features/match/broadcast/BroadcastScreen.h"

#include <algorithm>

#include "engine/data/JsonBinding.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/Camera.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/broadcast/BroadcastUI.h"
#include "src/features/match/online/ConnectionInfo.h"
#include "src/features/match/online/MatchPages.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchTexts.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/TeamRace.h"

namespace Brastel {

REGISTER_COMPONENT(BroadcastScreen)

namespace {

constexpr double BANNER_DURATION = 3;  // seconds

MatchPhase Phase() { return MatchRecord::GetPhase(*Context::Instance()); }

bool IsTeamRace() {
    const auto& params = Context::Instance()->gameParams;
    return params && params->gameMode == GameMode::TEAM_RACE;
}

// Of developers: with a race, but no match server and no lobby.
bool IsTrial() {
    const Context& context = *Context::Instance();
    return context.teamRace && context.webSocketUrl.empty();
}

void CloseJoining() {
    if (auto* joining = Dialogs::FindOpen<JoiningGameUIBase>()) joining->Close();
}

}

void BroadcastScreen::OnStart() {
    // Bound to the first opening, as running StartLobbyTeamRace again after a reconnect would
    // start the level a second time.
    connection->onFirstOpen.Add(this, [this] { Run(StartLobbyTeamRace()); });
    connection->onMessage.Add(
        this, [this](SocketJsonMessageType type, const Json& message) { Receive(type, message); });
    connection->onFrame.Add(this, [this](const std::shared_ptr<const Bytes>& frame) { ReceiveFrame(frame); });
    // Asked with the phase of that moment: once the race has ended, a lost connection is left as
    // it is.
    connection->shouldReconnect = [] { return IsTeamRace() && Phase() != MatchPhase::ENDED; };
}

// --- From the first record to the pictures ----------------------------------------------------------------

void BroadcastScreen::Open(std::shared_ptr<Brastel::LevelData> levelData) {
    Screen::Open();
    LevelData = std::move(levelData);
    const Context& context = *Context::Instance();
    Log::Info(
        "broadcast level id=" + LevelData->id + " version=" + std::to_string(LevelData->version) +
        " serializationVersion=" + std::to_string(LevelData->serializationVersion) +
        " origin=" + std::string(EnumName(context.origin)) +
        " gameMode=" + std::string(EnumName(context.gameParams->gameMode)));
    gameRenderer->LeaveLevel(nullptr, nullptr);
    game->ShowGameBackground(LevelData->theme, LevelData->GetBackgroundColor(), false);
    gameCamera->camera->layers = RenderLayers::Only("Default");  // not what the racers' games show
    if (!IsTeamRace()) return;
    connection->Connect(context.webSocketUrl, context.token);
    // A trial has no server address, so its level is started from here instead of by the opening
    // of a connection.
    if (IsTrial()) DebugStartLevel();
}

Routine BroadcastScreen::StartLobbyTeamRace() {
    while (Phase() == MatchPhase::UNKNOWN) co_await NextFrame();
    Log::Info("lobby team race received " + MatchRecord::GetText(*Context::Instance()));
    if (Phase() != MatchPhase::CANCELED) {
        PresenceManager::Instance().SetPresence(
            PresenceState::LOBBY_TEAM_RACE,
            Json::Record({{"raceId", MatchRecord::GetId(*Context::Instance())}}));
    }
    // Has to be read before the wait below, after which the phase is no longer STARTING. It tells
    // FindTimerOffset whether the start was watched or the race was already running on arrival.
    const bool hasSeenStart = Phase() == MatchPhase::STARTING;
    while (Phase() == MatchPhase::STARTING) co_await NextFrame();
    // Covers both a race canceled before its start and one canceled during it, since either ends
    // the waiting above.
    if (Phase() == MatchPhase::CANCELED) {
        LobbyTeamRaceCanceled();
        co_return;
    }
    TimerOffset = MatchRecord::FindTimerOffset(*Context::Instance(), hasSeenStart);
    Log::Info("lobby team race started timerOffset=" + std::to_string(TimerOffset));
    CloseJoining();
    Run(StartLevel(true, true));
}

void BroadcastScreen::LobbyTeamRaceCanceled() {
    // The menu opens when the alert is confirmed, not before, so the reason can be read.
    AlertController::Instance().Open(MatchTexts::Canceled(), {AlertButton::Ok([] {
                                         CloseJoining();
                                         Screens::Instance().OpenMenu();
                                     })});
}

void BroadcastScreen::DebugStartLevel() {
    // StartLevel opens the BroadcastUI before anything else, so an open one means that the level
    // has already been started.
    if (!Dialogs::FindOpen<BroadcastUI>()) Run(StartLevel(true, true));
}

Routine BroadcastScreen::StartLevel(bool animate, bool start) {
    // Must be open before the racers are loaded, because LoadTeamRaceLevel asks it for their
    // places.
    Dialogs::Get<BroadcastUI>().Open(*this);
    if (IsTeamRace()) {
        RoutineHandle loading = Run(LoadTeamRaceLevel());
        co_await loading;
    }
    Audio::PlayMusic(Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
    std::vector<RoutineHandle> flights;
    // Starts the flights together and waits for them afterwards. Waiting within this loop would
    // fly the racers in one after the other: four flights of 2 seconds would take 8 instead of 2.
    for (auto& [playerId, racer] : PlayerDatas) flights.push_back(racer.FlyIn(animate));
    for (RoutineHandle& flight : flights) co_await flight;
    if (!start) co_return;
    // Set before Restart, which does nothing while it is false.
    Running = true;
    Restart();
}

// One after the other, as each is a whole game. Who has no place in the display has no picture.
Routine BroadcastScreen::LoadTeamRaceLevel() {
    for (const auto& [player, frame] : Dialogs::Get<BroadcastUI>().PlaceRacers()) {
        // A player who already has a view keeps it, as try_emplace then builds no second one.
        RacerView& racer = PlayerDatas.try_emplace(player.playerId, player, *frame).first->second;
        while (!racer.IsLoaded()) co_await NextFrame();
        racer.Build(LevelData);
    }
}

void BroadcastScreen::Restart() {
    if (!Running) return;
    GetClock().SetTimeScale(1);
    // The racers get a seed from the same Context, so that their games start from the same one.
    for (auto& [playerId, racer] : PlayerDatas) racer.Restart(GameScreen::GetSeed(*Context::Instance()));
}

// --- What the server says ---------------------------------------------------------------------------------

void BroadcastScreen::Receive(SocketJsonMessageType type, const Json& message) {
    switch (type) {
        case SocketJsonMessageType::TEAM_RACE_UPDATE:
            return ReceiveRace(message);
        case SocketJsonMessageType::RUN: {
            auto racer = PlayerDatas.find(message["playerId"].ToInt32());
            // Players without a place in the display have no view, and a view may have no ghost
            // yet. Their run times are dropped.
            if (racer == PlayerDatas.end() || !racer->second.ghost) return;
            racer->second.ghost->lastRunTime = message["time"].ToInt64();
            return;
        }
        case SocketJsonMessageType::EMOTE:
            // Emotes matter on the results page alone, and are dropped while it isn't open.
            if (auto* results = Dialogs::FindOpen<TeamRaceFinishedUIBase>())
                results->ShowEmote(message["playerId"].ToInt32(), message["emote"].ToText());
            return;
        default:
            return;  // what only players say
    }
}

void BroadcastScreen::ReceiveRace(const Json& message) {
    Context& context = *Context::Instance();
    auto race = FromNewerJson<std::shared_ptr<TeamRace>>(message["race"]);
    if (!race) throw InvalidDataError("an update of the race has no record");
    const bool isSpectator = message["spectator"].ToBool();  // half a message changes nothing
    // The former record is kept for the comparison below and for the display. It is null at the
    // first update.
    const std::shared_ptr<TeamRace> previous = std::exchange(context.teamRace, std::move(race));
    context.spectator = isSpectator;
    // Counts at the change from RUNNING to ENDED. A further update of the ended race finds ENDED
    // as the former state and adds nothing, and neither does a first record that has already
    // ended.
    if (previous && previous->state == TeamRaceState::RUNNING &&
        context.teamRace->state == TeamRaceState::ENDED)
        CountTournamentScore();
    if (auto* display = Dialogs::FindOpen<BroadcastUI>())
        display->UpdateTeamRaceUI(*context.teamRace, previous.get());
}

void BroadcastScreen::ReceiveFrame(const std::shared_ptr<const Bytes>& frame) {
    GameStateReader reader(*frame);
    reader.SetLength(frame->size());
    // A frame begins with a byte for the type and one for the player, so the order of these reads
    // matters. The racer reads on from there, and gets the shared bytes along with the reader.
    const auto type = SocketBinaryMessageType(reader.ReadByte());
    auto racer = PlayerDatas.find(reader.ReadByte());
    if (racer != PlayerDatas.end()) racer->second.Read(type, reader, frame);
}

// --- While it goes on -------------------------------------------------------------------------------------

void BroadcastScreen::FixedUpdate() {
    if (!Running) return;
    for (auto& [playerId, racer] : PlayerDatas) {
        racer.Step(GetClock().fixedDeltaTime, connection->IsConnected());
    }
}

void BroadcastScreen::Update() {
    if (!Running) return;
    for (auto& [playerId, racer] : PlayerDatas) racer.Render();
    if (IsTeamRace()) {
        if (Phase() == MatchPhase::CANCELED) {
            // Cleared first, or the next Update would open the alert again.
            Running = false;
            return LobbyTeamRaceCanceled();
        }
        // EndTeamRace clears Running, and with it this check stops, so the end isn't started a
        // second time.
        if (stageClock.IsOver(TimerOffset, endCountdownStepAudioPreset)) Run(EndTeamRace());
        ShowConnection(*connection, PlayerDatas, [](const RacerView& racer) {
            return racer.ghost ? &*racer.ghost : nullptr;
        });
    }
    if (Context::Instance()->origin == ContextOrigin::LOBBY && !IsTrial()) {
        // Called at each update, so EndPracticeSession itself guards against opening the menu more
        // than once.
        lobbyGame.Watch([this] { EndPracticeSession(); });
    }
}

// --- The end ----------------------------------------------------------------------------------------------

Routine BroadcastScreen::EndTeamRace() {
    Log::Info("start end of team race animation");
    GetClock().SetTimeScale(1);
    Audio::StopMusic();
    Audio::PlaySound(countdownEndedAudioPreset);
    // Stops the stepping and drawing of the racers while their views remain for the closing flight
    // of the cameras.
    Running = false;
    AlertController::Instance().Close();
    Dialogs::Get<BroadcastUI>().ShowTeamRaceFinished();
    std::vector<RoutineHandle> flights;
    for (auto& [playerId, racer] : PlayerDatas) {
        // The camera lets go of its racer before its closing flight. As in StartLevel, the flights
        // run side by side and are awaited afterwards.
        racer.gameCamera->StopFollow();
        flights.push_back(racer.gameCamera->EndAnimation());
    }
    for (RoutineHandle& flight : flights) co_await flight;
    while (Phase() == MatchPhase::RUNNING) co_await NextFrame();
    // The clock here can run out before the server's final record arrives, hence the wait for the
    // phase above. The race may still turn out to be canceled.
    if (Phase() == MatchPhase::CANCELED) {
        LobbyTeamRaceCanceled();
        co_return;
    }
    co_await RealSeconds(BANNER_DURATION);  // the score has only changed now
    transitionAnimController->PlayAnimation("Show");
    while (transitionAnimController->IsPlaying()) co_await NextFrame();
    // Happens once the "Show" animation is over, and the results open before "Hide" begins, so the
    // change of pages falls between the two. LevelData survives the shutdown and is still needed
    // for the results.
    ShutdownGame();
    Dialogs::Get<TeamRaceFinishedUIBase>().Open(LevelData.get());
    transitionAnimController->PlayAnimation("Hide", true);
}

// By the final record, as soon as it is there: whoever watches may leave during the banner.
void BroadcastScreen::CountTournamentScore() {
    LocalData& data = LocalData::Instance();
    const auto& teams = Context::Instance()->teamRace->teams;
    const auto isFirst = [](const TeamRaceTeam& team) { return team.position == 0; };
    // Exactly one team must be first: positions 0 and 1 give a winner, 0 and 0 a draw that changes
    // no score. A race with a single team isn't counted either.
    if (teams.size() >= 2 && std::ranges::count_if(teams, isFirst) == 1) {  // else it is a draw
        const TeamRaceTeam& winner = *std::ranges::find_if(teams, isFirst);
        // Id 1 scores for team 1, and any other id for team 2.
        ++(winner.id == 1 ? data.zptTeam1Score : data.zptTeam2Score);
        LocalData::Save();
    }
    Log::Info(
        "zpt scores: " + std::to_string(data.zptTeam1Score) + " - " + std::to_string(data.zptTeam2Score));
}

void BroadcastScreen::EndPracticeSession() {
    if (Context::Instance()->origin == ContextOrigin::NONE)
        return Log::Info("skipping end practice session with no origin");
    // The exchange lets the first call through and stops the later ones until Close resets the
    // flag.
    if (!std::exchange(leaving, true)) Screens::Instance().OpenMenu();
}

void BroadcastScreen::Close(
    const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData, std::function<void()> callback) {
    // Comes first, so that no routine still waiting for a phase, a load or a flight goes on with
    // racers that are cleared below.
    StopRoutines();
    connection->Disconnect();
    transitionAnimController->object->SetActive(false);
    gameCamera->camera->layers = {};
    ShutdownGame();
    leaving = false;
    lobbyGame.Reset();
    LevelScreen::Close(nextScreenLevelData, std::move(callback));
}

void BroadcastScreen::ShutdownGame() {
    // EndTeamRace and Close both come through here, so it can run twice for one level. Steps added
    // to it have to bear that, as these do: the display is closed if one is open, and clearing no
    // racers does nothing.
    Running = false;
    stageClock.Reset();
    TimerOffset = 0;
    GetClock().SetTimeScale(1);
    CloseMatchPages();
    if (auto* display = Dialogs::FindOpen<BroadcastUI>()) display->Close();
    // Removes the views for good, so a new start has to load the racers again through
    // LoadTeamRaceLevel.
    PlayerDatas.clear();
}

}
