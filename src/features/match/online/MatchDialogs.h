// The pages of a match that the game screen opens and tells what the server says. Each derives from its class
// here and has the view that is named here, as in FeatureDialogs.h:
//
//     if (auto* standings = Dialogs::FindOpen<RacePositionsUIBase>()) standings->UpdateRaceUI(race);
#pragma once

#include <string>

#include "src/client/ui/dialogs/Dialogs.h"

namespace Brastel {

struct LevelData;
struct Practice;
struct Race;
struct RoundsRace;
struct TeamRace;

// Shows what players call to each other after a race.
class EmotesBase : public BaseUI {
public:
    virtual void ShowEmote(int playerId, const std::string& emote) = 0;
};

// --- While the match goes on: who stands where

class PracticePositionsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/practice_positions";
    virtual void UpdatePracticeUI(const Practice& practice) = 0;
};

class RacePositionsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/race_positions";
    virtual void UpdateRaceUI(const Race& race) = 0;
};

class TeamRacePositionsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/team_race_positions";
    virtual void UpdateRaceUI(const TeamRace& race) = 0;
};

class TeamSurvivalRacePositionsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/team_survival_race_positions";
    virtual void UpdateUI() = 0;
};

class CupPositionsUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/cup_positions";
    virtual void UpdateUI() = 0;
};

// --- After a run of one's own, while the others still race

// Where the Return key starts the next attempt.
class AttemptFinishedUI : public BaseUI {
public:
    virtual void OnClickRestart() = 0;
};

class RaceLevelFinishedUIBase : public AttemptFinishedUI {
public:
    static constexpr std::string_view VIEW = "views/race_level_finished";
    virtual void UpdateRaceUI(const Race& race) = 0;
};

class TeamRaceLevelFinishedUIBase : public AttemptFinishedUI {
public:
    static constexpr std::string_view VIEW = "views/team_race_level_finished";
    virtual void UpdateRaceUI(const TeamRace& race) = 0;
};

class CupLevelFinishedUIBase : public AttemptFinishedUI {
public:
    static constexpr std::string_view VIEW = "views/cup_level_finished";
    virtual void UpdateUI() = 0;
};

// --- When it is over

class RaceFinishedUIBase : public EmotesBase {
public:
    static constexpr std::string_view VIEW = "views/race_finished";
    using BaseUI::Open;
    virtual void Open(bool animate) = 0;
};

class TeamRaceFinishedUIBase : public EmotesBase {
public:
    static constexpr std::string_view VIEW = "views/team_race_finished";
    using BaseUI::Open;                             // after a race on the game screen
    virtual void Open(const LevelData* level) = 0;  // after one that was watched elsewhere
};

class TeamSurvivalRaceFinishedUIBase : public EmotesBase {
public:
    static constexpr std::string_view VIEW = "views/team_survival_race_finished";
};

class RoundsRaceRoundFinishedUIBase : public EmotesBase {
public:
    static constexpr std::string_view VIEW = "views/rounds_race_round_finished";
    virtual void ShowEndRace(const RoundsRace& race) = 0;  // the whole race is over, not only this round
};

class CupQualificationFinishedUIBase : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/cup_qualification_finished";
};

class CupRoundFinishedUIBase : public EmotesBase {
public:
    static constexpr std::string_view VIEW = "views/cup_round_finished";
};

}
