/*
 * Turns a presence into a localized text and a palette colour. Only the offline text depends on
 * the time.
 */
#include "src/shared/records/social/UserPresence.h"

#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

std::string UserPresence::GetText(DateTime now) const {
    // This goes first, or the next line would look for a "presence_" text for it.
    if (state == PresenceState::UNSUPPORTED) return Localization::Get("unsupported");
    if (state != PresenceState::OFFLINE) return Localization::Get("presence_" + LowerCaseName(state));
    return Localization::Get(
        "presence_offline", StringUtils::GetShortDurationString(now - date, DurationFormat::ABBREVIATION));
}

// The comparison relies on the enum's order: UNSUPPORTED and MENU get the online colour, EDITOR
// and whatever follows it the busy one.
Color UserPresence::GetColor() const {
    if (state == PresenceState::OFFLINE) return PaletteColor("presenceOfflineColor");
    return PaletteColor(state <= PresenceState::MENU ? "presenceOnlineColor" : "presenceBusyColor");
}

}
