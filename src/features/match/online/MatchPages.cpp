/*
 * Closes what lies over the game before another stage begins, by going through a fixed list of
 * views.
 */
#include "src/features/match/online/MatchPages.h"

#include "src/client/session/FeatureDialogs.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/match/LevelFinishedUI.h"

namespace Brastel {

namespace {

// A new page of the match has to be listed here, or it stays open when the stage changes.
constexpr std::string_view PAGES[] = {
    RunBrowserUIBase::VIEW,
    TeamSurvivalRunBrowserUIBase::VIEW,
    ProfileUIBase::VIEW,
    PracticePositionsUIBase::VIEW,
    RacePositionsUIBase::VIEW,
    TeamRacePositionsUIBase::VIEW,
    TeamSurvivalRacePositionsUIBase::VIEW,
    CupPositionsUIBase::VIEW,
    LevelFinishedUI::VIEW,
    RaceLevelFinishedUIBase::VIEW,
    TeamRaceLevelFinishedUIBase::VIEW,
    CupLevelFinishedUIBase::VIEW,
    RaceFinishedUIBase::VIEW,
    TeamRaceFinishedUIBase::VIEW,
    TeamSurvivalRaceFinishedUIBase::VIEW,
    RoundsRaceRoundFinishedUIBase::VIEW,
    CupQualificationFinishedUIBase::VIEW,
    CupRoundFinishedUIBase::VIEW};

}

void CloseMatchPages() {
    AlertController::Instance().Close();
    for (std::string_view view : PAGES) {
        // Pages that were not made yet give null and are passed over; those that are made but
        // closed are left alone.
        if (BaseUI* page = Dialogs::FindMade(view); page && page->IsOpen()) page->Close();
    }
}

}
