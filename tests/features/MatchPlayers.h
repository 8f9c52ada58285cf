// The others of a match in a test: a rival who really races, over their own connection, and connections on
// which things go wrong.
#pragma once

#include <array>
#include <cstdlib>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "engine/files/Files.h"
#include "engine/net/WebSocket.h"
#include "src/server/Server.h"
#include "src/server/match/MatchMember.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "tests/shared/game/Runs.h"

namespace Brastel {

// A bad connection between server and client: all comes late, some of it twice, and what is said again anyway
// may get lost. The order stays, as it does in a real one.
class BadConnection final : public Connection, public std::enable_shared_from_this<BadConnection> {
public:
    static constexpr double DELAY = 0.15;  // seconds each way, and up to twice as much

    BadConnection(std::shared_ptr<Connection> connection, Server& server)
        : connection(std::move(connection)), server(server) {}

    // Puts itself before the member's connection, once for each.
    static void Install(MatchMember& member, Server& server) {
        // The cast keeps a second call for the same member from wrapping the wrapper, which would
        // add the delay twice.
        if (!member.connection || dynamic_cast<BadConnection*>(member.connection.get())) return;
        const std::shared_ptr<Connection> connection = member.connection;
        const auto bad = std::make_shared<BadConnection>(connection, server);
        // The member's handlers are copied to the wrapper, and the inner connection gets new ones
        // that lead through TakeText and TakeFrame. From then on the member talks to the wrapper
        // only.
        bad->onText = connection->onText;
        bad->onBinary = connection->onBinary;
        bad->onClosed = connection->onClosed;
        // The wrapper owns the inner connection, so a shared pointer in that connection's handlers
        // would close a circle and keep both alive. The destructor takes the handlers off again,
        // and the unchecked locks below depend on that.
        const std::weak_ptr<BadConnection> self = bad;
        // The text is copied because the view need not outlive this call, while the delivery comes
        // later.
        connection->onText = [self](std::string_view text) { self.lock()->TakeText(std::string(text)); };
        connection->onBinary = [self](ByteSpan data) {
            self.lock()->TakeFrame(Bytes(data.begin(), data.end()));
        };
        // Closing is passed on at once, so it can overtake texts still on their way. The handler
        // is taken out before it is called and so runs once at most, and the local pointer keeps
        // the wrapper alive even if the handler drops the member's reference to it.
        connection->onClosed = [self] {
            const std::shared_ptr<BadConnection> closed = self.lock();
            if (closed && closed->onClosed) std::exchange(closed->onClosed, nullptr)();
        };
        member.connection = bad;
    }
    ~BadConnection() override {
        connection->onText = nullptr, connection->onBinary = nullptr, connection->onClosed = nullptr;
    }

    using Connection::SendBinary;
    using Connection::SendText;
    void SendText(std::shared_ptr<const std::string> text) override {
        for (int n = 0; n <= ++told % 4 / 3; ++n) Carry([this, text] { connection->SendText(text); });
    }
    void SendBinary(std::shared_ptr<const Bytes> data) override {
        Carry([this, data] { connection->SendBinary(data); });
    }
    void Close(uint16_t code) override { connection->Close(code); }

private:
    void TakeText(std::string text) {
        // The closing quote in the pattern matters: the types RUN and CUP_ROUND_RUN match, a state
        // of RUNNING does not. Only matching texts move the counter, so the first, fourth and
        // seventh of them are lost and other texts all pass.
        const bool isRepeated = text.find("GAME_EVENT") != text.npos || text.find("RUN\"") != text.npos;
        if (isRepeated && ++said % 3 == 1) return;
        Carry([this, text] {
            if (onText) onText(text);
        });
    }
    void TakeFrame(Bytes frame) {
        // The 5th, 13th and 21st incoming frames are lost, and so on in steps of eight. Outgoing
        // frames are only delayed.
        if (++framesIn % 8 == 5) return;
        Carry([this, frame] {
            if (onBinary) onBinary(frame);
        });
    }
    void Carry(std::function<void()> work) {
        const DateTime now = server.clock.Now();
        // Both directions share the due time, and it never goes back, which keeps the order. Of
        // two pieces carried at the same moment, the first gets 0.15 * 1.7 = 0.255 seconds. The
        // second would get 0.21, but waits for 0.255 as well.
        due = std::max(due, now + TimeSpan::FromSeconds(DELAY * (1 + double(++carried * 7 % 10) / 10)));
        // The work refers to the wrapper by a plain pointer. It is therefore dropped if the
        // wrapper is gone by then, and the lock keeps the wrapper alive while the work runs.
        server.schedule.After(due - now, [self = weak_from_this(), work = std::move(work)] {
            if (const auto held = self.lock()) work();
        });
    }

