/*
 * Keeps sleeping routines in a list and, when a turn ends, resumes those that already lay there
 * when it began and whose awaited routine, if they have one, has ended.
 */
#include "engine/object/Sleepers.h"

#include "engine/object/RoutineState.h"

namespace Brastel {

void Sleepers::Add(RoutineState& routine, const RoutineHandle* awaited) {
    sleepers.push_back({RoutineHandle(&routine), ++routine.sleep, awaited});
}

void Sleepers::Clear() {
    sleepers.clear();
    due.reset();
}

void Sleepers::BeginTurn() {
    if (!due) due = sleepers.size();
}

void Sleepers::EndTurn() {
    // Resumed routines may lie down again, which must not grow the list being walked.
    turn.swap(sleepers);
    for (size_t n = 0; n < turn.size(); ++n) {
        Sleeper& sleeper = turn[n];
        RoutineState& routine = RoutineState::Of(sleeper.routine);
        if (!routine.coroutine || routine.sleep != sleeper.sleep) continue;  // it was stopped
        if (n < due && (!sleeper.awaited || sleeper.awaited->HasEnded())) {
            routine.Resume();
        } else {
            sleepers.push_back(std::move(sleeper));
        }
    }
    turn.clear();
    due.reset();
}

}
