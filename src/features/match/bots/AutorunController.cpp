/*
 * Feeds written-down input to the game and records bot runs for upload. RunBegins rewinds the
 * autorun and, for a bot runner in practice, starts a recording; NextInput then gives the input
 * for a step, and RecordStep adds a snapshot at intervals. TakeBotRun ends the recording and packs
 * it, OfferBotRun keeps it, and UploadBotRun sends it. A successful upload made without an autorun
 * loaded becomes the reference from which GenerateFailedBotRun makes its variants.
 */
#include "src/features/match/bots/AutorunController.h"

#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "src/client/backend/calls/RunService.h"
#include "src/client/local/LocalAutorunList.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/ReplayGhost.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/ServerConstants.h"
#include "src/shared/records/players/User.h"
#include "src/shared/replay/BaseGameStates.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplaySnapshot.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(AutorunController)

namespace {

void Tell(const std::string& text) { ToastController::Instance().Show(text); }

// Texts of these tools are in English only: no player sees them.
void TellFailure(const char* text) {
    // Must be called from within a catch block, since the exception is taken from the one being
    // handled.
    Log::Error(Log::CurrentException());
    ToastController::Instance().Show(text, std::current_exception());
}

// Files the autorun under its levelId, which must be set by then. The list and the caller share
// the same object.
std::shared_ptr<Autorun> Keep(std::shared_ptr<Autorun> autorun) {
    LocalAutorunList& list = LocalData::Instance().GetLocalAutorunList(autorun->levelId);
    list.autoruns.push_back(autorun);
    list.Save();
    return autorun;
}

}

// --- Autoruns ---------------------------------------------------------------------------------------------

void AutorunController::LoadAutorun(std::shared_ptr<Brastel::Autorun> autorun) {
    // Replaced before the restart, so that the new run takes its input from these steps.
    Autorun = std::move(autorun);
    gameScreen->Restart();
}

void AutorunController::UnloadAutorun() {
    Autorun = nullptr;
    gameScreen->Restart();
}

GameInputState AutorunController::NextInput() {
    const std::vector<AutorunStep>& steps = Autorun->steps;
    // With steps of 2 and 1 frames, the calls give the first, the first, the second, and from then
    // on an empty input. A step with no frames, or fewer than none, is passed over.
    for (; autorunIndex < steps.size(); ++autorunIndex, autorunFrame = 0) {
        if (autorunFrame++ < steps[autorunIndex].frames) return steps[autorunIndex].inputState;
    }
    return {};
}

// Only the button counts; frames with the same one are one step.
std::shared_ptr<Autorun> AutorunController::CreateAutorunFromRun(const RunData& run) {
    try {
        const Game& game = *gameScreen->game;
        const BaseGameStates bases(game);
        Replay replay(*gameScreen->game);
        replay.Open(run.replayPath, ReplayDataOf(run));
        auto made = std::make_shared<Brastel::Autorun>();
        made->levelId = gameScreen->LevelData->id;
        made->levelVersion = gameScreen->LevelData->version;
        made->name = "Loaded-" + std::to_string(run.time);
        ReplaySnapshot frame;
        replay.ReadFrame(frame, bases.For(replay));  // before the first step
        while (!replay.IsEnded()) {
            replay.ReadFrame(frame, bases.For(replay));
            // Button states up, up, down, down, up make three steps, as only neighbours are
            // joined.
            if (!made->steps.empty() && made->steps.back().inputState.jump == frame.inputState.jump) {
                ++made->steps.back().frames;
            } else {
                made->steps.emplace_back().inputState.jump = frame.inputState.jump;
            }
        }
        return Keep(made);
    } catch (...) {
        TellFailure("Could not load autorun");
        return nullptr;
    }
}

std::shared_ptr<Autorun> AutorunController::GenerateFailedBotRun() {
    if (!ReferenceBotRunUploadData) {
        Tell("You need to upload a bot run to use as reference");
        return nullptr;
    }
    // Made from the replay when first needed and kept for further variants; a new upload drops it.
    // If it can't be made, the toast has already been shown.
    if (!ReferenceAutorun) {
        ReferenceAutorun =
            CreateAutorunFromRun(RunData(*ReferenceBotRunUploadData->localRun, *Session().User));
    }
    if (!ReferenceAutorun) return nullptr;
    auto variant = std::make_shared<Brastel::Autorun>();
    variant->levelId = ReferenceAutorun->levelId;
    variant->levelVersion = ReferenceAutorun->levelVersion;
    variant->name = ReferenceAutorun->name + "-variant";
    variant->steps = ReferenceAutorun->steps;
    for (AutorunStep& step : variant->steps) {
        // About one step in four becomes a little longer or shorter, which also shifts everything
        // after it. A step of 1 frame changed by -2 ends at -1, and NextInput skips it.
        if (Random::Float(0, 1) < 0.25f) step.frames += Random::Int(-3, 3);
    }
    return Keep(variant);
}

// --- Runs for bots ----------------------------------------------------------------------------------------

bool AutorunController::BotRunner() const {
    return Session().User->botRunner && Context::Instance()->origin != ContextOrigin::EDITOR;
}

