// Plays runs whose input was written down in advance, and records those of bot runners: accounts whose runs
// fill races without enough players.
//
// It stands beside the game screen, which takes its input from here while an autorun is loaded.
#pragma once

#include <memory>

#include "engine/object/Object.h"
#include "src/shared/records/BotRunUploadData.h"
#include "src/shared/replay/Autorun.h"

namespace Brastel {

class GameScreen;
struct RunData;

class AutorunController final : public Component {
public:
    // Each starts the level anew.
    void LoadAutorun(std::shared_ptr<Brastel::Autorun> autorun);
    void UnloadAutorun();
    // From the input of a recorded run; none, with a toast, when its replay can't be read.
    std::shared_ptr<Brastel::Autorun> CreateAutorunFromRun(const RunData& run);

    bool BotRunner() const;  // whether this player records runs for bots here
    void UploadBotRun();

    std::shared_ptr<Brastel::Autorun> Autorun;  // the loaded one
    int AutorunSpeed = 1;                       // steps of the game for one of time
    std::shared_ptr<Brastel::Autorun> AutorunClipboard;

    Brastel::BotRunDifficulty BotRunDifficulty{};
    std::shared_ptr<Brastel::BotRunUploadData> BotRunUploadData;  // finished and not sent yet
    bool BotRunUploading = false;

    Ref<GameScreen> gameScreen;
};
DESCRIBE(AutorunController, gameScreen)

}
