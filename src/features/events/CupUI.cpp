/*
 * Shows one cup and keeps it current while the dialog is open. Show fills the static parts and
 * starts up to two routines: ShowState redraws the phase every second, and FollowServer asks for
 * the cup again until it has winners or is no longer active, then calls Show once more. Both work
 * on the shared cupEvent, which FollowServer replaces. Playing takes two steps: OnClickPlay
 * fetches a token, and Join uses it to start the level with the cup's server and durations.
 */
#include "src/features/events/CupUI.h"

#include <algorithm>

#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/EventService.h"
#include "src/client/backend/calls/MatchmakingService.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Assets.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(CupWinnerItem)
REGISTER_COMPONENT(CupUI)

namespace {

// The first paces the queries while the cup has no server yet, the second is the wait before each
// query once qualification is over.
constexpr float RELOAD_SECONDS = 5, RESULT_SECONDS = 15;

// Stands in a sentence, where "2m" would be read as metres.
std::string DurationOf(int seconds) {
    // Only whole minutes below an hour are written out: 120 gives "x_minutes" with 2, while 90 and
    // 3600 take the abbreviated form.
    if (seconds >= 60 && seconds < 3600 && seconds % 60 == 0) {
        return Localization::Get("x_minutes", seconds / 60);
    }
    return StringUtils::GetDurationString(TimeSpan::FromSeconds(seconds), DurationFormat::ABBREVIATION);
}

}

// --- Winners ----------------------------------------------------------------------------------------------

void CupWinnerItem::Initialize(const CupWinnerItemData& newData) {
    data = newData;
    place->Initialize(data.player ? data.player->position : POSITION_MISSING);
    infoGo->SetActive(data.player.has_value());
    // A filler row ends here: it shows only the missing position, and everything below needs a
    // player.
    if (!data.player) return;
    playerIconView->Initialize(data.player->playerIcon);
    skinView->Initialize(data.player->skin);
    displayNameLabel->SetText(data.player->displayName);
    clubLabel->SetText(data.player->clubName);
    clubLabel->object->SetActive(!data.player->clubName.empty());
}

void CupWinnerItem::OnClickSelect() {
    if (data.player) TooltipBuilder::ShowUser(data.player->id);
}
void CupWinnerItem::OnLongPressTooltip() {
    if (data.player) TooltipBuilder::ShowUserTooltip(data.player->id, *object, {}, {.eventId = data.eventId});
}

// --- The dialog -------------------------------------------------------------------------------------------

void CupUI::OnCreate() { winnerPool.emplace(*winnersContainer); }

void CupUI::Open(std::shared_ptr<CupEvent> cup) {
    BaseUI::Open();
    Show(std::move(cup));
}

void CupUI::Show(std::shared_ptr<CupEvent> cup) {
    StopRoutines();  // of the cup that was shown before
    cupEvent = std::move(cup);
    // One that nobody has played ends early: then it no longer stands among the active ones.
    for (auto& known : Session().Events) {
        // The loop variable is a reference, so this swaps the entry in the session's own list, and
        // whoever selects from that list sees the new end date too.
        if (known->id == cupEvent->id && known->endDate != cupEvent->endDate) known = cupEvent;
    }
    // The cup shown before may have had more divisions than this one, so its number can't be kept.
    division = 0;
    titleLabel->SetText(Localization::Get("event_name_cup", cupEvent->ordinal));
    ShowLevel();
    ShowRulesOrWinners();
    // An active cup that already has winners still shows its state, but can't be joined, and then
    // the server needn't be followed either.
    const bool isActive = cupEvent->IsActive(ServerTime::Now()),
               canJoin = isActive && cupEvent->winners.IsEmpty();
    stateGo->SetActive(isActive);
    bottomGo->SetActive(canJoin);
    if (isActive) Run(ShowState());
    if (canJoin) Run(FollowServer());
}

