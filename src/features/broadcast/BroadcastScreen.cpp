/*
 * Shows a team race as one separate game per racer, each in its own part of the screen, moved by
 * what the server sends. Open connects the socket; StartLobbyTeamRace then waits for the race
 * record and its start, and StartLevel loads the games and sets Running. From there FixedUpdate
 * steps the games and Update draws them, while text messages replace the record in Context and
 * binary frames go to the ghost of the racer they name. EndTeamRace closes the race with its
 * animations and opens the results; both it and Close clean up through ShutdownGame.
 */
#include "src/features/broadcast/BroadcastScreen.h"

#include "engine/draw/Camera.h"
#include "engine/object/Runtime.h"
#include "engine/text/RichText.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/PresenceManager.h"
#include "src/client/session/Screens.h"
#include "src/client/ui/AlertController.h"
#include "src/features/broadcast/BroadcastUI.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/MatchDialogs.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/GameParams.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/Lobby.h"
#include "src/shared/records/TeamRace.h"
#include "src/shared/records/User.h"
#include "src/shared/records/UserRoom.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(BroadcastScreen)

namespace {

constexpr double BANNER_DURATION = 3;  // seconds

bool IsTeamRace() {
    const auto& params = Context::Instance()->gameParams;
    return params && params->gameMode == GameMode::TEAM_RACE;
}

const TeamRace* CurrentRace() { return Context::Instance()->teamRace.get(); }
// False as long as no record has come, so a routine may ask at any time.
bool IsOver() { return CurrentRace() && CurrentRace()->state == TeamRaceState::ENDED; }

void CloseJoining() {
    if (auto* joining = Dialogs::FindOpen<JoiningGameUIBase>()) joining->Close();
}

}

void BroadcastScreen::OnStart() {
    connection->onFirstOpen.Add(this, [this] { Run(StartLobbyTeamRace()); });
    connection->onMessage.Add(this, [this](SocketJsonMessageType type, const Json& message) { Receive(type, message); });
    connection->onFrame.Add(this, [this](const std::shared_ptr<const Bytes>& frame) { ReceiveFrame(frame); });
    // Asked anew each time, so a connection lost before the first record is still restored, while
    // one lost after the end of the race is not.
    connection->shouldReconnect = [] { return IsTeamRace() && !IsOver(); };
}

// --- Opening ----------------------------------------------------------------------------------------------

void BroadcastScreen::Open(std::shared_ptr<Brastel::LevelData> levelData) {
    Screen::Open();
    LevelData = std::move(levelData);
    const Context& context = *Context::Instance();
    Log::Info("broadcast level id=" + LevelData->id + " version=" + std::to_string(LevelData->version) +
              " serializationVersion=" + std::to_string(LevelData->serializationVersion) +
              " origin=" + std::string(EnumName(context.origin)) +
              " gameMode=" + std::string(EnumName(context.gameParams->gameMode)));
    game->ShowGameBackground(LevelData->theme, LevelData->GetBackgroundColor(), false);
    // In other modes only the background is shown here, and no socket is opened.
    if (!IsTeamRace()) return;
    if (context.webSocketUrl.empty()) return Log::Error("websocket url is empty");
    connection->Connect(context.webSocketUrl, context.token);
}

// Waits frame by frame for what ReceiveRace stores. The record is fetched again after each wait
// instead of being kept in a reference, because every update puts a new one into Context and may
// free the old.
Routine BroadcastScreen::StartLobbyTeamRace() {
    while (!CurrentRace()) co_await NextFrame();
    Log::Info("lobby team race received " + ToJson(*CurrentRace()).ToString());
    if (CurrentRace()->state == TeamRaceState::CANCELED) {
        LobbyTeamRaceCanceled();
        co_return;
    }
    PresenceManager::Instance().SetPresence(PresenceState::LOBBY_TEAM_RACE,
                                            Json::Record({{"raceId", CurrentRace()->id}}));
    while (CurrentRace()->state == TeamRaceState::STARTING) co_await NextFrame();
    // Seconds from now to the start date, taken once when the race is seen to have left STARTING.
    // If that is 0.4 seconds after the start date, the offset is -0.4. The clock of BroadcastUI
    // and UpdateTeamRace both work with it, so they agree on the time left.
    TimerOffset = float((CurrentRace()->startDate - DateTime::Now()).TotalSeconds());
    Log::Info("lobby team race started timerOffset=" + std::to_string(TimerOffset));
    // A race can leave STARTING by being canceled too, so the state is tested a second time.
    if (CurrentRace()->state == TeamRaceState::CANCELED) {
        LobbyTeamRaceCanceled();
        co_return;
    }
    CloseJoining();
    Run(StartLevel(true, true));
}