    const std::shared_ptr<Connection> connection;
    Server& server;
    DateTime due;
    int said = 0, told = 0, framesIn = 0, carried = 0;
};

// A run from the start to the finish, hopping whenever there is ground.
struct HoppedRun {
    explicit HoppedRun(std::shared_ptr<LevelData> level) {
        Runtime& runtime = Runtime::Current();
        Game& game = Runs::Load(runtime, std::move(level));
        Scene& scene = game.object->GetScene();
        game.ResetState(true);
        auto& character = *game.GetEntityWithType<CharacterEntity>();
        // Snapshots are written and read relative to this state, so it has to be taken after the
        // reset and before the run starts. Sender and reader must use the same one.
        character.SaveState(base);
        Runs::Start(game);
        // The limit ends the loop on a level that hopping cannot finish. The run then has no
        // snapshot of an ended game.
        for (int step = 0; game.logicState != GameLogicState::ENDED && step < 3000; ++step) {
            // A jump is pressed for one step and let go in the next, so that each landing brings a
            // new press and not a held one.
            game.inputState.jump = character.onGround && !game.inputState.jump;
            game.Step(Game::FIXED_STEP, false);
            // Every third step is kept, and the last one in any case: a run that ends at step 700
            // has snapshots of steps 0, 3 and so on to 699, and then 700. Without it the finish
            // could be missing.
            if (step % 3 != 0 && game.logicState != GameLogicState::ENDED) continue;
            OnlineSnapshot& snapshot = snapshots.emplace_back();
            snapshot.time = double(step) * Game::FIXED_STEP;
            snapshot.gameLogicState = game.logicState;
            character.SaveState(snapshot.characterEntityState);
        }
        // The time is read before the scene, to which the game belongs, is removed.
        time = game.GetTimeMillis();
        runtime.RemoveScene(scene);
    }

    CharacterEntityState base;
    std::vector<OnlineSnapshot> snapshots;
    int64_t time = 0;
};

// The way of a run as a line, and where its ghost was seen in each frame: whoever wants to look at it names a
// folder, as for other pictures.
class PathPicture {
public:
    // Heights are negated throughout because y grows downwards in SVG. The view shows x from 0 to
    // 30 and heights from -1 to 8, at 80 pixels per unit both ways.
    explicit PathPicture(const HoppedRun& run) {
        svg << R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 -8 30 9" width="2400" height="720">)"
            << R"(<rect y="-8" width="30" height="9" fill="white"/><path fill="none" stroke="orange" )"
            << R"(stroke-width="0.1" d="M)";
        for (const OnlineSnapshot& snapshot : run.snapshots) {
            const Vector2 place = snapshot.characterEntityState.pos;
            svg << place.x << ' ' << -place.y << ' ';
        }
        svg << "\"/>";
    }
    void Show(Vector2 place) {
        svg << "<circle cx=\"" << place.x << "\" cy=\"" << -place.y << R"(" r="0.05" fill="blue"/>)";
    }
    // The closing tag is added to the written text only, so more places can be shown and saved
    // afterwards. Without PICTURES in the environment nothing is written.
    void Save(const std::string& name) {
        const char* folder = std::getenv("PICTURES");
        if (folder) Files::Write(std::string(folder) + "/" + name + ".svg", svg.str() + "</svg>");
    }

private:
    std::ostringstream svg;
};

// Somebody else's client. It knows of a match what the server tells it, runs whenever runs count, and tells
// others of it as every client does.
class Rival final {
public:
    // The run is kept by reference and must outlive the rival. The handlers are added before the
    // socket opens, so that the first messages are heard.
    Rival(const HoppedRun& run, const std::string& address, GameMode mode, uint8_t frameType, int playerId)
        : run(run), mode(mode), frameType(frameType), playerId(playerId), socket(address) {
        socket.onText.Add({}, [this](const std::string& text) { Hear(Json::Parse(text)); });
        socket.onBinary.Add({}, [this](const std::shared_ptr<const Bytes>& frame) { Watch(*frame); });
        socket.Open();
    }

