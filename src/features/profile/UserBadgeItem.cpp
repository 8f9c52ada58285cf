/*
 * Draws one badge and lets players choose which of their own badges are favourites. A table maps
 * the type of a badge to its text, the numbers in that text and its colour; UpdateUI looks the
 * entry up and fills the widgets from it. A player's own badges exist twice, in the session and in
 * the open profile, and Change keeps the two in step. Marking as seen changes them at once, while
 * a new favourite is applied only after the server has answered.
 */
#include "src/features/profile/UserBadgeItem.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/session/BadgeController.h"
#include "src/client/session/DataController.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/features/profile/ProfileUI.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/UserProfile.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(UserBadgeItem)

namespace {

// What is told of each kind: a text, and the members of its data that stand in it. Places count from 0 there.
struct BadgeKind {
    BadgeType type;
    const char* text;
    // The order matters: the numbers are handed to the text in this order.
    std::vector<const char*> arguments;
    Color Colors::* color = nullptr;  // null: that of the place
};

const std::vector<BadgeKind>& Kinds() {
    using enum BadgeType;
    constexpr auto PLAIN = &Colors::remainingRanksColor;
    // UNSUPPORTED has to stay the first entry, because UpdateUI falls back to front() for a type
    // that is not in the table.
    static const std::vector<BadgeKind> kinds{
        {UNSUPPORTED, "unsupported", {}, PLAIN},
        {SEASON_WINNER, "badge_season_winner", {"season", "position"}},
        {CUP, "badge_cup", {"ordinal", "division", "position"}},
        {SEASON_LEVEL_MAKER, "badge_season_level_maker", {"season"}, PLAIN},
        {CUP_LEVEL_MAKER, "badge_cup_level_maker", {"ordinal"}, PLAIN},
        {CLUB_LEAGUE_LEVEL_MAKER, "badge_club_league_level_maker", {"season"}, PLAIN},
        {STOCK_LEVEL_MAKER, "badge_stock_level_maker", {"generation"}, PLAIN},
        {ZPT_LEVEL_MAKER, "badge_zpt_level_maker", {"year"}, PLAIN},
        {EVENT_LEVEL_MAKER, "badge_event_level_maker", {}, PLAIN},
        {HALLOWEEN_RACE_WINNER, "badge_halloween_race_winner", {"position"}, &Colors::halloweenBadgeColor},
        {CHRISTMAS_RACE_WINNER, "badge_christmas_race_winner", {"position"}, &Colors::christmasBadgeColor},
        {SPACE_RACE_WINNER, "badge_space_race_winner", {"position"}, &Colors::spaceBadgeColor},
        {COMPETITIVE_1V1_WINNER, "badge_season_winner", {"season", "position"}},
        {COMPETITIVE_2V2_WINNER, "badge_season_winner", {"season", "position"}},
        {ZPT_WINNER, "badge_zpt_winner", {"year", "position"}},
    };
    return kinds;
}

int NumberOf(const UserBadge& badge, std::string_view name) {
    // A member that is missing or not an integer reads as 0, so data of an unexpected shape does
    // not stop the badge from being drawn.
    const Json* number = badge.data.Find(name);
    return number && number->GetKind() == Json::Kind::INTEGER ? number->ToInt32() : 0;
}

std::string GetText(const UserBadge& badge, const BadgeKind& kind) {
    std::vector<Json> arguments;
    for (const std::string_view name : kind.arguments) {
        // Places and divisions are shown counting from 1, other numbers as they are: ordinal 5,
        // division 1 and position 2 become 5, 2 and 3.
        const bool isPlace = name == "position" || name == "division";
        arguments.emplace_back(NumberOf(badge, name) + (isPlace ? 1 : 0));
    }
    return Localization::GetText(kind.text, arguments);
}

Color GetColor(const UserBadge& badge, const BadgeKind& kind) {
    const Colors& colors = GetColors();
    // A colour in the table wins over the place, so a Halloween winner in first place gets
    // halloweenBadgeColor and not gold.
    if (kind.color) return colors.*kind.color;
    switch (NumberOf(badge, "position")) {
        case 0:
            return colors.goldColor;
        case 1:
            return colors.silverColor;
        case 2:
            return colors.bronzeColor;
        default:
            return colors.remainingRanksColor;
    }
}

// The prefixes must be the same as those MarkAsSeen gives to ClearAlerts, else the dots would not
// match. A favourite with id "7" has the key "favoriteBadges_7".
std::string AlertKey(const UserBadge& badge, bool favorite) {
    return (favorite ? "favoriteBadges_" : "nonFavoriteBadges_") + badge.id;
}

// The profile shows a copy of the player's own badges: both change, else the next one shows the old state.
void Change(const std::string& badgeId, const std::function<void(UserBadge&)>& change) {
    auto* shown = Dialogs::FindOpen<ProfileUI>();
    // The profile of another player is left alone, as the change concerns the player's own badges.
    if (shown && shown->FromHome) {
        if (UserBadge* badge = FindBy(shown->UserProfile->badges, &UserBadge::id, badgeId)) change(*badge);
    }
    // `change` can run once for each copy, so it should set fixed values, as both callers here do,
    // and not toggle them.
    if (UserBadge* badge = FindBy(Session().User->badges, &UserBadge::id, badgeId)) {
        change(*badge);
    }
}

}

