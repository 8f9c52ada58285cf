// The run of a bot runner, to be stored for races without enough players.
#pragma once

#include <memory>

#include "engine/data/DateTime.h"
#include "engine/files/Bytes.h"
#include "src/shared/records/levels/LocalRun.h"
#include "src/shared/records/levels/Run.h"

namespace Brastel {

struct BotRunUploadData {
    std::shared_ptr<LocalRun> localRun;
    double duration = 0;  // seconds, countdown included
    BotRunDifficulty difficulty{};
    DateTime date = DateTime::Now();
    Bytes characterReplayData;  // as races send it (OnlineSnapshot.h)
};

}
