/*
 * Works off, in order, the changes that wait for one reader, as far as he can follow them; the
 * rest waits for the next MarkSeen and Update.
 */
#include "engine/input/TouchList.h"

#include <algorithm>

namespace Brastel {

namespace {

bool HasEnded(TouchPhase phase) { return phase == TouchPhase::ENDED || phase == TouchPhase::CANCELLED; }

}

void TouchList::MarkSeen() {
    std::erase_if(listed, [](const Touch& touch) { return HasEnded(touch.phase); });
    for (Touch& touch : listed) touch.phase = TouchPhase::STATIONARY;
}

void TouchList::Update() {
    size_t kept = 0;
    for (size_t n = 0; n < waiting.size(); ++n) {
        const Touch change = waiting[n];
        auto isSameFinger = [&](const Touch& touch) { return touch.finger == change.finger; };
        // Until the reader has seen a finger come or go, whatever it did next must wait.
        bool mustWait = std::ranges::any_of(std::span(waiting).first(kept), isSameFinger);
        auto found = std::ranges::find_if(listed, isSameFinger);
        if (found != listed.end()) {
            bool isNew = found->phase == TouchPhase::BEGAN;
            // If BEGAN and ENDED come together, the second waits until MarkSeen has made the first
            // STATIONARY. A move of a new finger only shifts its position, so BEGAN can still be
            // read.
            mustWait |= HasEnded(found->phase) || (isNew && HasEnded(change.phase));
            if (!mustWait) {
                found->position = change.position;
                if (!isNew) found->phase = change.phase;
            }
        } else if (!mustWait && change.phase == TouchPhase::BEGAN) {
            listed.push_back(change);
        }
        // kept never passes n, so this overwrites only changes already dealt with.
        if (mustWait) waiting[kept++] = change;
    }
    waiting.resize(kept);
}

}
