// Accounts: who players are, how they look, what they have set, and what moderators do about them.
#pragma once

#include "src/shared/records/calls/ServiceCall.h"

namespace Brastel {

// An enum can be declared ahead of its definition only with its underlying type, and that type
// must be the same in both places: changing int32_t here or there alone does not compile where
// both are seen.
enum class Country : int32_t;
enum class Language : int32_t;
enum class PenaltyType : int32_t;
// The rows only name these records as template arguments, so incomplete types are enough. Code
// that builds or reads one of them must include its definition.
struct CosmeticShowcase;
struct InitialData;
struct LocalLevelProgress;
struct SearchUser;
struct User;
struct UserAttribution;
struct UserInventory;
struct UserNotificationSettings;
struct UserPenalty;
struct UserProfile;
struct UserTutorial;

// Side decides what each row becomes. It must accept a result type, a Takes and any number of
// answer types, and be constructible at compile time from the braces written below.
template <template <class...> class Side>
struct UserCalls {
    // Puts the result type first, so that a row writes only its Takes and its answers. ServiceCall
    // is defined just for that order: Takes must follow the result directly.
    template <class... Types>
    using Call = Side<UserServiceResult, Types...>;

    // Reading. Pages go on after the last row that the caller has; the first one follows none.
    static constexpr Call<Takes<std::string>, std::shared_ptr<User>> GetUser{
        "user/getUser", {"userId"}, {"user"}};
    // With several texts in a row the compiler cannot notice swapped names, so compare them with
    // the types by hand. In a ServiceCall one name too many does not compile, but one too few
    // leaves a null pointer at the end.
    static constexpr Call<Takes<std::string, std::string, std::string>, std::vector<SearchUser>> GetUsers{
        "user/getUsers", {"displayName", "lastUserId", "lastDisplayName"}, {"users"}};
    static constexpr Call<Takes<std::vector<std::string>>, std::vector<User>> GetSpecificUsers{
        "user/getSpecificUsers", {"userIds"}, {"users"}};
    static constexpr Call<Takes<std::string>, std::shared_ptr<UserProfile>> GetUserProfile{
        "user/getUserProfile", {"userId"}, {"userProfile"}};
    // Answers with the same record as InitializeUser, but for a user id that the caller gives, and
    // without language or attribution.
    static constexpr Call<Takes<std::string, std::string>, std::shared_ptr<InitialData>> GetUserInitialData{
        "user/getUserInitialData", {"userId", "appVersion"}, {"initialData"}};
    // The two values that mark the place have to come from the same last row. For the first page
    // the empty id goes out as null.
    static constexpr Call<Takes<std::string, int32_t>, std::vector<User>> GetTopReportedUsers{
        "user/getTopReportedUsers", {"lastUserId", "lastPendingReports"}, {"users"}};

    // The session.
    static constexpr Call<Takes<Language, std::string, UserAttribution>, std::shared_ptr<InitialData>>
        InitializeUser{"user/initializeUser", {"language", "appVersion", "attribution"}, {"initialData"}};
    // Without answer types the list of answers has no elements and may be left out. A row that has
    // one must name it, since an AnswerMember cannot be made without a name.
    static constexpr Call<Takes<UserTutorial>> UpdateTutorial{"user/updateTutorial", {"tutorial"}};
    // Medals by level id and version.
    static constexpr Call<Takes<OrderedMap<std::string, OrderedMap<int32_t, LocalLevelProgress>>>>
        UpdateUserProgress{"user/updateUserProgressV2", {"pendingLevelProgresses"}};
    // The inventory comes only when its offers have changed.
    static constexpr Call<Takes<>, bool, std::shared_ptr<UserInventory>> CheckShopOffers{
        "user/checkShopOffers", {}, {"offersChanged", When("offersChanged", "userInventory")}};
    // An empty token reaches the server as null, like other empty texts.
    static constexpr Call<Takes<std::string>> SetPushToken{"user/setPushToken", {"pushToken"}};
    // No argument says which account is meant, and nothing is posted.
    static constexpr Call<Takes<>> DeleteUser{"user/deleteUser"};

