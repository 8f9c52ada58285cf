/*
 * Turns the various records of a level into one ListedLevel and builds the menu of options for it.
 * Each public constructor names the list and the author, then forwards to the private template
 * constructor, which also prepares the editor callback. Show takes the list's own options, lets
 * AddActions append the rows whose mask of lists holds this level's list, and opens the tooltip. A
 * row that is meant for staff carries its role along to the tooltip builder; nothing here looks at
 * the player's own role.
 */
#include "src/client/session/levels/LevelMenu.h"

#include <tuple>

#include "src/client/backend/calls/LevelService.h"
#include "src/client/session/RenewDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/social/ClubLeague.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// --- Records ----------------------------------------------------------------------------------------------

namespace {

// Chosen at compile time: if LevelActions::OpenInEditor accepts the record, the whole record is
// kept, else its id is enough. Either way the callback holds a copy, so it may run after the
// record is gone.
template <class Record>
std::function<void()> OpeningInEditor(const Record& record) {
    if constexpr (requires { LevelActions::OpenInEditor(record); }) {
        return [record] { LevelActions::OpenInEditor(record); };
    } else {
        return [id = record.id] { LevelActions::OpenInEditor(id); };
    }
}

}

template <class Record>
ListedLevel::ListedLevel(
    List list, const Record& record, const std::string& name, const std::string& authorId,
    const std::string& authorName)
    : list(list),
      name(name),
      authorId(authorId),
      authorName(authorName),
      openInEditor(OpeningInEditor(record)) {
    // LevelOf gives id and version as a pair, so they are assigned here and not in the initializer
    // list. Until this line the version has no value.
    std::tie(id, version) = LevelActions::LevelOf(record);
}

// The catalogue decides by id, as the record is of the same type for both. It matters for the
// menu: OFFICIAL levels open in the editor without a role, SEASON levels need a moderator.
ListedLevel::ListedLevel(const StockLevel& level)
    : ListedLevel(
          GetCatalogues().levels.IsSeasonLevel(level.id) ? SEASON : OFFICIAL, level, level.name,
          level.authorId, level.authorDisplayName) {}
ListedLevel::ListedLevel(const RankedLevel& level)
    : ListedLevel(RANKED, level, level.name, level.authorId, level.authorDisplayName) {}
ListedLevel::ListedLevel(const Level& level, List list)
    : ListedLevel(list, level, level.name, level.author.id, level.author.displayName) {}
ListedLevel::ListedLevel(const ClubLeagueLevel& level)
    : ListedLevel(CLUB_LEAGUE, level, level.name, level.authorId, level.authorDisplayName) {}
// The author fields hold the user of the submission, so the menu's author rows are about the one
// who handed the level in.
ListedLevel::ListedLevel(const LevelSubmission& submission)
    : ListedLevel(SUBMISSIONS, submission, submission.levelName, submission.userId, submission.displayName) {}
ListedLevel::ListedLevel(const DailyLevelSubmission& submission)
    : ListedLevel(SUBMISSIONS, submission, submission.levelName, submission.userId, submission.displayName) {}