void UserBadges::MarkAsSeen(UserProfile& profile, bool favorite) {
    BadgeController::Instance().ClearAlerts(favorite ? "favoriteBadges_" : "nonFavoriteBadges_");
    for (const UserBadge& badge : profile.badges) {
        // Only unseen badges of the wanted group cause a call to the server, so showing the same
        // page again sends nothing for them.
        if (badge.seen || badge.favorite != favorite) continue;
        UserService::UpdateBadge(badge.id, favorite, true);
        // This may alter an element of the very list being looped over. Only a flag changes and
        // the list keeps its size, so the loop stays valid.
        Change(badge.id, [](UserBadge& one) { one.seen = true; });
    }
}

void UserBadgeItem::Initialize(const UserBadge& newBadge) {
    // The parameter hides the member newBadge, which is the dot. The copy is kept because UpdateUI
    // runs again after a click.
    badge = newBadge;
    UpdateUI();
}

void UserBadgeItem::UpdateUI() {
    const BadgeKind* kind = FindBy(Kinds(), &BadgeKind::type, badge.type);
    // The icon below is chosen by kind->type and not badge.type, so an unknown type gets the
    // picture of UNSUPPORTED as well as its text.
    if (!kind) kind = &Kinds().front();
    containerImage->SetColor(GetColor(badge, *kind));
    iconImage->SetSprite(Content::Current().Get<Sprite>(UiSprite("badges", LowerCaseName(kind->type))));
    label->SetText(GetText(badge, *kind));

    const auto* profile = Dialogs::FindOpen<ProfileUI>();
    const bool isOwn = profile && profile->FromHome;
    // The list of all badges uses the keys of the non-favourites and the profile page those of the
    // favourites, so each place has dots of its own.
    newBadge->SetKey(isOwn ? AlertKey(badge, !showFavoriteForLocalUser) : "");
    favoriteGo->SetActive(showFavoriteForLocalUser && isOwn);
    favoriteSelectedGo->SetActive(badge.favorite);
}

void UserBadgeItem::OnClickFavorite() {
    auto* profile = Dialogs::FindOpen<ProfileUI>();
    if (!profile) return;
    const auto favorites = std::ranges::count(profile->UserProfile->badges, true, &UserBadge::favorite);
    // The last favourite cannot be removed, and none can be added once the maximum is reached.
    // With one favourite, clicking that one shows the toast, while clicking another badge adds it
    // if the maximum is above 1.
    if (badge.favorite ? favorites == 1 : favorites >= Constants::MAX_FAVORITE_BADGES) {
        return ShowToast("badge_highlight_min_max", 1, Constants::MAX_FAVORITE_BADGES);
    }
    UserService::UpdateBadge(
        badge.id, !badge.favorite, true,
        WhenAnswered(nullptr, [self = Ref(this), id = badge.id, favorite = !badge.favorite] {
            // `favorite` was worked out at the click, so the answer applies the state that was
            // sent, whatever the item shows by now.
            Change(id, [=](UserBadge& one) {
                one.favorite = favorite;
                one.seen = true;
            });
            // Items are pooled: by the time of the answer this one may be gone or show a different
            // badge, which must not take over the new state.
            if (self && self->badge.id == id) {
                self->badge.favorite = favorite;
                self->UpdateUI();
            }
            // Fills the visible page again, so that the statistics page lists the new set of
            // favourites.
            if (auto* shown = Dialogs::FindOpen<ProfileUI>()) shown->UpdateUI();
        }));
}

}