void AutorunController::RunBegins() {
    autorunIndex = 0;
    autorunFrame = 0;
    // The index and frame above are reset for any run, but a recording begins in practice alone.
    if (BotRunner() && Context::Instance()->origin == ContextOrigin::PRACTICE) StartBotRunRecording();
}

void AutorunController::StartBotRunRecording() {
    // Brought to full size before the writer gets it, as the writer fills this memory directly and
    // resizing could move it.
    botRunBuffer.resize(size_t(Session().ServerConstants->maxReplaySize));
    botRunWriter.SetBuffer(botRunBuffer);
    OnlineSnapshot::WriteHead(botRunWriter);
    snapshot.time = 0;
    // One short of the interval, so the very first step is recorded, and after it every third:
    // steps 1, 4, 7.
    botRunInterval = SNAPSHOT_INTERVAL - 1;
    isRecording = true;
}

void AutorunController::RecordStep(float dt) {
    if (!isRecording) return;
    // Added for steps without a snapshot too, so the time stays that of the whole run.
    snapshot.time += double(dt);
    if (++botRunInterval < SNAPSHOT_INTERVAL) return;
    botRunInterval = 0;
    RecordBotRunSnapshot();
}

void AutorunController::RecordBotRunSnapshot() {
    if (!gameScreen->Character) return;
    try {
        snapshot.gameLogicState = gameScreen->game->logicState;
        gameScreen->Character->SaveState(snapshot.characterEntityState);
        snapshot.Write(botRunWriter, *gameScreen->BaseCharacterState);
    } catch (...) {
        // TakeBotRun then returns null, so a recording that was cut short is never offered.
        isRecording = false;  // it is of no use without its end
        TellFailure("The bot run is too long");
    }
}

std::shared_ptr<BotRunUploadData> AutorunController::TakeBotRun(std::shared_ptr<LocalRun> run) {
    // Ends the recording as it is taken; a second call gives null until another one has begun.
    if (!std::exchange(isRecording, false)) return nullptr;
    // Comes before GetLength, so that the end of the data is counted as well.
    botRunWriter.Flush();
    auto taken = std::make_shared<Brastel::BotRunUploadData>();
    taken->localRun = std::move(run);
    taken->duration = snapshot.time;
    taken->difficulty = BotRunDifficulty;
    // Copies the written part alone. The large buffer stays here for the next recording.
    taken->characterReplayData.assign(
        botRunBuffer.begin(), botRunBuffer.begin() + ptrdiff_t(botRunWriter.GetLength()));
    return taken;
}

void AutorunController::OfferBotRun(std::shared_ptr<Brastel::BotRunUploadData> botRun) {
    BotRunUploadData = std::move(botRun);
}

void AutorunController::UploadBotRun() {
    if (!BotRunUploadData) return Tell("There is no bot run data");
    if (BotRunUploading) return Tell("A bot run is already uploading");
    // Held by the callback as well, since BotRunUploadData may be replaced or cleared before the
    // answer comes.
    const std::shared_ptr<Brastel::BotRunUploadData> sent = BotRunUploadData;
    const LocalRun& run = *sent->localRun;
    if (run.replayPath.empty()) return Tell("The replay file was not found");
    Bytes replay;
    // Reading and packing come before the uploading flag is set, so a failure here doesn't block
    // the next try.
    try {
        const Bytes file = Files::Read(run.replayPath);
        replay = Gzip::Compress(file);
        Log::Info(
            "uploading bot run " + run.id + " uncompressed=" + std::to_string(file.size()) +
            " compressed=" + std::to_string(replay.size()) +
            " ratio=" + std::to_string(double(replay.size()) / double(std::max<size_t>(file.size(), 1))));
    } catch (...) {
        return TellFailure("There has been an error uploading the bot run");
    }
    BotRunUploading = true;
    RunService::AddBotRun(
        run.id, run.levelId, run.levelVersion, sent->duration, sent->difficulty, run.time, run.lapTimes,
        replay, sent->characterReplayData, [self = Ref(this), sent](RunServiceResult result) {
            // The component may be gone when the answer arrives.
            if (!self) return;
            self->BotRunUploading = false;
            if (result != RunServiceResult::SUCCESS) {
                const std::string name(EnumName(result));
                Log::Info("bot run upload failed result=" + name);
                return ToastController::Instance().Show(
                    "There has been an error uploading the bot run", name);
            }
            Log::Info("bot run upload success");
            Tell(Localization::Get("done"));
            // A run offered during the upload is a different object and stays, waiting to be sent.
            if (self->BotRunUploadData == sent) self->BotRunUploadData = nullptr;
            // While an autorun is loaded the reference stays as it was, so variants aren't built
            // on the upload of another variant.
            if (self->Autorun) return;
            self->ReferenceBotRunUploadData = sent;
            // It belonged to the previous reference; GenerateFailedBotRun makes it anew from this
            // one.
            self->ReferenceAutorun = nullptr;
        });
}

void AutorunController::ResetState() {
    isRecording = BotRunUploading = false;
    Autorun = ReferenceAutorun = nullptr;
    BotRunUploadData = ReferenceBotRunUploadData = nullptr;
}

}
