// One run that this device has recorded.
#pragma once

#include <memory>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Describe.h"
#include "engine/files/Bytes.h"
#include "src/shared/level/LapTimes.h"

namespace Brastel {

enum class LocalRunUploadState { PENDING, FAILED, SKIPPED, SUCCESS = 4 };
DESCRIBE_ENUM(LocalRunUploadState, PENDING, FAILED, SKIPPED, SUCCESS)

struct LocalRun {
    std::string id;  // also names the replay file
    std::string levelId;
    int levelVersion = 0;
    int64_t time = 0;  // milliseconds
    LapTimes lapTimes;
    DateTime date = DateTime::Now();
    std::string raceId;              // the race or team race that it was made in,
    std::string teamSurvivalRaceId;  // or the survival race
    std::string replayPath;
    LocalRunUploadState uploadState{};
    std::string courseHash;                      // of a test run: the level as it was, see CourseHash.h
    std::shared_ptr<const Bytes> unsavedReplay;  // where its file couldn't be written: it can still be sent

    LocalRun();  // with a new id
};
DESCRIBE(
    LocalRun, id, levelId, levelVersion, time, lapTimes, date, raceId, teamSurvivalRaceId, replayPath,
    uploadState, courseHash)

// A row of the run browser.
struct LocalRunItemData {
    std::shared_ptr<LocalRun> localRun;
    bool unfinished = false;  // given up before the finish
};

}
