// Plays runs whose input was written down in advance, and records those of bot runners: accounts whose runs
// fill races without enough players.
//
// It stands beside the game screen, which takes its input from here while an autorun is loaded.
#pragma once

#include <memory>

#include "engine/object/Object.h"
#include "src/shared/records/levels/BotRunUploadData.h"
#include "src/shared/replay/Autorun.h"
#include "src/shared/replay/OnlineSnapshot.h"

namespace Brastel {

class GameScreen;
struct RunData;

class AutorunController final : public Component {
public:
    static constexpr int SNAPSHOT_INTERVAL = 3;  // steps

    // Each starts the level anew.
    void LoadAutorun(std::shared_ptr<Brastel::Autorun> autorun);
    void UnloadAutorun();
    // From the input of a recorded run; null, with a toast, when its replay can't be read.
    std::shared_ptr<Brastel::Autorun> CreateAutorunFromRun(const RunData& run);
    // A less perfect one than the last that was uploaded, for easier bots.
    std::shared_ptr<Brastel::Autorun> GenerateFailedBotRun();

    bool BotRunner() const;  // whether this player records runs for bots here
    void UploadBotRun();

    std::shared_ptr<Brastel::Autorun> Autorun;  // the loaded one
    int AutorunSpeed = 1;                       // steps of the game for one of time
    std::shared_ptr<Brastel::Autorun> AutorunClipboard;

    Brastel::BotRunDifficulty BotRunDifficulty{};
    std::shared_ptr<Brastel::BotRunUploadData> BotRunUploadData;  // finished and not sent yet
    bool BotRunUploading = false;

    // --- What the game screen tells and asks.

    void RunBegins();
    int StepCount() const { return Autorun ? AutorunSpeed : 1; }
    GameInputState NextInput();  // of the step that comes; none after the last one
    void RecordStep(float dt);
    // What has been recorded so far, as a run for bots; null unless the player is a bot runner.
    std::shared_ptr<Brastel::BotRunUploadData> TakeBotRun(std::shared_ptr<LocalRun> run);
    void OfferBotRun(std::shared_ptr<Brastel::BotRunUploadData> botRun);
    void ResetState();

    Ref<GameScreen> gameScreen;

private:
    void StartBotRunRecording();
    void RecordBotRunSnapshot();

    size_t autorunIndex = 0;   // the step of the autorun,
    int32_t autorunFrame = 0;  // and how much of it is over

    Bytes botRunBuffer;
    GameStateWriter botRunWriter;
    OnlineSnapshot snapshot;  // its time: seconds of play since the recording began
    int botRunInterval = 0;
    bool isRecording = false;

    std::shared_ptr<Brastel::BotRunUploadData> ReferenceBotRunUploadData;  // the last that was uploaded
    std::shared_ptr<Brastel::Autorun> ReferenceAutorun;                    // its input
};
DESCRIBE(AutorunController, gameScreen)

}
