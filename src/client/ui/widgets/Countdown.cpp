/*
 * Keeps a label at the time left until a date. Show attaches the component and writes the first
 * text; Update then rewrites it every half second and calls `whenOver` once the due date has
 * passed.
 */
#include "src/client/ui/widgets/Countdown.h"

#include <algorithm>
#include <utility>

#include "engine/object/Runtime.h"
#include "src/client/backend/ServerTime.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(Countdown)

static constexpr TimeSpan PAUSE = TimeSpan::FromSeconds(10);  // the servers may be a little late

void Countdown::Show(Label& label, DateTime end, const std::string& key, std::function<void()> whenOver) {
    // A label has one countdown at most, so showing another replaces the date, key and callback.
    Countdown& countdown = *label.object->GetOrAdd<Countdown>();
    countdown.label = &label;
    countdown.end = end;
    // A date already past is due ten seconds from now, which keeps a callback that calls Show
    // again from running without pause.
    countdown.dueDate = std::max(end, ServerTime::Now() + PAUSE);
    countdown.key = key;
    countdown.whenOver = std::move(whenOver);
    countdown.ShowTime();
}

void Countdown::ShowTime() {
    const std::string left =
        StringUtils::GetDurationString(end - ServerTime::Now(), DurationFormat::ABBREVIATION);
    shown = key.empty() ? left : Localization::Get(key, left);
    label->SetText(shown);
    nextUpdate = GetClock().realTime + 0.5;
}

void Countdown::Update() {
    if (GetClock().realTime < nextUpdate || !label || label->Text() != shown) return;
    ShowTime();
    // The callback is taken out before it runs, so one that it sets through Show isn't lost.
    if (whenOver && dueDate < ServerTime::Now()) std::exchange(whenOver, nullptr)();
}

}
