// The rows of the club league: clubs of the group, and levels of the season.
#include <algorithm>

#include "src/client/session/Assets.h"
#include "src/client/session/DataController.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/session/levels/LevelMenu.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/features/clubs/ClubLeaguePage.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(ClubLeagueClubItem)
REGISTER_COMPONENT(ClubLeagueLevelItem)

namespace {

// The three clubs with the fewest points on the level, one line each. Of equals the older one is first.
std::string GetBestClubs(const std::string& levelId) {
    // Without club data there is nothing to rank, and the label stays empty.
    const auto& clubData = Session().ClubData;
    if (!clubData) return "";
    const int season = clubData->clubLeagueSeason.season;
    const auto points = [&](const Club& club) {
        // A club with no entry for the level counts as 0, which sorts before any positive number.
        return club.GetClubLeagueData(season).pointsByLevel.GetOr(levelId, 0);
    };
    std::vector<Club> clubs = clubData->GetLeagueClubs();
    // Compares points first and the creation date only among equals: of clubs with 5, 3 and 3
    // points the two with 3 lead, the older of them in front. The list is a local copy, so the
    // session keeps its own order.
    std::ranges::stable_sort(
        clubs, {}, [&](const Club& club) { return std::pair(points(club), club.creationDate); });
    std::string lines;
    // Two clubs give two lines, and none gives an empty text. The line break stands before each
    // line but the first, so none is left over at the end.
    for (size_t n = 0; n < std::min<size_t>(clubs.size(), 3); ++n) {
        // The name is escaped because the label reads tags, such as the color below, and a
        // player's text could otherwise change how the line looks.
        lines += (n > 0 ? "\n" : "") + std::to_string(n + 1) + ". " + EscapeTags(clubs[n].name) +
                 "  <color=#B194FF>" + std::to_string(points(clubs[n])) + "</color>";
    }
    return lines;
}

}

void ClubLeagueClubItem::Initialize(const ClubLeagueClubItemData& data) {
    const Club& club = data.club;
    // Kept for the click and the long press, which look the club up by its id.
    clubId = club.id;
    const auto& clubData = Session().ClubData;
    // Without club data season 0 is asked for, so the rest of the row needs no branch of its own.
    const ClubLeagueData& standing = club.GetClubLeagueData(clubData ? clubData->clubLeagueSeason.season : 0);
    // The player's own club stands out from the others.
    Get<StyledBox>()->SetStyle(clubId == Session().User->club.clubId ? "my row" : "row");
    place->Initialize(data.position);
    clubIconView->Initialize(club.clubIcon);
    fillPromotionGo->SetActive(standing.fillPromotion);
    nameLabel->SetText(club.name);
    memberLabel->SetText(
        std::to_string(club.memberCount) + "/" + std::to_string(Constants::MAX_CLUB_MEMBERS));
    pointsLabel->SetText(std::to_string(standing.points));
}

void ClubLeagueClubItem::OnClickSelect() { TooltipBuilder::ShowClub(clubId); }
void ClubLeagueClubItem::OnLongPressTooltip() { TooltipBuilder::ShowClubTooltip(clubId, *object); }

void ClubLeagueLevelItem::Initialize(const ClubLeagueLevel& newLevel) {
    level = newLevel;
    thumbnailImage->SetSprite(Assets::Instance().GetLevelThumbnail(level.id, level.thumbnail));
    nameLabel->SetText(level.name);
    // A first version goes unmarked: 1 gives an empty text, 2 gives "v2".
    versionLabel->SetText(level.version < 2 ? "" : "v" + std::to_string(level.version));
    authorLabel->SetText(level.authorDisplayName);
    medalIcon->Initialize(Session().GetLevelMedal(level.id, level.version));
    bestClubsLabel->SetText(GetBestClubs(level.id));
}

void ClubLeagueLevelItem::OnClickPlay() {
    const auto& clubData = Session().ClubData;
    // Missing club data is treated like a player who can't take part: the alert comes and no level
    // starts.
    if (clubData && clubData->canParticipateInClubLeague) {
        return LevelActions::Play(level, ContextOrigin::CLUB_LEAGUE);
    }
    ShowAlert("cant_participate_in_club_league");
}

// One that comes with the game can't be reported or deleted.
void ClubLeagueLevelItem::OnLongPressTooltip() {
    // Looked up by id; if the catalogue has the level, its own record is used for the menu instead
    // of the row's copy.
    const StockLevel* shipped = GetCatalogues().levels.Find(level.id);
    LevelMenu::Show(shipped ? ListedLevel(*shipped) : ListedLevel(level), *object);
}

void ClubLeagueLevelItem::OnClickAuthorInfo() {
    // A level without an author id has no one to show, so the tap does nothing.
    if (!level.authorId.empty()) TooltipBuilder::ShowUser(level.authorId);
}

}
