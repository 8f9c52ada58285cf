/*
 * Answers requests to check replays, one at a time. StartValidator opens the listener and starts
 * Receive, which loops: it waits for an exchange, has Process fill an Answer, and sends it.
 * Process sorts by target and method and hands replays to Validate, which reads the body, has the
 * level loaded, waits for it frame by frame and then runs the check. Routines give nothing back,
 * so the Answer travels by reference and stays in Receive until it is sent.
 */
#include "src/features/replays/ReplayValidatorController.h"

#include "engine/base/ExceptionText.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "engine/net/NetworkError.h"
#include "engine/platform/Application.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/levels/Run.h"
#include "src/shared/replay/ReplayValidator.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayValidatorController)

namespace {

constexpr const char* JSON = "application/json";

// Where the loader's callback leaves its outcome for the waiting Validate. Both share it, as
// either may be done with it first.
struct LoadedLevel {
    bool hasEnded = false;
    LevelLoaderResult result{};
    std::shared_ptr<LevelData> level;
    std::exception_ptr exception;
};

// Gives a failure the same form as a finished check, so callers read one kind of object.
std::string ErrorJson(std::string error) {
    ReplayValidationResult result;
    result.error = std::move(error);
    return ToJson(result).ToString();
}

}

// --- Life -------------------------------------------------------------------------------------------------

void ReplayValidatorController::StartValidator(uint16_t port) {
    try {
        listener = std::make_unique<HttpListener>(port);
    } catch (const NetworkError&) {
        // Without its port the service has nothing to do, so the program ends.
        Log::Error(Log::CurrentException());
        return Application::Current().Quit();
    }
    Log::Info("replay validator listening on port " + std::to_string(listener->Port()));
    Run(Receive());
}

void ReplayValidatorController::StopValidator() {
    // Makes a second call do nothing: OnDestroy stops again what may have been stopped before.
    if (!listener) return;
    // Comes before the listener goes, since Receive uses it in each round.
    StopRoutines();
    listener = nullptr;
    Log::Info("replay validator stopped");
}

void ReplayValidatorController::OnDestroy() {
    StopValidator();
    Singleton::OnDestroy();
}

// --- Requests ---------------------------------------------------------------------------------------------

Routine ReplayValidatorController::Receive() {
    while (true) {
        const Task<std::shared_ptr<HttpExchange>> next = listener->Accept();
        Until arrived([next] { return next.HasEnded(); });
        co_await std::move(arrived);
        // If waiting for requests fails or is cancelled, nothing else would take them, so the
        // program ends and doesn't idle.
        if (next.State() != TaskState::COMPLETED) {
            next.LogExceptionIfFaulted();
            Application::Current().Quit();
            co_return;
        }
        const std::shared_ptr<HttpExchange> request = *next.Result();
        if (!request->IsAwaited()) continue;  // it has waited too long in line
        // New for each request, so nothing of the last answer is left in it.
        Answer answer;
        co_await Process(*request, answer);
        request->Answer(answer.status, answer.contentType, std::move(answer.body));
    }
}

Routine ReplayValidatorController::Process(const HttpExchange& request, Answer& answer) {
    Log::Info(request.method + " " + request.target);
    if (request.target == "/" && request.method == "GET") {
        // An empty 200 shows a caller that the service is up.
        answer = {.status = 200};
    } else if (request.target == "/validateReplay" && request.method == "POST") {
        // For whatever ends the routine before it has an answer.
        answer = {500, JSON, ErrorJson("the run can't be checked")};
        co_await Validate(request, answer);
    } else {
        // A known target with the wrong method lands here too, such as GET on /validateReplay.
        answer = {.status = 404, .body = "Not Found\n"};
    }
}

Routine ReplayValidatorController::Validate(const HttpExchange& request, Answer& answer) {
    auto refuse = [&answer](const std::string& error) {
        Log::Error(error);
        answer = {500, JSON, ErrorJson(error)};
    };
    // The type has to match exactly: one with a charset after it gets 400.
    if (!request.hasBody || request.contentType != JSON) {
        Log::Info(
            std::string("invalid request hasEntityBody=") + (request.hasBody ? "True" : "False") +
            " contentType=" + request.contentType);
        answer = {400, JSON, "null"};
        co_return;
    }
    // Needs its namespace, because Run alone is the member that starts routines here.
    Brastel::Run run;
    std::shared_ptr<const Bytes> replay;
    // Shared and not local: if the caller gives up, this routine ends before the level has come,
    // and the callback still needs somewhere to write.
    auto loaded = std::make_shared<LoadedLevel>();
    try {
        // Broken JSON or a replay that can't be unpacked throws, and so ends as a 500 with its
        // reason, not as a 400.
        const Json body = Json::Parse(request.Text());
        FromJson(body["run"], run);
        const Bytes packed = FromJson<Bytes>(body["replayData"]);
        // They name files, here and at whoever else knows them.
        if (!Files::IsPlainFileName(run.levelId) || !Files::IsPlainFileName(run.id)) {
            answer = {400, JSON, "null"};
            co_return;
        }
        replay = std::make_shared<const Bytes>(Gzip::Decompress(packed, Replay::LARGEST_FILE));
        Log::Info(
            "validate replay run=" + ToJson(run).ToString() +
            " replayDataSize=" + std::to_string(replay->size()));
        // Its author may have replaced it since, under the same version.
        if (!GetCatalogues().levels.Find(run.levelId)) {
            Files::Delete(LevelDataSerializer::GetDownloadedFilePath(run.levelId, run.levelVersion));
        }
        LevelLoaderController::Instance().LoadLevel(
            run.levelId, run.levelVersion,
            [loaded](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr why) {
                *loaded = {true, result, std::move(level), why};
            });
    } catch (...) {
        refuse(Log::CurrentException());
        co_return;
    }
    // Waits across frames, so that the program goes on while the level loads.
    while (!loaded->hasEnded) {
        if (!request.IsAwaited()) co_return;  // others wait, whose levels may be here
        co_await NextFrame();
    }
    if (!loaded->level) {
        // The exception tells more than the name of the result, so it goes first.
        refuse(loaded->exception ? ExceptionText(loaded->exception) : std::string(EnumName(loaded->result)));
        co_return;
    }
    try {
        // Asks on the way whether the caller still waits. Whatever the result says of the run goes
        // out as 200; 500 is for checks that couldn't be made.
        const auto result = ReplayValidator::Validate(
            loaded->level, "of run " + run.id, replay, run.time, [&] { return request.IsAwaited(); });
        answer = {200, JSON, ToJson(result).ToString()};
        Log::Info("replay validation result=" + answer.body);
    } catch (...) {
        refuse(Log::CurrentException());
    }
}

// --- The program ------------------------------------------------------------------------------------------

void AddValidatorScene(Runtime& runtime, uint16_t port) {
    // The catalogues come first, because Validate looks there to tell the game's own levels from
    // downloaded ones. The view comes before Instance(), as it brings the controller.
    Catalogues catalogues;
    catalogues.Read("data/levels", *Content::Current().Get<std::string>("data/levels"));
    SetCatalogues(std::move(catalogues));
    Content::Current()
        .Get<Template>("views/replay_validator_service")
        ->Instantiate(runtime.AddScene("validator").Root());
    ReplayValidatorController::Instance().StartValidator(port);
}

}