void CupUI::ShowLevel() {
    levelGo->SetActive(!cupEvent->levelId.empty());
    if (cupEvent->levelId.empty()) return;
    levelThumbnailImage->SetSprite(
        Assets::Instance().GetLevelThumbnail(cupEvent->levelId, cupEvent->levelThumbnail));
    levelNameLabel->SetText(cupEvent->levelName);
    levelAuthorLabel->SetText(cupEvent->levelAuthorDisplayName);
    // An empty author id means an official level, so exactly one of these two objects is visible.
    levelAuthorGo->SetActive(!cupEvent->levelAuthorId.empty());
    officialGo->SetActive(cupEvent->levelAuthorId.empty());
    const StockLevel* shipped = GetCatalogues().levels.Find(cupEvent->levelId);
    shippedThumbnailView->object->SetActive(shipped != nullptr);
    if (shipped) shippedThumbnailView->Initialize(*shipped);
}

// A division that is still racing has no winners yet, while others may.
int CupUI::DivisionCount() const {
    int count = 0;
    // Division numbers are the keys and start at 0. Winners for 0 and 2 give a count of 3, so
    // division 1 can be reached although it has no entry yet.
    for (const auto& [number, winners] : cupEvent->winners) count = std::max(count, number + 1);
    return count;
}

void CupUI::ShowDivision(int newDivision) {
    // The previous and next handlers pass their neighbour unchecked, so the range is enforced
    // here.
    if (newDivision < 0 || newDivision >= DivisionCount()) return;
    division = newDivision;
    ShowRulesOrWinners();
}

void CupUI::ShowRulesOrWinners() {
    const bool hasWinners = !cupEvent->winners.IsEmpty();
    descriptionGo->SetActive(!hasWinners);
    winnersGo->SetActive(hasWinners);
    descriptionLabel->SetText(Localization::Get(
        "event_long_description_cup", DurationOf(cupEvent->qualificationDuration), cupEvent->divisionSize,
        DurationOf(cupEvent->roundDuration)));
    if (!hasWinners) return;
    divisionLabel->SetText(Localization::Get("division_x_winners", division + 1));
    prevDivisionButton->SetInteractable(division > 0);
    nextDivisionButton->SetInteractable(division < DivisionCount() - 1);
    std::vector<CupWinnerItemData> rows;
    for (const CupPlayer& player : cupEvent->winners.GetOr(division, {}))
        rows.push_back({cupEvent->id, player});
    // Pads the list with empty rows to the size of division 0, so that its length stays steady
    // while paging. With three winners in division 0 and one here, two empty rows follow; the
    // maximum keeps a longer division from being cut.
    rows.resize(std::max(rows.size(), cupEvent->winners.GetOr(0, {}).size()), {cupEvent->id, {}});
    winnerPool->Set(rows);
}

// --- Phases -----------------------------------------------------------------------------------------------

DateTime CupUI::GetQualificationEnd() const {
    return cupEvent->startDate + TimeSpan::FromSeconds(cupEvent->qualificationDuration);
}

Routine CupUI::ShowState() {
    for (;;) {
        // Winners outrank the clock: once there are some, the cup counts as ended even if
        // qualification time is left.
        const bool hasEnded = !cupEvent->winners.IsEmpty();
        const int64_t left =
            (GetQualificationEnd() - ServerTime::Now()).ticks / TimeSpan::TICKS_PER_MILLISECOND;
        const bool isQualification = !hasEnded && left > 0;
        stateLabel->SetText(Localization::Get(
            hasEnded          ? "ended"
            : isQualification ? "qualification"
                              : "elimination"));
        stateInfoLabel->object->SetActive(isQualification);
        nextStateGo->SetActive(isQualification);
        if (isQualification) {
            stateInfoLabel->SetText(
                StringUtils::GetTimerString(left, TimerFormat::SHOW_NON_ZERO, false, false));
        }
        // During qualification everyone is offered to play. Later only those whose local data
        // lists this cup are, and the others are offered to spectate.
        const bool takesPart =
            isQualification || Contains(LocalData::Instance().participatedCupIds, cupEvent->id);
        playLabel->SetText(Localization::Get(takesPart ? "play" : "spectate"));
        // cupEvent is read afresh on each pass, so a cup that FollowServer has swapped in appears
        // within about a second.
        co_await RealSeconds(1);
    }
}