namespace LevelMenu {

// --- What can be done with them ---------------------------------------------------------------------------

namespace {

using enum TooltipOptionRole;
using enum TooltipOrder;
using enum ListedLevel::List;

// Lists are single bits, so a set of them is a sum: 8 + 16 + 32 = 56 here, and 127 for ALL.
constexpr unsigned UPLOADED = PLAYERS | CLUB_LEAGUE | REPORTS;
constexpr unsigned ALL = OFFICIAL | SEASON | RANKED | UPLOADED | SUBMISSIONS;

constexpr int FIRST = int(SPECIFIC) - 1;  // even before the list's own options
constexpr int IDS = int(MOD_COPY_IDS), STAFF = int(MOD_GLOBAL);

void RenewLists() {
    Renew<LevelBrowserUIBase>();
    Renew<ProfileUIBase>();
    Renew<ReportsUIBase>();
}

// Sends the version that the list showed, so the backend can turn down a level that has changed
// since.
void Submit(const ListedLevel& level, const std::vector<std::string>& tags) {
    LevelService::CreateDailyLevelSubmissionFromLevel(
        level.id, tags, level.version, WhileCovered([](LevelServiceResult result) {
            if (result == LevelServiceResult::SUCCESS) return ShowToast("result_success");
            // There is no return here on purpose of order: the lists are renewed, and the problem
            // is shown after that as for other failures.
            if (result == LevelServiceResult::INVALID_VERSION) RenewLists();  // to be looked at first
            ShowProblem(result);
        }));
}

// The id is captured by value in both steps, as the player's answer and the backend's may come
// after this function has returned.
void Delete(const std::string& levelId) {
    Ask("delete_level_confirm", [=] {
        LevelService::DeleteAnyLevel(levelId, WhenAnswered(nullptr, [] {
                                         RenewLists();
                                         ShowToast("delete_level_success");
                                     }));
    });
}

// Rows are appended behind the options that the caller brought. A level in REPORTS (32) gets the
// rows for UPLOADED, as 56 & 32 is 32, but not those for OFFICIAL | SUBMISSIONS, as 65 & 32 is 0.
void AddActions(TooltipBuilder::Options& options, const ListedLevel& level) {
    // The option is built before the mask is tested, also for rows that are then dropped. Building
    // one must therefore have no effect of its own; the work belongs in the callback.
    const auto add = [&](unsigned lists, TooltipOption option) {
        if (lists & level.list) options.push_back(std::move(option));
    };
    const auto copy = [](const std::string& text) { return [=] { TooltipBuilder::Copy(text); }; };
    // These are references into the level. Naming them in a callback's capture list by value
    // copies the strings, which the rows below rely on.
    const std::string &id = level.id, &authorId = level.authorId;
    // A mask to narrow others with: without an author it is 0, so a row that is ANDed with it
    // stands in no list.
    const unsigned authored = authorId.empty() ? 0 : ALL;
    const std::string daily = Localization::Get("daily_level");

    // The works of players are taken apart by moderators only, unless they were handed in.
    add(OFFICIAL | SUBMISSIONS, {.key = "open_in_editor", .callback = level.openInEditor, .order = FIRST});
    // This mask is 62 and the one above is 65. They share no bit and make 127 together, so a level
    // gets exactly one of the two editor rows.
    add(SEASON | RANKED | UPLOADED,
        {.key = "open_in_editor", .callback = level.openInEditor, .role = MODERATOR, .order = STAFF});

    add(RANKED | PLAYERS | SUBMISSIONS, {.key = "share", .callback = [id, version = level.version] {
                                             LinkController::Instance().ShareLevel(id, version);
                                         }});
    // Doesn't go through `add`, so no mask applies: it is handed on for levels of every list, with
    // the path for this id and version.
    LevelActions::AddClearFromCache(
        options, {[&] { return LevelDataSerializer::GetDownloadedFilePath(id, level.version); }});
    add(UPLOADED, {.key = "report", .callback = [id] { Dialogs::Get<LevelReportUIBase>().Open(id); }});
    add(UPLOADED, {.text = daily + " (race)",
                   .callback = [level] { Submit(level, {Constants::LEVEL_TAG_RACE}); },
                   .role = LEVEL_REVIEWER});
    add(UPLOADED,
        {.text = daily + " (untagged)", .callback = [level] { Submit(level, {}); }, .role = LEVEL_REVIEWER});

    add(ALL, {.key = "copy_level_id", .callback = copy(id), .role = MODERATOR, .order = IDS});
    add(authored & ~OFFICIAL,
        {.key = "copy_player_id", .callback = copy(authorId), .role = MODERATOR, .order = IDS});
    add(UPLOADED | SUBMISSIONS,
        {.text = "Copy info",
         .callback = copy(id + " - " + authorId + " - " + level.name + " - " + level.authorName),
         .role = ADMIN,
         .order = IDS});
    add(UPLOADED, {.key = "delete",
                   .callback = [id] { Delete(id); },
                   .type = TooltipOptionType::DANGER_BUTTON,
                   .role = MODERATOR,
                   .order = STAFF});
    // Penalties belong to a player, so the row needs an author id as well as an uploaded level:
    // 127 & 56 keeps it, 0 & 56 drops it.
    add(authored & UPLOADED, {.key = "penalties",
                              .callback = [authorId] { TooltipBuilder::OpenPenalties(authorId); },
                              .role = MODERATOR,
                              .order = STAFF});
}

}

// The options come by value, since they are added to here and then moved into the tooltip. Nothing
// may be added after the move.
void Show(const ListedLevel& level, const Object& element, TooltipBuilder::Options options) {
    AddActions(options, level);
    TooltipBuilder::ShowGenericTooltip(element, std::move(options), TooltipSide::RIGHT);
}

}
}
