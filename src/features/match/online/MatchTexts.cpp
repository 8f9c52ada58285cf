/*
 * Builds the short texts that screens show about the current match: the time left, who wasn't
 * ready, the next round and a level's title. The number, the clock text and the duration all go
 * through SecondsLeft, so they agree on the second. The variants without an argument take the
 * timer offset from the match of the game screen, which has to be there by then.
 */
#include "src/features/match/online/MatchTexts.h"

#include "engine/draw/RichText.h"
#include "src/client/session/Context.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchRecord.h"
#include "src/features/match/online/MatchSession.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel::MatchTexts {

// Adding 999 before the whole-number division rounds up: 1 and 1000 ms give 1, 1001 gives 2, and 0
// stays 0. So no text says zero while time is left.
static int64_t SecondsLeft(float timerOffset) {
    return (MatchRecord::GetRemainingTimeMillis(*Context::Instance(), timerOffset) + 999) / 1000;
}

int64_t RemainingSeconds() { return SecondsLeft(GameScreen::Instance().match->TimerOffset); }

std::string_view RemainingTime() { return RemainingTime(GameScreen::Instance().match->TimerOffset); }

std::string_view RemainingTime(float timerOffset) {
    return StringUtils::GetTimerStringNoAlloc(
        SecondsLeft(timerOffset) * 1000, TimerFormat::ALWAYS_SHOW_MINUTES, false, false);
}

std::string RemainingDuration() {
    return StringUtils::GetDurationString(
        TimeSpan::FromSeconds(double(RemainingSeconds())), DurationFormat::ABBREVIATION);
}

std::string Canceled() {
    std::string text = Localization::Get("race_canceled") + "\n";
    bool isFirst = true;
    for (const std::string& name : MatchRecord::GetUnreadyNames(*Context::Instance())) {
        text += (std::exchange(isFirst, false) ? "" : ", ") + name;
    }
    return text;
}

// The index counts from zero and the text names the round after it, hence + 2: after index 1, the
// second round, it announces round 3.
std::string NextRound(int round) {
    return Localization::Get("round_x_starts_in_y", round + 2, RemainingDuration());
}

// The result is rich text with tags of its own, so the level's name is escaped before it goes in.
// Without a level the text is empty; without an author it is the title line alone.
std::string LevelTitle(const LevelData* level, std::string_view authorKey) {
    if (!level) return "";
    const std::string title = EscapeTags(level->levelName), &name = level->authorDisplayName;
    if (name.empty()) return title;
    const std::string author = authorKey.empty() ? EscapeTags(name) : Localization::Get(authorKey, name);
    return title + "\n<size=75%><color=#B194FF>" + author + "</color></size>";
}

}
