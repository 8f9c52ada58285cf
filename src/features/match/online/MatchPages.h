// The pages that lie over a game: standings, results, runs to watch. They come and go with its stages.
#pragma once

#include "src/features/match/online/MatchDialogs.h"

namespace Brastel {

// All of them, but the display that belongs to the running game, and any question that was asked over it.
void CloseMatchPages();

// Unless it is open already.
template <class T>
void OpenMatchPage() {
    if (!Dialogs::FindOpen<T>()) Dialogs::Get<T>().Open();
}

}
