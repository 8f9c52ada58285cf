/*
 * Turns the entries of the club log into lines of text with their age. Open sorts the entries and
 * hands them to a long list, whose items look up each entry's kind in a table. The table gives the
 * text's key and the data members to put into it.
 */
#include "src/features/clubs/ClubLogUI.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/shared/core/Find.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(ClubLogItem)
REGISTER_COMPONENT(ClubLogUI)

namespace {

// The text of each kind, with the members of the entry's data that it names.
struct LogText {
    ClubLogType type;
    const char* key;
    std::vector<const char*> arguments;
};

// The arguments are passed in the order listed: for x_has_joined_club_accepted_by_y, x is "user"
// and y is "byUser". A kind without a row here is shown as an empty text.
const std::vector<LogText>& LogTexts() {
    using enum ClubLogType;
    static const std::vector<LogText> texts{
        {CLUB_CREATED, "club_created_by_x", {"user"}},
        {CLUB_UPDATED, "club_updated_by_x", {"user"}},
        {USER_JOINED, "x_has_joined_club", {"user"}},
        {USER_JOINED_BY_REQUEST, "x_has_joined_club_accepted_by_y", {"user", "byUser"}},
        {USER_JOINED_BY_INVITATION, "x_has_joined_club_invited_by_y", {"user", "byUser"}},
        {USER_LEFT, "x_has_left_club", {"user"}},
        {USER_REMOVED, "x_removed_from_club_by_y", {"user", "byUser"}},
        {USER_ROLE_CHANGED, "x_role_changed_by_y", {"user", "role", "byUser"}},
        {JOINED_CLUB_LEAGUE, "club_league_joined", {"user"}},
        {LEFT_CLUB_LEAGUE, "club_league_left", {"user"}},
    };
    return texts;
}

// A player's name, or a role. Empty when the entry doesn't say it.
std::string GetArgument(const Json& data, std::string_view name) {
    const Json* value = data.Find(name);
    if (!value) return "";
    ClubRole role{};
    if (name == "role") {
        // A role that is no text or can't be parsed counts as not said, so it leaves a gap in the
        // line instead of a wrong role.
        const bool isRole = value->GetKind() == Json::Kind::TEXT && TryParseEnum(value->ToText(), role);
        return isRole ? GetText(role) : "";
    }
    const Json* displayName = value->Find("displayName");
    return displayName && displayName->GetKind() == Json::Kind::TEXT ? displayName->ToText() : "";
}

std::string GetText(const ClubLogEntry& entry) {
    const LogText* text = FindBy(LogTexts(), &LogText::type, entry.type);
    if (!text) return "";
    std::vector<Json> arguments;
    for (const char* name : text->arguments) {
        // A name may hold tags of its own, so it is escaped before the color is put round it;
        // escaping afterwards would spoil the color tags too.
        arguments.push_back("<color=#B194FF>" + EscapeTags(GetArgument(entry.data, name)) + "</color>");
    }
    return Localization::GetText(text->key, arguments);
}

}

void ClubLogItem::Initialize(const ClubLogEntry& entry) {
    textLabel->SetText(GetText(entry));
    timeLabel->SetText(StringUtils::GetAgoString(entry.date, ServerTime::Now()));
}

void ClubLogUI::Open(std::vector<ClubLogEntry> newEntries) {
    BaseUI::Open();
    // Entries of the same moment keep the order in which they came.
    std::ranges::stable_sort(newEntries, std::greater(), &ClubLogEntry::date);
    entries->Set(std::move(newEntries));
}

}
