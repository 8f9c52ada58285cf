// The rankings of players and clubs, of this season and of past ones.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// Describes the ranking calls for players, duels and clubs, all of which answer under the name
// "leaderboard". What a call takes tells its scope: nothing for the world, a Country for a region,
// a season number for the past. The duels have no regional calls. The answer types differ between
// players, 1v1, 2v2 and clubs, so a caller can't take one kind of ranking for another, but within
// a kind the scopes share one type.
enum class Country : int32_t;
struct ClubLeaderboard;
struct ClubLeaderboardClub;
struct Competitive1v1Leaderboard;
struct Competitive2v2Leaderboard;
struct Leaderboard;
struct LeaderboardUser;

template <template <class...> class Side>
struct LeaderboardCalls {
    template <class... Types>
    using Call = Side<LeaderboardServiceResult, Types...>;

    // Players. The first one also tells who won the last season.
    static constexpr Call<Takes<>, std::shared_ptr<Leaderboard>, std::vector<LeaderboardUser>>
        GetWorldLeaderboard{"leaderboard/getWorldLeaderboard", {}, {"leaderboard", "prevWinners"}};
    // Country is declared above with its underlying type, which is enough to pass it by value
    // here. That type must stay the same as in the enum's full definition.
    static constexpr Call<Takes<Country>, std::shared_ptr<Leaderboard>> GetRegionLeaderboard{
        "leaderboard/getRegionLeaderboard", {"country"}, {"leaderboard"}};
    // Answers with the ranking alone; the previous winners come just with the world calls for
    // players and clubs.
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Leaderboard>> GetPastLeaderboard{
        "leaderboard/getPastLeaderboard", {"season"}, {"leaderboard"}};

    // Duels.
    static constexpr Call<Takes<>, std::shared_ptr<Competitive1v1Leaderboard>> GetCompetitive1v1Leaderboard{
        "leaderboard/getCompetitive1v1Leaderboard", {}, {"leaderboard"}};
    // The season is a plain int32_t, as in the other calls for past seasons, so nothing in the
    // type limits its range.
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Competitive1v1Leaderboard>>
        GetPastCompetitive1v1Leaderboard{
            "leaderboard/getPastCompetitive1v1Leaderboard", {"season"}, {"leaderboard"}};
    static constexpr Call<Takes<>, std::shared_ptr<Competitive2v2Leaderboard>> GetCompetitive2v2Leaderboard{
        "leaderboard/getCompetitive2v2Leaderboard", {}, {"leaderboard"}};
    static constexpr Call<Takes<int32_t>, std::shared_ptr<Competitive2v2Leaderboard>>
        GetPastCompetitive2v2Leaderboard{
            "leaderboard/getPastCompetitive2v2Leaderboard", {"season"}, {"leaderboard"}};

    // Clubs. The first one also tells who won the last season.
    static constexpr Call<Takes<>, std::shared_ptr<ClubLeaderboard>, std::vector<ClubLeaderboardClub>>
        GetWorldClubLeaderboard{"leaderboard/getWorldClubLeaderboard", {}, {"leaderboard", "prevWinners"}};
    static constexpr Call<Takes<Country>, std::shared_ptr<ClubLeaderboard>> GetRegionClubLeaderboard{
        "leaderboard/getRegionClubLeaderboard", {"country"}, {"leaderboard"}};
    static constexpr Call<Takes<int32_t>, std::shared_ptr<ClubLeaderboard>> GetPastClubLeaderboard{
        "leaderboard/getPastClubLeaderboard", {"season"}, {"leaderboard"}};
    // The league rankings reuse ClubLeaderboard, so the type doesn't show which ranking a caller
    // holds. They also leave out the previous winners, and there is no call for a past season of
    // them.
    static constexpr Call<Takes<>, std::shared_ptr<ClubLeaderboard>> GetWorldClubLeagueLeaderboard{
        "leaderboard/getWorldClubLeagueLeaderboard", {}, {"leaderboard"}};
    static constexpr Call<Takes<Country>, std::shared_ptr<ClubLeaderboard>> GetRegionClubLeagueLeaderboard{
        "leaderboard/getRegionClubLeagueLeaderboard", {"country"}, {"leaderboard"}};
};

}
