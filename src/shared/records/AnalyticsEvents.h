// The vocabulary of the statistics: what is known of a player, and what can happen.
#pragma once

namespace Brastel::Analytics {

// Of the player, set once a session.
inline constexpr const char* USER_PROPERTY_COUNTRY = "country";
// Being inline, each name is one object for the whole program, however many sources include it.
// They are plain pointers, so compare them by their text and not with ==.
inline constexpr const char* USER_PROPERTY_LANGUAGE = "language";
inline constexpr const char* USER_PROPERTY_LEVEL = "level";
inline constexpr const char* USER_PROPERTY_TROPHIES = "trophies";
// A key of its own beside "trophies"; neither name stands for the other.
inline constexpr const char* USER_PROPERTY_MAX_TROPHIES = "max_trophies";
inline constexpr const char* USER_PROPERTY_LEAGUE = "league";
inline constexpr const char* USER_PROPERTY_COINS = "coins";
inline constexpr const char* USER_PROPERTY_DIAMONDS = "diamonds";
inline constexpr const char* USER_PROPERTY_PLATINUM_TROPHIES = "platinum_trophies";
inline constexpr const char* USER_PROPERTY_APP_VERSION = "app_version";
// Easily mixed up with "app_version", which is a separate key.
inline constexpr const char* USER_PROPERTY_START_APP_VERSION = "start_app_version";
// The three kinds of link have a key each, so a player can have several of them at once.
inline constexpr const char* USER_PROPERTY_LINKED_WITH_GOOGLE_PLAY = "linked_with_google_play";
inline constexpr const char* USER_PROPERTY_LINKED_WITH_APPLE = "linked_with_apple";
inline constexpr const char* USER_PROPERTY_LINKED_WITH_EMAIL = "linked_with_email";
inline constexpr const char* USER_PROPERTY_ATTRIBUTION_CAMPAIGN = "attribution_campaign";
// The value does not follow the constant's name: the key is plain "campaign", while
// "attribution_campaign" belongs to the constant above it.
inline constexpr const char* USER_PROPERTY_ATTRIBUTION_CAMPAIGN_ALT = "campaign";
inline constexpr const char* USER_PROPERTY_ATTRIBUTION_CAMPAIGN_ALT_HASH = "campaign_hash";
// The key has nothing in common with the constant's name. Whoever looks for it in recorded data
// has to search for this word, and for "saturn_hash" for the next one.
inline constexpr const char* USER_PROPERTY_ATTRIBUTION_CAMPAIGN_HIDDEN = "saturn";
inline constexpr const char* USER_PROPERTY_ATTRIBUTION_CAMPAIGN_HIDDEN_HASH = "saturn_hash";
inline constexpr const char* USER_PROPERTY_STORE = "store";
inline constexpr const char* USER_PROPERTY_NOTIFICATIONS_ENABLED = "notifications_enabled";

// Sign-in and account
inline constexpr const char* EVENT_LOGIN = "login";
// The name does not say what was linked, unlike the user properties, which have a key for each
// kind.
inline constexpr const char* EVENT_LINK = "link";
inline constexpr const char* EVENT_UNLINK = "unlink";
inline constexpr const char* EVENT_LOGOUT = "logout";
inline constexpr const char* EVENT_DELETE_ACCOUNT = "delete_account";

// Tutorial
inline constexpr const char* EVENT_TUTORIAL_START = "tutorial_start";
// A pattern, the only one in this list: {0} has to be filled in before the name is used. With 3 it
// becomes "tutorial_level_complete_3", so every value put in makes an event name of its own, and a
// count over all of them has to go by the common beginning.
inline constexpr const char* EVENT_TUTORIAL_LEVEL_COMPLETE = "tutorial_level_complete_{0}";
// It does not begin like the names for single levels, so a search for "tutorial_level_complete_"
// leaves it out.
inline constexpr const char* EVENT_TUTORIAL_COMPLETE = "tutorial_complete";

// Play
inline constexpr const char* EVENT_PLAY_LEVEL = "play_level";
// Each kind of start has its own name, so a total of starts has to add them up. The names for
// cancelling put the verb last: "start_race" goes with "race_canceled".
inline constexpr const char* EVENT_START_RACE = "start_race";
inline constexpr const char* EVENT_START_TEAM_SURVIVAL_RACE = "start_team_survival_race";
inline constexpr const char* EVENT_START_CUP = "start_cup";
inline constexpr const char* EVENT_RACE_CANCELED = "race_canceled";
inline constexpr const char* EVENT_TEAM_SURVIVAL_RACE_CANCELED = "team_survival_race_canceled";
// The value is shorter than the constant: "rounds_canceled", without "race", which breaks the
// pattern of the two above.
inline constexpr const char* EVENT_ROUNDS_RACE_CANCELED = "rounds_canceled";
// No event for the start of a practice session stands beside it, so these names give no pair to
// compare.
inline constexpr const char* EVENT_END_PRACTICE_SESSION = "end_practice_session";
inline constexpr const char* EVENT_SET_PRACTICE_GHOST = "set_practice_ghost";
inline constexpr const char* EVENT_JOIN_QUEUE = "join_queue";
// The counterpart of "join_queue". Leaving has its own name, so a count of joins alone does not
// tell who stayed.
inline constexpr const char* EVENT_LEAVE_QUEUE = "leave_queue";
inline constexpr const char* EVENT_VIEW_REPLAY = "view_replay";
inline constexpr const char* EVENT_VIEW_RACE_RUNS = "view_race_runs";
inline constexpr const char* EVENT_LIKE_LEVEL = "like_level";
// Taking back a like is an event too and does not undo the first: 10 of "like_level" and 3 of this
// leave 7 likes.
inline constexpr const char* EVENT_UNLIKE_LEVEL = "unlike_level";
inline constexpr const char* EVENT_SEND_EMOTE = "send_emote";

// Levels, leaderboards and runs
inline constexpr const char* EVENT_OPEN_EDITOR = "open_editor";
inline constexpr const char* EVENT_UPLOAD_LEVEL = "upload_level";
inline constexpr const char* EVENT_BROWSE_LEVELS = "browse_levels";
inline constexpr const char* EVENT_BROWSE_TROPHY_LEADERBOARD = "browse_trophy_leaderboard";
inline constexpr const char* EVENT_BROWSE_RUNS = "browse_runs";
// Counted apart from "browse_runs"; a total needs both.
inline constexpr const char* EVENT_BROWSE_TEAM_SURVIVAL_RUNS = "browse_team_survival_runs";

// Profile and cosmetics
inline constexpr const char* EVENT_VIEW_LOCAL_PROFILE = "view_local_profile";
// Local and remote profiles are told apart by name, so views of profiles are the sum of two
// events.
inline constexpr const char* EVENT_VIEW_REMOTE_PROFILE = "view_remote_profile";
inline constexpr const char* EVENT_SET_COSMETICS = "set_cosmetics";
inline constexpr const char* EVENT_UPDATE_SHOWCASE = "update_showcase";
inline constexpr const char* EVENT_SET_PLAYER_ICON = "set_player_icon";
inline constexpr const char* EVENT_SET_PROFILE_BACKGROUND = "set_profile_background";
// Not to be confused with the user property "country": this names an action, the other a state of
// the player.
inline constexpr const char* EVENT_SET_COUNTRY = "set_country";
inline constexpr const char* EVENT_SET_DISPLAY_NAME = "set_display_name";
inline constexpr const char* EVENT_SEARCH_USERS = "search_users";

// Clubs
inline constexpr const char* EVENT_BROWSE_CLUBS = "browse_clubs";
inline constexpr const char* EVENT_CREATE_CLUB = "create_club";
inline constexpr const char* EVENT_UPDATE_CLUB = "update_club";
inline constexpr const char* EVENT_JOIN_CLUB = "join_club";
// Begins the chain of a request, which goes on with the cancel, accept and reject events that end
// in "club_request". Unlike its neighbours the value has no verb of its own.
inline constexpr const char* EVENT_CLUB_REQUEST = "club_request";
inline constexpr const char* EVENT_CANCEL_CLUB_REQUEST = "cancel_club_request";
inline constexpr const char* EVENT_ACCEPT_CLUB_INVITATION = "accept_club_invitation";
inline constexpr const char* EVENT_REJECT_CLUB_INVITATION = "reject_club_invitation";
// Begins the other chain, that of an invitation. Its later steps end in "club_invitation", so the
// two chains can be told apart by their endings.
inline constexpr const char* EVENT_INVITE_USER_TO_CLUB = "invite_user_to_club";
inline constexpr const char* EVENT_CANCEL_CLUB_INVITATION = "cancel_club_invitation";
inline constexpr const char* EVENT_ACCEPT_CLUB_REQUEST = "accept_club_request";
inline constexpr const char* EVENT_REJECT_CLUB_REQUEST = "reject_club_request";
inline constexpr const char* EVENT_SET_USER_CLUB_ROLE = "set_user_club_role";
inline constexpr const char* EVENT_REMOVE_USER_FROM_CLUB = "remove_user_from_club";
inline constexpr const char* EVENT_LEAVE_CLUB = "leave_club";
inline constexpr const char* EVENT_JOIN_CLUB_LEAGUE = "join_club_league";
inline constexpr const char* EVENT_LEAVE_CLUB_LEAGUE = "leave_club_league";
// A request for material, not to be counted with those that end in "club_request".
inline constexpr const char* EVENT_CREATE_MATERIAL_REQUEST = "create_material_request";
inline constexpr const char* EVENT_DONATE_MATERIAL = "donate_material";

// Friends and lobbies
inline constexpr const char* EVENT_ADD_FRIEND = "add_friend";
inline constexpr const char* EVENT_REMOVE_FRIEND = "remove_friend";
inline constexpr const char* EVENT_BLOCK_USER = "block_user";
inline constexpr const char* EVENT_UNBLOCK_USER = "unblock_user";
inline constexpr const char* EVENT_CREATE_LOBBY = "create_lobby";
inline constexpr const char* EVENT_UPDATE_LOBBY = "update_lobby";

// Shop, rewards and inventory (all paid with in-game currencies)
inline constexpr const char* EVENT_BUY_BOX = "buy_box";
inline constexpr const char* EVENT_BUY_COINS = "buy_coins";
inline constexpr const char* EVENT_BUY_DAILY_OFFER = "buy_daily_offer";
inline constexpr const char* EVENT_BUY_SKIN_OFFER = "buy_skin_offer";
inline constexpr const char* EVENT_BUY_PLATINUM_SKIN = "buy_platinum_skin";
inline constexpr const char* EVENT_BUY_STAR_SKIN = "buy_star_skin";
inline constexpr const char* EVENT_BUY_TOKEN_DOUBLERS = "buy_token_doublers";
// An exact search for "buy_offer" finds this one alone. Daily, skin and the four themed offers
// have names of their own, and a total has to add them.
inline constexpr const char* EVENT_BUY_OFFER = "buy_offer";
inline constexpr const char* EVENT_BUY_PIRATE_EVENT_OFFER = "buy_pirate_event_offer";
inline constexpr const char* EVENT_BUY_HALLOWEEN_EVENT_OFFER = "buy_halloween_event_offer";
inline constexpr const char* EVENT_BUY_CHRISTMAS_EVENT_OFFER = "buy_christmas_event_offer";
inline constexpr const char* EVENT_BUY_EASTER_EVENT_OFFER = "buy_easter_event_offer";
inline constexpr const char* EVENT_CLAIM_PROMO_CODE = "claim_promo_code";
// Named as a claim and not as a purchase, so a search for names that begin with "buy_" passes over
// it.
inline constexpr const char* EVENT_CLAIM_AD_OFFER = "claim_ad_offer";
inline constexpr const char* EVENT_REFILL_TOKENS = "refill_tokens";
inline constexpr const char* EVENT_DUPLICATE_REWARD = "duplicate_reward";
inline constexpr const char* EVENT_CRAFT_TRAIL = "craft_trail";
inline constexpr const char* EVENT_SCRAP_MATERIAL = "scrap_material";
inline constexpr const char* EVENT_BUY_MATERIAL_WITH_SCRAPS = "buy_material_with_scraps";
inline constexpr const char* EVENT_BUY_SCIENCE_UPGRADE = "buy_science_upgrade";
inline constexpr const char* EVENT_CLAIM_PREREGISTRATION_REWARD = "claim_preregistration_reward";

// Season pass and trophy road
inline constexpr const char* EVENT_UNLOCK_PASS_STEP = "unlock_pass_step";
inline constexpr const char* EVENT_COMPLETE_PASS = "complete_pass";
inline constexpr const char* EVENT_CLAIM_PASS_REWARD = "claim_pass_reward";
// Differs from "claim_pass_reward" in the middle, so a search for that beginning does not find
// this one.
inline constexpr const char* EVENT_CLAIM_PASS_END_REWARD = "claim_pass_end_reward";
inline constexpr const char* EVENT_SKIP_PASS_STEP = "skip_pass_step";
// Begins with the whole of "skip_pass_step": a search by beginning counts both, an exact one keeps
// them apart.
inline constexpr const char* EVENT_SKIP_PASS_STEP_FREE = "skip_pass_step_free";
inline constexpr const char* EVENT_REFILL_PASS_REWARD = "refill_pass_reward";
inline constexpr const char* EVENT_CLAIM_TROPHY_ROAD_REWARD = "claim_trophy_road_reward";

// Ads, review and screens
inline constexpr const char* EVENT_INTERSTITIAL_AD_UNAVAILABLE = "interstitial_ad_unavailable";
// An error and an unavailable ad are different events, for both kinds of ad; all failures together
// are the sum of the two.
inline constexpr const char* EVENT_INTERSTITIAL_AD_ERROR = "interstitial_ad_error";
inline constexpr const char* EVENT_REWARDED_AD_UNAVAILABLE = "rewarded_ad_unavailable";
inline constexpr const char* EVENT_REWARDED_AD_ERROR = "rewarded_ad_error";
// Only rewarded ads have a name for this.
inline constexpr const char* EVENT_REWARDED_AD_CANCELED = "rewarded_ad_canceled";
inline constexpr const char* EVENT_ASK_FOR_REVIEW = "ask_for_review";
// One name for screens in general; replays, race runs and profiles have view events of their own.
inline constexpr const char* EVENT_VIEW_UI = "view_ui";

}
