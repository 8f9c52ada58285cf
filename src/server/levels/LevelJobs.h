// What happens to levels and events by itself: the level of the day, hot levels, the calendar.
#pragma once

#include "engine/data/DateTime.h"

namespace Brastel {

class Server;
struct StoredLevel;

void StartLevelJobs(Server& server);

// The first submission in line, else the most liked level that never was one, else none.
void FeatureDailyLevel(Server& server);
// After a clock that was ahead by mistake: levels of days to come are in line again, and today's is back.
void ReturnToToday(Server& server);

// Likes count less with every hour.
double GetHotScore(int likes, DateTime creationDate, DateTime now);

}