void BroadcastScreen::LobbyTeamRaceCanceled() {
    std::string text = Localization::Get("race_canceled") + "<br>";
    // Leaves out the comma before the first name: two unready players give "Ann, Bob". The names
    // are escaped because the text takes tags, and a name must not be read as one.
    bool isFirst = true;
    for (const TeamRacePlayer* player : CurrentRace()->GetUnreadyPlayers())
        text += (std::exchange(isFirst, false) ? "" : ", ") + EscapeTags(player->displayName);
    AlertController::Instance().Open(text, {AlertButton::Ok([] {
                                         CloseJoining();
                                         Screens::Instance().OpenMenu();
                                     })});
}

void BroadcastScreen::DebugStartLevel() { Run(StartLevel(true, true)); }

// Opens the frame first, since the racers' pictures get their places from it. With `start` false
// the games are loaded and the cameras set, but nothing moves, as Running stays unset.
Routine BroadcastScreen::StartLevel(bool animate, bool start) {
    Dialogs::Get<BroadcastUI>().Open(*this);
    co_await EndOfFrame();  // its places have their sizes now
    if (IsTeamRace()) {
        RoutineHandle loading = Run(LoadTeamRaceLevel());
        co_await loading;
    }
    Audio::PlayMusic(Assets::Instance().GetLevelMusic(*LevelData), AudioGroup::GAME_MUSIC);
    // All flights are started before the first is awaited, so they go on together and the wait
    // lasts only as long as the longest.
    std::vector<RoutineHandle> flights;
    for (auto& [playerId, racer] : PlayerDatas) flights.push_back(racer.gameCamera->Initialize(animate));
    for (RoutineHandle& flight : flights) co_await flight;
    if (!start) co_return;
    // Must come before Restart, which does nothing unless Running is set.
    Running = true;
    Restart();
}

// One after the other, as each is a whole game.
Routine BroadcastScreen::LoadTeamRaceLevel() {
    auto& display = Dialogs::Get<BroadcastUI>();
    // Holds on to the record: updates that arrive while a scene loads replace the one in Context,
    // and the loops must go on over the same teams.
    const std::shared_ptr<TeamRace> race = Context::Instance()->teamRace;
    for (size_t team = 0; race && team < race->teams.size(); ++team) {
        for (size_t slot = 0; slot < race->teams[team].players.size(); ++slot) {
            const TeamRacePlayer& player = race->teams[team].players[slot];
            // Asked before loading, so that a racer without a place costs no scene and gets no
            // entry.
            const std::optional<Rect> place = display.ShowRacer(team, slot, player.displayName);
            if (!place) continue;  // there are no more places
            // The entry is made under the player's id, by which messages and frames find their
            // racer later.
            RacerView& racer = PlayerDatas[player.playerId];
            racer.sceneHandle = Content::Current().LoadScene("prefabs/game");
            while (!racer.sceneHandle.IsDone()) co_await NextFrame();
            racer.Build(LevelData, player, *place);
        }
    }
}

void BroadcastScreen::Restart() {
    if (!Running) return;
    GetClock().SetTimeScale(1);
    // Each game gets the seed computed from the same context, so chance starts out alike for all
    // racers.
    for (auto& [playerId, racer] : PlayerDatas) racer.Restart(GameScreen::GetSeed(*Context::Instance()));
}

// --- What the server says ---------------------------------------------------------------------------------

void BroadcastScreen::Receive(SocketJsonMessageType type, const Json& message) {
    switch (type) {
        case SocketJsonMessageType::TEAM_RACE_UPDATE:
            return ReceiveRace(message);
        case SocketJsonMessageType::RUN: {
            // Looked up with find, not with brackets, which would make an empty entry for a player
            // who is not shown. A racer without a ghost is passed over as well.
            auto racer = PlayerDatas.find(message["playerId"].ToInt32());
            if (racer != PlayerDatas.end() && racer->second.ghost)
                racer->second.ghost->lastRunTime = message["time"].ToInt64();
            return;
        }
        case SocketJsonMessageType::EMOTE:
            if (auto* results = Dialogs::FindOpen<TeamRaceFinishedUIBase>())
                results->ShowEmote(message["playerId"].ToInt32(), message["emote"].ToText());
            return;
        default:
            return;
    }
}