void CupUI::ShowPlayButton() {
    const bool hasServer = !cupEvent->webSocketUrl.empty();
    playButton->SetActive(hasServer);
    waitingForServerGo->SetActive(!hasServer);
}

// The cup has no server until shortly before it begins, and no winners until it is over.
Routine CupUI::FollowServer() {
    for (;;) {
        ShowPlayButton();
        if (!cupEvent->webSocketUrl.empty()) {
            // Until qualification is over no result can be expected, so nothing is asked. On later
            // passes this condition already holds, and only the fixed delay spaces the queries.
            Until qualified([this] { return ServerTime::Now() > GetQualificationEnd(); });
            co_await std::move(qualified);
            co_await RealSeconds(RESULT_SECONDS);
        }
        // The callback and this routine share the holder, so an answer that arrives after the
        // routine was stopped still has somewhere to go. The outer optional tells "no answer yet"
        // from an answer that holds a null event.
        auto answer = std::make_shared<std::optional<std::shared_ptr<GameEvent>>>();
        EventService::GetEvent(cupEvent->id, [answer](EventServiceResult, std::shared_ptr<GameEvent> event) {
            *answer = std::move(event);
        });
        Until answered([answer] { return answer->has_value(); });
        co_await std::move(answered);
        // A null answer, or an event that isn't a cup, keeps the cup known so far, and the loop
        // tries again.
        if (auto cup = std::dynamic_pointer_cast<CupEvent>(**answer)) cupEvent = std::move(cup);
        // The cup can't be joined any more, so Show starts no second FollowServer, and this one
        // ends.
        if (!cupEvent->IsActive(ServerTime::Now()) || !cupEvent->winners.IsEmpty()) {
            Show(cupEvent);
            co_return;
        }
        // With a server the delay is at the top of the loop instead.
        if (cupEvent->webSocketUrl.empty()) co_await RealSeconds(RELOAD_SECONDS);
    }
}

// --- What can be done -------------------------------------------------------------------------------------

void CupUI::OnClickPlay() {
    const bool isAuthor = cupEvent->levelAuthorId == Session().User->id;
    // The author is kept out only during qualification; afterwards the same button lets them
    // through.
    if (isAuthor && GetQualificationEnd() > ServerTime::Now()) {
        return ShowToast("author_cannot_play_cup");
    }
    MatchmakingService::GetEventToken(
        cupEvent->id, WhenAnswered(nullptr, [self = Ref(this)](const std::string& token) {
            if (self) self->Join(token);
        }));
}

void CupUI::Join(const std::string& token) {
    auto params = std::make_shared<CupGameParams>();
    params->levelId = cupEvent->levelId;
    params->levelVersion = cupEvent->levelVersion;
    params->qualificationDuration = cupEvent->qualificationDuration;
    params->qualificationEndDuration = cupEvent->qualificationEndDuration;
    params->roundDuration = cupEvent->roundDuration;
    params->roundEndDuration = cupEvent->roundEndDuration;
    auto context = std::make_shared<Context>();
    context->origin = ContextOrigin::EVENT;
    context->gameParams = std::move(params);
    context->webSocketUrl = cupEvent->webSocketUrl;
    context->token = token;
    LevelActions::Play(
        cupEvent->levelId, cupEvent->levelVersion, std::move(context), [cup = cupEvent](LevelData& level) {
            level.UpdateLevelInfo(*cup);
            Dialogs::Get<JoiningGameUIBase>().Open();
        });
}

// Whoever still races there may not practise.
void CupUI::OnClickPlayLevel() {
    if (cupEvent->IsActive(ServerTime::Now()) && cupEvent->winners.IsEmpty()) return;
    LevelActions::Play(*cupEvent, ContextOrigin::PRACTICE_CUP_LEVEL);
}

void CupUI::ShowUser() { TooltipBuilder::ShowUser(cupEvent->levelAuthorId); }

}