    // Time passes only while a run counts and the socket is open. When the last snapshot is
    // collected, the rest of the frame goes out before the result, and the flag makes sure that
    // this happens once in each run.
    void Step(double seconds) {
        if (!isRunning || !socket.IsOpen()) return;
        now += seconds;
        while (sent < run.snapshots.size() && run.snapshots[sent].time <= now) Collect(run.snapshots[sent++]);
        if (sent == run.snapshots.size() && !std::exchange(hasTold, true)) {
            SendFrame();
            Tell();
        }
    }

    std::string state;           // of the match
    bool hasSeenFinish = false;  // somebody else's
    std::vector<std::string> emotes;

private:
    void Hear(const Json& message) {
        const std::string& type = message["type"].ToText();
        if (type == "EMOTE") emotes.push_back(message["emote"].ToText());
        const Json* record = message.Find(
            type == "CUP_UPDATE"        ? "cup"
            : type == "PRACTICE_UPDATE" ? "practice"
                                        : "race");
        if (!record || !type.ends_with("_UPDATE")) return;
        state = record->Find("state") ? (*record)["state"].ToText() : "RUNNING";
        const Json* stageRound = record->Find("round");
        const int nextRound = stageRound ? stageRound->ToInt32() : 0;
        const bool counts = state == "RUNNING" || state == "ROUND" || state == "QUALIFICATION";
        // Updates that repeat the running round must not restart the run. A new round does restart
        // it, even if the state stays ROUND in between. Setting the count to zero also drops a
        // half-filled frame of the round before.
        if (counts && (!isRunning || nextRound != round)) {
            now = 0;
            sent = count = 0;
            hasTold = false;
        }
        isRunning = counts;
        round = nextRound;
    }

    // Reads what Collect writes: a type byte, then the player as two bytes in a cup and one byte
    // otherwise, then snapshots. A remainder no longer than the padding holds no further snapshot.
    void Watch(const Bytes& frame) {
        GameStateReader reader(frame);
        reader.SetLength(frame.size());
        reader.ReadByte();
        mode == GameMode::CUP ? reader.ReadShort() : reader.ReadByte();
        while (reader.AvailableBytes() > OnlineSnapshot::PADDING) {
            OnlineSnapshot snapshot;
            snapshot.Read(reader, run.base, Replay::VERSION);
            hasSeenFinish |= snapshot.characterEntityState.logicState == CharacterLogicState::WON;
        }
    }

    // The header is written with the first snapshot of each frame. As the run keeps every third
    // step, a full frame of 20 covers 60 steps. Whoever raises that number has to check that a
    // frame still fits the buffer.
    void Collect(const OnlineSnapshot& snapshot) {
        if (count == 0) {
            writer.Clear();
            writer.Write(frameType);
            mode == GameMode::CUP ? writer.Write(int16_t(playerId)) : writer.Write(uint8_t(playerId));
        }
        snapshot.Write(writer, run.base);
        if (++count == 20) SendFrame();
    }
    void SendFrame() {
        // Taking the count also starts the next frame, because Collect clears the writer when it
        // finds zero. An empty frame is not sent.
        if (std::exchange(count, 0) == 0) return;
        writer.Flush();
        socket.SendBinary(ByteSpan(buffer).first(writer.GetLength()));
    }

    // The message starts as a plain RUN, and cups and team survival replace its type. In the
    // latter the event carries its own id, such as finish7 for player 7, and the time since the
    // rival's run began.
    void Tell() {
        Json message =
            Json::Record({{"type", "RUN"}, {"time", run.time}, {"round", round}, {"runId", "rival"}});
        message.Set("lapTimes", Json::List());
        if (mode == GameMode::CUP)
            message.Set("type", state == "ROUND" ? "CUP_ROUND_RUN" : "CUP_QUALIFICATION_RUN");
        if (mode == GameMode::TEAM_SURVIVAL_RACE) {
            message.Set("type", "GAME_EVENT");
            message.Set("eventType", "FINISH");
            message.Set("eventId", "finish" + std::to_string(playerId));
            message.Set("eventTime", now);
        }
        socket.SendText(message.ToString());
    }

    const HoppedRun& run;
    const GameMode mode;
    const uint8_t frameType;
    const int playerId;
    WebSocket socket;
    bool isRunning = false, hasTold = false;
    int round = -100;
    double now = 0;
    size_t sent = 0;
    int count = 0;
    // The writer fills this buffer, so the buffer has to be declared before it.
    std::array<uint8_t, 8192> buffer{};
    GameStateWriter writer{buffer};
};

}
