/*
 * Replays a recorded run over connections that the server treats as clients. Each Step happens on
 * the server: the clock moves on, what is due is done, then Advance connects members who are
 * absent and steps their rivals. The records that reach SendText start or stop an attempt; while
 * one goes on, the rival sends the snapshots that have come due and reports its finish as text.
 * Without a match the rivals are dropped and the queue is followed instead.
 */
#include "tools/look/Rivals.h"

#include <algorithm>

#include "engine/content/ContentFiles.h"
#include "src/server/events/Events.h"
#include "src/server/levels/Runs.h"
#include "src/server/match/Matches.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tools/look/People.h"

namespace Brastel {

namespace {

constexpr double BETWEEN_RUNS = 2;  // seconds
constexpr size_t SNAPSHOTS_IN_FRAME = 10;

struct TimedBytes {
    double time = 0;
    Bytes bytes;  // of the snapshot
};

// Cuts the stream at the reader's positions before and after each snapshot, so the bytes can go
// out later just as they were recorded; only the time is taken from the decoded snapshot.
std::vector<TimedBytes> ReadMoments(const RecordedRun& run) {
    const Bytes stream = run.ToStream();
    Bytes words = stream;
    // The reader gets whole words of four bytes, so 13 become 16, while the loop below still
    // measures against the unpadded stream.
    words.resize((words.size() + 3) / 4 * 4);
    GameStateReader reader(words);
    reader.SetLength(words.size());
    OnlineSnapshot::ReadHead(reader);
    std::vector<TimedBytes> moments;
    OnlineSnapshot snapshot;
    while (stream.size() > reader.GetPosition() + OnlineSnapshot::PADDING) {
        const auto start = ptrdiff_t(reader.GetPosition());
        snapshot.Read(reader, {}, Replay::VERSION);
        moments.push_back(
            {snapshot.time, Bytes(stream.begin() + start, stream.begin() + ptrdiff_t(reader.GetPosition()))});
    }
    return moments;
}

struct FrameKind {
    std::string_view update;  // the message with the record, without its end
    std::string_view record;
    uint8_t type;
};
constexpr FrameKind FRAME_KINDS[] = {{"PRACTICE", "practice", 7}, {"RACE", "race", 0},
                                     {"TEAM_RACE", "race", 9},    {"TEAM_SURVIVAL_RACE", "race", 3},
                                     {"ROUNDS_RACE", "race", 8},  {"CUP", "cup", 2}};

}

// What the server has of a client: hears the record of the match, and runs whenever runs count.
class Rival final : public Connection {
public:
    Rival(int playerId, bool isWatching, std::shared_ptr<const RecordedRun> run, double pace)
        : playerId(playerId), isWatching(isWatching), run(std::move(run)), pace(pace) {}

    using Connection::SendBinary;
    using Connection::SendText;
    // Decides from the record whether a run counts now. A record without a state is taken as
    // running, one without a round as round 0, and messages that don't end in _UPDATE change
    // nothing.
    void SendText(std::shared_ptr<const std::string> text) override {
        const Json message = Json::Parse(*text);
        std::string_view type = message["type"].ToText();
        if (!type.ends_with("_UPDATE")) return;
        type.remove_suffix(7);
        kind = FindBy(FRAME_KINDS, &FrameKind::update, type);
        const Json& record = message[kind->record];
        const Json* state = record.Find("state");
        const std::string now = state ? state->ToText() : "RUNNING";
        const int nextRound = record.Find("round") ? record["round"].ToInt32() : 0;
        const bool counts = !isWatching && (now == "RUNNING" || now == "ROUND" || now == "QUALIFICATION") &&
                            !(record.Find("eliminated") && record["eliminated"].ToBool());
        // A new round starts a new attempt even while the last one still goes on, and at the first
        // pace again.
        if (counts && (!isRunning || nextRound != round)) Begin(pace);
        isRunning = counts;
        round = nextRound;
        isRound = now == "ROUND";
    }
    void SendBinary(std::shared_ptr<const Bytes>) override {}
    // onClosed is emptied before it is called, so a second Close does nothing and Step stands
    // still from then on.
    void Close(uint16_t) override {
        if (onClosed) std::exchange(onClosed, nullptr)();
    }

    void Step(double seconds) {
        // isRunning is set only after kind and attempt are, so both can be used below.
        if (!isRunning || !onClosed) return;
        passed += seconds;
        // Times count from the first moment, which therefore goes out at once; a long step sends
        // all that have come due.
        while (sent < moments.size() && moments[sent].time - moments.front().time <= passed) {
            if (count == 0) {
                frame = {kind->type, uint8_t(playerId)};
                if (kind->update == "CUP") frame.push_back(0);
            }
            const Bytes& bytes = moments[sent++].bytes;
            frame.insert(frame.end(), bytes.begin(), bytes.end());
            // The last moments go out even if they don't fill a frame: 25 make frames of 10, 10
            // and 5.
            if (++count == SNAPSHOTS_IN_FRAME || sent == moments.size()) SendFrame();
        }
        if (!hasTold && passed >= attempt->GetFinishSeconds()) Tell();
        const bool hasOneRun = kind->update == "TEAM_SURVIVAL_RACE" || kind->update == "ROUNDS_RACE";
        // The next attempt is 2% quicker: 1.14 is followed by about 1.117. Begin slows the
        // recorded run itself, not the last attempt, so the pace stays relative to the author's.
        if (hasTold && !hasOneRun && passed > attempt->GetSeconds() + BETWEEN_RUNS) Begin(lastPace * 0.98);
    }

private:
    // The server takes ten in a second.
    void SendFrame() {
        count = 0;
        frame.resize((frame.size() + 3) / 4 * 4);
        if (onBinary) onBinary(frame);
    }

