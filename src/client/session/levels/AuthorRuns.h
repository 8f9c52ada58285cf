// The run with which the author of an own level sets its time. It stands among the level's editor runs.
//
// It counts for the level on which it was made. Once that has changed, it is outdated: nobody could reach its
// time, so the next test run takes its place, and no upload goes out with it.
#pragma once

#include <memory>
#include <string>

namespace Brastel {

struct LevelData;
struct LevelTimes;
struct LocalLevel;
struct LocalRun;

namespace AuthorRuns {

std::shared_ptr<LocalRun> Find(const LocalLevel& level);                  // null when there is none
bool IsOutdated(const LocalLevel& level, const std::string& courseHash);  // that of the level as it is now
// Whether others can't watch it though the level lets them: nothing was recorded when it was made.
bool IsUnrecorded(const LocalLevel& level, const LevelData& data);
// Also its time, and the medals' times where they were made from that of the last one. Null: none, neither
// are there medals then, until the next one.
void Set(LocalLevel& level, const LocalRun* run);
void SetMedalTimes(LevelTimes& level);  // from the author's one

// Runs of earlier versions of the program tell in another way on what they were made, which is recognised
// while the level is still as it was. The oldest ones don't tell: the author's one is taken to belong to the
// level as it is when it is opened, so that nobody loses one.
void Adopt(const LocalLevel& level, const LevelData& data);

}
}
