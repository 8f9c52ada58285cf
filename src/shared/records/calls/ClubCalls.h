// Clubs: their members, who wants to join, the materials that they share, their chat and their league.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// The fixed underlying type lets these enums be used by value without their headers. It must match
// the one in their definitions.
enum class ClubJoinType : int32_t;
enum class ClubRole : int32_t;
enum class Country : int32_t;
// Declarations are enough here, as the records are only named as template arguments. Code that
// creates or reads them needs their headers.
struct Club;
struct ClubData;
struct ClubLeagueSeason;
struct ClubLogEntry;
struct User;
struct UserClub;
struct UserClubInvitation;
struct UserClubMaterialRequest;
struct UserClubRequest;

// One table of the club calls, written once for whatever Side is put in. An entry's types are what
// the call takes and then what it answers with. Its values are the path, the names of the
// arguments and the names of the answers, each list in the order of the types. GetClub, for
// example, takes one string called clubId and answers with club and members. A name that is moved
// without its type ends up on the wrong value.
template <template <class...> class Side>
struct ClubCalls {
    // Puts ClubServiceResult in front for each entry, so that the entries list only their own
    // types.
    template <class... Types>
    using Call = Side<ClubServiceResult, Types...>;

    // Reading. Pages go on after the last club that the caller has; the first one follows none.
    static constexpr Call<Takes<std::string>, std::shared_ptr<Club>, std::vector<User>> GetClub{
        "club/getClub", {"clubId"}, {"club", "members"}};
    static constexpr Call<Takes<>, std::shared_ptr<ClubData>, std::shared_ptr<ClubLeagueSeason>> GetUserClub{
        "club/getUserClub", {}, {"clubData", "currentClubLeagueSeason"}};
    // The place to go on from is a whole Club here, left empty for the first page.
    static constexpr Call<Takes<bool, bool, std::string, std::optional<Club>>, std::vector<Club>> GetClubs{
        "club/getClubs", {"openOnly", "hideFull", "name", "lastClub"}, {"clubs"}};
    static constexpr Call<Takes<>, std::vector<Club>, std::vector<UserClubRequest>> GetRequestedClubs{
        "club/getRequestedClubs", {}, {"clubs", "userClubRequests"}};
    static constexpr Call<Takes<>, std::vector<Club>, std::vector<UserClubInvitation>> GetInvitedClubs{
        "club/getInvitedClubs", {}, {"clubs", "userClubInvitations"}};
    // Here the place to go on from is the last club's id together with its count of pending
    // reports, not a Club as in GetClubs.
    static constexpr Call<Takes<std::string, int32_t>, std::vector<Club>> GetTopReportedClubs{
        "club/getTopReportedClubs", {"lastClubId", "lastPendingReports"}, {"clubs"}};
    static constexpr Call<Takes<>, std::vector<ClubLogEntry>> GetClubLog{"club/getClubLog", {}, {"entries"}};

    // Founding, joining and leaving. Whoever can't join at once has asked to.
    static constexpr Call<
        Takes<std::string, std::string, std::string, ClubJoinType, int32_t, Country>,
        std::shared_ptr<UserClub>>
        CreateClub{
            "club/createClub",
            {"name", "description", "clubIcon", "joinType", "requiredTrophies", "country"},
            {"userClub"}};
    // Takes the same six values as CreateClub, and none is optional, so the caller also passes
    // those that stay as they are. The first three are all strings: swapping two of them still
    // compiles.
    static constexpr Call<Takes<std::string, std::string, std::string, ClubJoinType, int32_t, Country>>
        UpdateClub{
            "club/updateClub",
            {"name", "description", "clubIcon", "joinType", "requiredTrophies", "country"}};
    // The flag joined tells which record comes with the answer. If it is true, that is userClub,
    // the membership; if it is false, it is userClubRequest. Look at the flag before using either
    // pointer.
    static constexpr Call<
        Takes<std::string>, bool, std::shared_ptr<UserClub>, std::shared_ptr<UserClubRequest>>
        JoinClub{
            "club/joinClub",
            {"clubId"},
            {"joined", When("joined", "userClub"), Unless("joined", "userClubRequest")}};
    static constexpr Call<Takes<>> LeaveClub{"club/leaveClub"};
    // The club has to be named, as a player can have several requests open, up to
    // MAX_REQUESTS_SENT_TO_CLUBS.
    static constexpr Call<Takes<std::string>> CancelClubRequest{"club/cancelClubRequest", {"clubId"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<UserClub>> AcceptClubInvitation{
        "club/acceptClubInvitation", {"clubId"}, {"userClub"}};
    static constexpr Call<Takes<std::string>> RejectClubInvitation{"club/rejectClubInvitation", {"clubId"}};

    // What its officers do.
    static constexpr Call<Takes<std::string>, std::shared_ptr<UserClubInvitation>> InviteUserToClub{
        "club/inviteUserToClub", {"invitedUserId"}, {"userClubInvitation"}};
    static constexpr Call<Takes<std::string>> CancelClubInvitation{
        "club/cancelClubInvitation", {"invitedUserId"}};
    static constexpr Call<Takes<std::string>> AcceptClubRequest{
        "club/acceptClubRequest", {"requestingUserId"}};
    static constexpr Call<Takes<std::string>> RejectClubRequest{
        "club/rejectClubRequest", {"requestingUserId"}};
    static constexpr Call<Takes<std::string, ClubRole>> SetUserClubRole{
        "club/setUserClubRole", {"memberUserId", "role"}};
    static constexpr Call<Takes<std::string>> RemoveUserFromClub{"club/removeUserFromClub", {"memberUserId"}};
    static constexpr Call<Takes<>> JoinClubLeague{"club/joinClubLeague"};
    static constexpr Call<Takes<>> LeaveClubLeague{"club/leaveClubLeague"};

    // What members share. A donation answers with what each member has now given, what was really taken from
    // the donor, and the experience, coins and tokens that it earned.
    static constexpr Call<Takes<std::string>, std::shared_ptr<UserClubMaterialRequest>>
        CreateClubMaterialRequest{"club/createClubMaterialRequest", {"materialId"}, {"materialRequest"}};
    // The amount is what the donor offers, and finalAmount is what counts: if 10 are offered and
    // finalAmount is 6, the donor's stock goes down by 6. The last four answers share one type, so
    // only their order keeps coins from being read as experience.
    static constexpr Call<
        Takes<std::string, int32_t>, OrderedMap<std::string, int32_t>, int32_t, int32_t, int32_t, int32_t>
        DonateMaterial{
            "club/donateMaterial",
            {"requestId", "amount"},
            {"donatedAmount", "finalAmount", "xpReceived", "coinsReceived", "levelUpTokens"}};
    static constexpr Call<Takes<std::string>> SendClubChatMessage{"club/sendClubChatMessage", {"text"}};

    // Moderators.
    static constexpr Call<Takes<std::string>> ResetClubName{"club/resetClubName", {"clubId"}, {}, 60};
    // The empty braces stand for the answers, of which there are none. They have to stay so that
    // the number after them remains the fourth value.
    static constexpr Call<Takes<std::string>> ResetClubDescription{
        "club/resetClubDescription", {"clubId"}, {}, 60};
    static constexpr Call<Takes<std::string>> ResetPendingReports{"club/resetPendingReports", {"clubId"}};
};

}