void BroadcastScreen::ReceiveRace(const Json& message) {
    Context& context = *Context::Instance();
    // The last good record stays in place.
    if (message["race"].IsNone()) return Log::Error("dropping an update without a race");
    // Keeps the old record alive past the exchange, so that the display can compare the two and
    // tell who has taken the lead. It is null for the first update.
    const std::shared_ptr<TeamRace> previous = context.teamRace;
    context.teamRace = std::make_shared<TeamRace>(FromJson<TeamRace>(message["race"]));
    context.spectator = message["spectator"].ToBool();
    if (auto* display = Dialogs::FindOpen<BroadcastUI>())
        display->UpdateTeamRaceUI(*context.teamRace, previous.get());
}

// Hands a binary frame to the ghost it is meant for. The first byte tells the kind and the second
// the player's id; what follows is read by the ghost. Frames of another kind, or for a racer
// without a view or a ghost, are dropped.
void BroadcastScreen::ReceiveFrame(const std::shared_ptr<const Bytes>& frame) {
    if (!CurrentRace()) return;
    if (PlayerDatas.empty()) return Log::Info("ignoring a frame because base character state is not set");
    GameStateReader reader(*frame);
    reader.SetLength(frame->size());
    const uint8_t type = reader.ReadByte();
    const bool isBot = type == uint8_t(SocketBinaryMessageType::BOT_RUN);
    if (!isBot && type != uint8_t(SocketBinaryMessageType::TEAM_RACE_SNAPSHOT)) return;
    auto racer = PlayerDatas.find(reader.ReadByte());
    if (racer == PlayerDatas.end() || !racer->second.ghost) return;
    // RacerView::Build sets `start` together with the ghost, so a racer with a ghost also has the
    // state that its frames are read against.
    RacerView& view = racer->second;
    if (isBot) {
        // A bot's run gets the shared frame along with the reader, so its bytes can be kept after
        // this call. Snapshots get the reader alone.
        view.ghost->AddBotRun(reader, frame, *view.start);
    } else {
        view.ghost->AddSnapshots(reader, *view.start, Replay::VERSION);
    }
}

// --- While it goes on -------------------------------------------------------------------------------------

void BroadcastScreen::FixedUpdate() {
    if (!Running) return;
    for (auto& [playerId, racer] : PlayerDatas) racer.Step(GetClock().fixedDeltaTime, connection->IsConnected());
}

void BroadcastScreen::Update() {
    if (!Running) return;
    for (auto& [playerId, racer] : PlayerDatas) racer.Render();
    if (IsTeamRace() && CurrentRace()) UpdateTeamRace();
    // Running is tested again, since EndTeamRace may have cleared it during the call above. The
    // lobby is not watched any more once the end has begun.
    if (Running && Context::Instance()->origin == ContextOrigin::LOBBY) WatchLobby();
}

void BroadcastScreen::UpdateTeamRace() {
    const TeamRace& race = *CurrentRace();
    const int64_t remaining = race.GetRemainingTimeMillis(TimerOffset);
    const int seconds = int(remaining / 1000);
    // Sounds once for each second of the final countdown, though this runs every frame: with 3999
    // and then 3980 milliseconds left, both give 3 and only the first is heard. ShutdownGame sets
    // the remembered second to -1, so that second 0 is heard too.
    if (seconds < END_COUNTDOWN_SECONDS && seconds != endCountdown) {
        endCountdown = seconds;
        Audio::PlaySound(endCountdownStepAudioPreset);
    }
    // An end before its time counts when the settings say so; else the clock has promised the rest.
    const bool isEarly =
        race.state == TeamRaceState::ENDED && DataController::Instance().GameSettings->checkRaceEarlyFinish;
    // The time can run out here before the server's record says ENDED; EndTeamRace then waits for
    // that record.
    const bool isOver = remaining == 0 && race.state != TeamRaceState::STARTING;
    if (!isEarly && !isOver) return;
    Log::Info(isEarly ? "start end of team race animation (early)" : "start end of team race animation");
    // EndTeamRace clears Running before its first wait, which keeps Update from starting it a
    // second time.
    Run(EndTeamRace());
}

// Leaves when the lobby's game has stopped, or when the player is no longer in the lobby. A
// missing lobby counts as not being a member.
void BroadcastScreen::WatchLobby() {
    DataController& data = DataController::Instance();
    if (data.Lobby && data.Lobby->state != LobbyState::GAME) {
        Log::Info("lobby game stopped");
        return EndPracticeSession();
    }
    const bool isMember = data.Lobby && FindBy(data.Lobby->members, &LobbyMember::id, data.User->id);
    // Whoever leaves by his own choice also vanishes from the members; `leavingLobby` keeps him
    // from being told that he was removed.
    if (isMember || leavingLobby) return;
    if (data.UserRoom) data.UserRoom->lobbyId = "";
    Screens::Instance().OpenMenu();
    // Opened after the menu, because ShutdownGame closes the alert when this screen is closed.
    AlertController::Instance().Open(Localization::Get("removed_from_lobby"), {AlertButton::Ok()});
}