    void Begin(double nextPace) {
        lastPace = nextPace;
        attempt = run->Slowed(nextPace);
        moments = ReadMoments(*attempt);
        passed = 0;
        // With count at 0 the next Step opens a new frame, so snapshots left over from an
        // interrupted attempt aren't sent.
        sent = count = 0;
        hasTold = false;
    }

    void Tell() {
        hasTold = true;
        Json message =
            Json::Record({{"type", "RUN"}, {"time", attempt->time}, {"round", round}, {"runId", "rival"}});
        Json laps = Json::List();
        for (const int64_t time : attempt->lapTimes) laps.Add(time);
        message.Set("lapTimes", std::move(laps));
        if (kind->update == "CUP") message.Set("type", isRound ? "CUP_ROUND_RUN" : "CUP_QUALIFICATION_RUN");
        if (kind->update == "TEAM_SURVIVAL_RACE") {
            message.Set("type", "GAME_EVENT");
            message.Set("eventType", "FINISH");
            message.Set("eventId", "finish" + std::to_string(playerId));
            message.Set("eventTime", passed);
        }
        if (onText) onText(message.ToString());
    }

    const int playerId;
    const bool isWatching;
    const std::shared_ptr<const RecordedRun> run;
    const double pace;  // the author's time, so many times

    const FrameKind* kind = nullptr;
    bool isRunning = false, isRound = false, hasTold = false;
    int round = -100;
    std::optional<RecordedRun> attempt;
    double lastPace = 1, passed = 0;
    std::vector<TimedBytes> moments;
    size_t sent = 0;
    Bytes frame;  // and how many snapshots are in it
    size_t count = 0;
};

namespace {

// A level in the catalogues has its run in the content, any other in the server's store; null if
// there is no run. The time in milliseconds comes from the finish, so 20.5 seconds give 20500, but
// a catalogue level gets its author's times instead.
std::shared_ptr<const RecordedRun> FindRun(Server& own, const std::string& levelId, int version) {
    const StockLevel* level = GetCatalogues().levels.Find(levelId);
    const std::optional<Bytes> stream =
        level ? ReadContentFile("bytes", ReplayFolders::GetStockRunFilePath(levelId, version, level->group))
              : own.store.FindFile(RecordedRunFile(levelId));
    if (!stream) return nullptr;
    auto run = std::make_shared<RecordedRun>(*stream);
    run->time = int64_t(run->GetFinishSeconds() * 1000);
    if (level) run->time = level->authorTime, run->lapTimes = level->authorLapTimes;
    return run;
}

}

Rivals::Rivals(ServerThread& server, std::string player) : server(server), player(std::move(player)) {}
Rivals::~Rivals() = default;

void Rivals::Step(double seconds) {
    server.Run([&](Server& own) {
        own.clock.Turn(TimeSpan::FromSeconds(seconds));
        own.schedule.RunDue();
        Advance(own, seconds);
    });
}

void Rivals::Advance(Server& own, double seconds) {
    Match* match = own.matches->FindNewest(player);
    if (!match || match->IsGone()) {
        rivals.clear();
        return FollowIntoQueue(own, player);
    }
    FollowIntoCup(own, player, match->id);
    const auto [levelId, version] = match->GetLevel();
    std::shared_ptr<const RecordedRun> run;
    int number = 0;
    for (const MatchMember& member : match->GetMembers()) {
        // Counts members who are passed over too: the second in the list gets 1.02 + 0.12 = 1.14,
        // which turns an author's time of 20 seconds into 22.8.
        ++number;
        if (member.player.id == player || member.run || member.hasCome || member.token.empty()) continue;
        if (!run) run = FindRun(own, levelId, version);
        if (!run) return;
        auto rival =
            std::make_shared<Rival>(member.player.playerId, member.spectator, run, 1.02 + 0.06 * number);
        rivals[member.token] = rival;
        own.matches->Connect(rival, member.token);
    }
    for (const auto& [token, rival] : rivals) rival->Step(seconds);
}

// Of several with the same name, the first who is connected is cut. False if there is no match or
// nobody connected fits.
bool Rivals::Cut(const std::string& name) {
    bool isFound = false;
    server.Run([&](Server& own) {
        Match* match = own.matches->FindNewest(player);
        if (!match) return;
        for (const MatchMember& member : match->GetMembers()) {
            const bool isMeant =
                name == "me" ? member.player.id == player : member.player.displayName == name;
            if (!isMeant || !member.connection) continue;
            isFound = true;
            // Held here so that the connection outlives its Close even if the member lets go of
            // it.
            const std::shared_ptr<Connection> connection = member.connection;
            connection->Close();
            return;
        }
    });
    return isFound;
}

}
