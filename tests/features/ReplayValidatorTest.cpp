// The service that checks runs, asked over HTTP like any other program would.
#include "src/features/replays/ReplayValidatorController.h"

#include "engine/content/Content.h"
#include "engine/files/Base64.h"
#include "engine/files/Gzip.h"
#include "engine/net/HttpCall.h"
#include "engine/net/HttpListener.h"
#include "src/client/backend/ServerAddress.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"
#include "tests/TemporaryFolders.h"
#include "tests/engine/net/NetFixture.h"

namespace Brastel {

// Starts the service that checks runs on a free port and talks to it over HTTP, so routing,
// parsing, unpacking and the check itself are covered together. Request() builds the JSON around a
// packed replay, To() addresses it, and Ask() sends it and returns status and body as one text to
// compare. The fields are set in the order they stand: the temporary folders exist before the
// service starts, and the level is read from the catalogues after that. The destructor empties the
// catalogues, so the reference to the level must not be used beyond it.
class ReplayValidatorTest : public NetFixture {
protected:
    ReplayValidatorTest() {
        replay = *Content::Current().Get<Bytes>(ReplayFolders::GetStockFilePath(level.id, 1, level.group));
    }
    ~ReplayValidatorTest() override { SetCatalogues({}); }

    // On a port that nobody else has.
    static ReplayValidatorController& Start(Runtime& runtime) {
        // Port 0 leaves the choice to the system, so To() has to ask the controller which number
        // it got.
        AddValidatorScene(runtime, 0);
        return ReplayValidatorController::Instance();
    }
    // Encodes the bytes as they are and doesn't compress them. Callers do that themselves, which
    // lets a test send a replay that isn't packed.
    std::string Request(const Bytes& packed, const std::string& runId = "run 5") const {
        const Json run = Json::Record(
            {{"id", runId},
             {"levelId", level.id},
             {"levelVersion", 1},
             {"time", level.authorTime},
             {"user", Json::Record({{"displayName", "Ada"}})}});
        return Json::Record({{"run", run}, {"replayData", ToBase64(packed)}}).ToString();
    }
    // An empty body is not the same as none: it is still sent as a body, and the table of cases
    // below relies on the difference.
    HttpRequest To(
        const std::string& path, std::optional<std::string> body,
        const std::string& contentType = "application/json") const {
        return {
            .url = "http://localhost:" + std::to_string(controller.Port()) + path,
            .headers = {{"Content-Type", contentType}},
            .body = std::move(body)};
    }
    // The status and the body. Without a body it is a GET.
    std::string Ask(
        const std::string& path, std::optional<std::string> body = {},
        const std::string& contentType = "application/json") {
        HttpCall call(To(path, std::move(body), contentType));
        // Caller and service share one process, so the frames must go on while the call is open;
        // simply blocking here would hold up the answer too.
        RunUntil([&] { return call.HasEnded(); });
        return std::to_string(call.Status()) + " " + std::string(call.Text());
    }

    TemporaryFolders folders;
    ReplayValidatorController& controller = Start(runtime);
    const StockLevel& level = GetCatalogues().levels.tutorialLevels.front();
    Bytes replay;
};

TEST_F(ReplayValidatorTest, TellsHonestRunsFromOthers) {
    const std::string time = std::to_string(level.authorTime);
    // Compares the full text, including the order of the fields, since other programs read it.
    EXPECT_EQ(
        Ask("/validateReplay", Request(Gzip::Compress(replay))),
        R"(200 {"error":null,"replayEndedBeforeFinish":false,"differences":0,"time":)" + time + "}");

    // Half a replay opens but can't be played to its finish, while 20 bytes can't be opened at
    // all. Both answers have status 200: the run was judged, and the error is the verdict.
    Bytes cut = replay;
    cut.resize(cut.size() / 2);
    EXPECT_THAT(
        Ask("/validateReplay", Request(Gzip::Compress(cut))),
        testing::StartsWith(R"(200 {"error":"Replay validation error: state is disabled")"));
    cut.resize(20);
    EXPECT_THAT(
        Ask("/validateReplay", Request(Gzip::Compress(cut))),
        testing::StartsWith(R"(200 {"error":"Replay validation error: could not open replay")"));
}

TEST_F(ReplayValidatorTest, AnswersWhateverIsAsked) {
    const std::string good = Request(Gzip::Compress(replay));
    std::string unknownLevel = good;
    // Exchanges the id inside the finished text, so the request differs from the good one in
    // nothing else.
    unknownLevel.replace(good.find(level.id), level.id.size(), "nowhere");
    // 404 stands for a path or method that isn't offered, and a query makes the path a different
    // one. 400 is for requests turned down early: the run id with a path in it gets 400 though its
    // replay isn't packed, which alone would give 500. 500 is for what fails during the work, such
    // as a replay one byte over the limit once unpacked.
    const struct {
        std::string path;
        std::optional<std::string> body;
        std::string contentType, answer;
    } CASES[]{
        {"/", {}, "", "200 "},
        {"/", "", "application/json", "404 Not Found\n"},
        {"/validateReplay", {}, "", "404 Not Found\n"},
        {"/validateReplay?really", good, "application/json", "404 Not Found\n"},
        {"/validateReplay", good, "application/json; charset=utf-8", "400 null"},
        {"/validateReplay", "", "application/json", "400 null"},
        {"/validateReplay", Request(replay, "../run"), "application/json", "400 null"},
        {"/validateReplay", "{", "application/json", "500 {\"error\":\""},
        {"/validateReplay", R"({"run": {}})", "application/json", "500 {\"error\":\""},
        {"/validateReplay", Request(replay), "application/json", "500 {\"error\":\""},
        {"/validateReplay", unknownLevel, "application/json", "500 {\"error\":\""},
        {"/validateReplay", Request(Gzip::Compress(Bytes(Replay::LARGEST_FILE + 1))), "application/json",
         "500 {\"error\":\""},
    };
    for (const auto& [path, body, contentType, answer] : CASES) {
        EXPECT_THAT(Ask(path, body, contentType), testing::StartsWith(answer)) << path << contentType;
    }
}

// Its server may be at an address where nobody answers any more.
TEST_F(ReplayValidatorTest, ALevelThatDoesNotComeKeepsNobodyElse) {
    const std::string good = Request(Gzip::Compress(replay));
    std::string elsewhere = good;
    elsewhere.replace(good.find(level.id), level.id.size(), "elsewhere");
    HttpListener silent(0);
    // Accepts the connection but sends nothing, so a download from here stays open.
    const Task<std::shared_ptr<HttpExchange>> download = silent.Accept();
    SetServer("http://127.0.0.1:" + std::to_string(silent.Port()));
    auto call = std::make_unique<HttpCall>(To("/validateReplay", elsewhere));
    // The next request must come while the download is under way, so the test waits until it has
    // reached the silent listener.
    RunUntil([&] { return download.HasEnded(); });
    // Drops the caller, but the service may still be waiting for the level.
    call = nullptr;
    const double start = GetClock().realTime;
    EXPECT_THAT(Ask("/validateReplay", good), testing::StartsWith("200 "));
    // Well below what waiting for the silent server would take, so the good request must have been
    // served beside it.
    EXPECT_LT(GetClock().realTime - start, 5);
    SetServer("");
}

}
