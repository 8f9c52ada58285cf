// Whoever is taken out of a running race is asked first, as it may cost trophies.
#pragma once

#include <functional>

namespace Brastel {

void AskToLeaveRace(std::function<void()> leave);  // called at once when there is no race to leave

// The key of the question. Who has a time loses nothing by leaving.
const char* GetLeaveRaceQuestion();

}
