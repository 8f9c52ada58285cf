// Where players practise, by what a game was opened from.
#pragma once

namespace Brastel {

enum class ContextOrigin;

namespace PracticePlaces {

bool IsPractice(ContextOrigin origin);
ContextOrigin GetReplayOrigin(ContextOrigin origin);  // of a replay that is opened from such a game

}
}
