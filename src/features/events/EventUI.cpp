/*
 * Shows a single event with its remaining time, and leads to its queue and its results. Open fills
 * the dialog and starts FollowTime, which counts down and withdraws the play button at the end.
 * Whether the event is a RaceEvent decides the rest: races show a badge as reward and list runs
 * that can be replayed, while other events lead to a user leaderboard.
 */
#include "src/features/events/EventUI.h"

#include "engine/content/Content.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/Context.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/features/events/EventScene.h"
#include "src/shared/records/levels/RunTags.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/players/Leaderboard.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(EventUI)

namespace {

// Pairs each playable type with its queue, such as SPACE_RACE with SPACE. Types without one give
// NONE.
QueueType GetQueue(EventType type) {
    switch (type) {
        case EventType::HALLOWEEN_RACE:
            return QueueType::HALLOWEEN;
        case EventType::CHRISTMAS_RACE:
            return QueueType::CHRISTMAS;
        case EventType::SPACE_RACE:
            return QueueType::SPACE;
        case EventType::COMPETITIVE_1V1:
            return QueueType::COMPETITIVE_1V1;
        case EventType::COMPETITIVE_2V2:
            return QueueType::COMPETITIVE_2V2;
        default:
            return QueueType::NONE;
    }
}

void Watch(const std::string& levelId, int levelVersion, std::vector<std::shared_ptr<RunData>> runs) {
    LevelLoaderController::Instance().LoadLevel(
        levelId, levelVersion,
        [=](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr exception) {
            if (!level) return ErrorHandler::HandleLevelLoaderError(result, exception);
            Screens::Instance().OpenReplay(runs, std::move(level), std::make_shared<Context>());
        });
}

}

void EventUI::Open(std::shared_ptr<GameEvent> newEvent) {
    BaseUI::Open();
    event = std::move(newEvent);
    ShowEventScene(*sceneImage, event->type);
    titleLabel->SetText(event->GetText());
    // Without this, an earlier FollowTime would go on beside the new one, both writing the same
    // label.
    StopRoutines();  // of the event that was shown before
    Run(FollowTime());

    // Null for an event that isn't a race. Then the reward is hidden, and the description is
    // chosen by type; races share one text that takes the team size.
    const auto* race = dynamic_cast<const RaceEvent*>(event.get());
    rewardGo->SetActive(race != nullptr);
    if (!race) {
        return descriptionLabel->SetText(
            Localization::Get("event_long_description_" + LowerCaseName(event->type)));
    }
    descriptionLabel->SetText(Localization::Get("event_long_description_event_race", race->teamSize));
    rewardImage->SetSprite(
        Content::Current().Get<Sprite>(UiSprite("badges", LowerCaseName(event->type) + "_winner")));
    rewardLabel->SetText(Localization::Get("top_x_teams_receive_badge", race->winnerTeamCount));
}

Routine EventUI::FollowTime() {
    // The dialog can be opened again after an event that ended in it, which left the button
    // hidden.
    playButton->SetActive(true);
    // An event that is already over skips the loop and shows as ended right away.
    while (event->IsActive(ServerTime::Now())) {
        const TimeSpan left = event->endDate - ServerTime::Now();
        endsInLabel->SetText(Localization::Get(
            "ends_in_x", StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION)));
        co_await RealSeconds(1);
    }
    endsInLabel->SetText(Localization::Get("ended"));
    playButton->SetActive(false);
}

// Where it can't be, a toast has said why.
void EventUI::OnClickPlay() {
    // The dialog stays open when the queue wasn't joined.
    if (Dialogs::Get<MenuUIBase>().JoinQueue(GetQueue(event->type), true)) Close();
}

void EventUI::OnClickLeaderboard() {
    if (const auto* race = dynamic_cast<const RaceEvent*>(event.get())) {
        return Dialogs::Get<TeamSurvivalRunBrowserUIBase>().Open(
            {race->levelId, race->levelVersion, std::string(EVENT_TAG)},
            [id = race->levelId, version = race->levelVersion](auto runs) { Watch(id, version, runs); });
    }
    Dialogs::Get<LeaderboardUIBase>().Open(
        LeaderboardTab::USERS, event->type == EventType::COMPETITIVE_1V1
                                   ? UserLeaderboardMode::COMPETITIVE_1V1
                                   : UserLeaderboardMode::COMPETITIVE_2V2);
}

}