    // The player's looks and settings.
    static constexpr Call<Takes<std::string, bool>> SetDisplayName{
        "user/setDisplayName", {"displayName", "free"}};
    static constexpr Call<Takes<Country>> SetCountry{"user/setCountry", {"country"}};
    static constexpr Call<Takes<std::string>> SetProfileBackground{
        "user/setProfileBackground", {"profileBackground"}};
    // All five parts go out in one call, and all are texts: a swapped pair would compile and put a
    // skin in the wrong place.
    static constexpr Call<Takes<std::string, std::string, std::string, std::string, std::string>>
        SetCosmetics{"user/setCosmetics", {"skin", "gliderSkin", "hookSkin", "trail", "secondaryTrail"}};
    static constexpr Call<Takes<std::string>> SetPlayerIcon{"user/setPlayerIcon", {"playerIcon"}};
    // Neither flag is optional, so a caller that changes one has to give a value for the other
    // too.
    static constexpr Call<Takes<std::string, bool, bool>> UpdateBadge{
        "user/updateBadge", {"badgeId", "favorite", "seen"}};
    static constexpr Call<Takes<int32_t, CosmeticShowcase>> UpdateShowcase{
        "user/updateShowcase", {"index", "showcase"}};
    // The three flags travel together as well, and only their order tells them apart.
    static constexpr Call<Takes<bool, bool, bool>> UpdateSettings{
        "user/updateSettings", {"hidePresence", "blockGroupInvitations", "blockGroupInvitationsInDravcup"}};
    static constexpr Call<Takes<UserNotificationSettings>> UpdateNotificationSettings{
        "user/updateNotificationSettings", {"notificationSettings"}};

    // Accounts elsewhere. A refusal of the statistics page says why.
    static constexpr Call<Takes<std::string>> LinkDiscord{"user/linkDiscord", {"code"}};
    static constexpr Call<Takes<>> UnlinkDiscord{"user/unlinkDiscord"};
    static constexpr Call<Takes<std::string>, std::string> DravStatsLogin{
        "user/dravStatsLogin", {"code"}, {AlsoInErrors("message", "error")}};

    // Moderators.
    static constexpr Call<Takes<std::string>> ResetUserDisplayName{
        "user/resetUserDisplayName", {"targetUserId"}, {}, 60};
    // The penalty comes back as a pointer that may be null, although the member itself is always
    // in the answer.
    static constexpr Call<
        Takes<std::string, PenaltyType, std::string, DateTime>, std::shared_ptr<UserPenalty>>
        AddPenalty{"user/addPenalty", {"targetUserId", "penaltyType", "text", "endDate"}, {"penalty"}};
    static constexpr Call<Takes<std::string, std::string>> DeletePenalty{
        "user/deletePenalty", {"targetUserId", "penaltyId"}};
    // Waits the default 15 seconds, while ResetUserDisplayName above asks for 60. To set a
    // timeout, a row has to write out its answers first, even as empty braces.
    static constexpr Call<Takes<std::string>> ResetPendingReports{
        "user/resetPendingReports", {"targetUserId"}};

    // Developers.
    static constexpr Call<Takes<std::string>> SetSkin{"user/setSkin", {"skin"}};
    // These rows each send a single part of what SetCosmetics sends as a whole.
    static constexpr Call<Takes<std::string>> SetGliderSkin{"user/setGliderSkin", {"gliderSkin"}};
    static constexpr Call<Takes<std::string>> SetHookSkin{"user/setHookSkin", {"hookSkin"}};
    static constexpr Call<Takes<std::string>> SetTrail{"user/setTrail", {"trail"}};
    static constexpr Call<Takes<std::string>> SetSecondaryTrail{"user/setSecondaryTrail", {"secondaryTrail"}};
    static constexpr Call<Takes<int32_t>> SetTrophies{"user/setTrophies", {"trophies"}};
    static constexpr Call<Takes<int32_t>> SetTokens{"user/setTokens", {"tokens"}};
    static constexpr Call<Takes<int32_t>> SetPlatinumTrophies{
        "user/setPlatinumTrophies", {"platinumTrophies"}};
    static constexpr Call<Takes<int32_t>> SetSciencePoints{"user/setSciencePoints", {"sciencePoints"}};
};

}