// --- The end ----------------------------------------------------------------------------------------------

Routine BroadcastScreen::EndTeamRace() {
    GetClock().SetTimeScale(1);
    Audio::StopMusic();
    Audio::PlaySound(countdownEndedAudioPreset);
    // Stops the stepping, the drawing and the search for the end in Update. The cameras' end
    // animations below run as routines of their own.
    Running = false;
    AlertController::Instance().Close();
    Dialogs::Get<BroadcastUI>().ShowTeamRaceFinished();
    std::vector<RoutineHandle> flights;
    for (auto& [playerId, racer] : PlayerDatas) {
        racer.gameCamera->StopFollow();
        flights.push_back(racer.gameCamera->EndAnimation());
    }
    for (RoutineHandle& flight : flights) co_await flight;
    co_await RealSeconds(BANNER_DURATION);
    while (!IsOver()) co_await NextFrame();
    CountTournamentScore();
    // Awaited, so that the games are unloaded only when the curtain covers them.
    RoutineHandle curtain = transitionAnimController->PlayAnimation("Show");
    co_await curtain;
    // Must come before the results are opened, as it closes that view too.
    ShutdownGame();
    if (Dialogs::Exists(TeamRaceFinishedUIBase::VIEW)) Dialogs::Get<TeamRaceFinishedUIBase>().Open();
    transitionAnimController->PlayAnimation("Hide", true);
}

// By the final record: the one before it may still change.
void BroadcastScreen::CountTournamentScore() {
    // Counts a win only when the first two teams in the list have the positions 0 and 1; two teams
    // that share position 0 change nothing. If the team with id 2 is listed first with position 0,
    // the second score goes up by one. The scores are saved at once and shown when BroadcastUI
    // opens next.
    LocalData& data = LocalData::Instance();
    const auto& teams = CurrentRace()->teams;
    if (teams.size() >= 2 && teams[0].position == 0 && teams[1].position == 1) {
        ++(teams[0].id == 1 ? data.zptTeam1Score : data.zptTeam2Score);
        LocalData::Save();
    }
    Log::Info("zpt scores: " + std::to_string(data.zptTeam1Score) + " - " + std::to_string(data.zptTeam2Score));
}

void BroadcastScreen::EndPracticeSession() {
    if (Context::Instance()->origin == ContextOrigin::NONE)
        return Log::Info("skipping end practice session with no origin");
    // WatchLobby may ask for this in several frames in a row; the flag lets only the first request
    // open the menu. Close resets it.
    if (!std::exchange(leaving, true)) Screens::Instance().OpenMenu();
}

void BroadcastScreen::LeaveLobby(std::function<void()> callback) {
    // Set before the request goes out, so that WatchLobby already knows the reason when the member
    // list changes.
    leavingLobby = true;
    DataController::Instance().LeaveLobby(std::move(callback));
}

void BroadcastScreen::Back() {
    if (auto* display = Dialogs::FindOpen<BroadcastUI>()) display->Back();
}

void BroadcastScreen::Close(const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
                            std::function<void()> callback) {
    // The routines go first: one that woke up later would work on racers that are gone, or open
    // the results over the next screen.
    StopRoutines();
    connection->Disconnect();
    // EndTeamRace may have been stopped between showing the curtain and hiding it, so it is put
    // away here.
    if (transitionAnimController) transitionAnimController->object->SetActive(false);
    ShutdownGame();
    leaving = leavingLobby = false;
    Screen::Close(nextScreenLevelData, std::move(callback));
}

// Brings the screen back to the state before a race. It may run twice for one race, from
// EndTeamRace and then from Close; the second time there are no racers left to unload.
void BroadcastScreen::ShutdownGame() {
    Running = false;
    endCountdown = -1;
    TimerOffset = 0;
    GetClock().SetTimeScale(1);
    AlertController::Instance().Close();
    for (std::string_view view : {BroadcastUI::VIEW, TeamRaceFinishedUIBase::VIEW}) {
        if (BaseUI* made = Dialogs::FindMade(view)) made->Close();
    }
    // Unload releases the scenes, so it has to come before the entries are cleared.
    for (auto& [playerId, racer] : PlayerDatas) racer.Unload();
    PlayerDatas.clear();
}

}
