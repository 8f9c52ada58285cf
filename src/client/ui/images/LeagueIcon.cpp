/*
 * Finds a league in the constant lists and shows its sprite, plate and number. The three
 * Initialize methods differ only in the list and key they search; all end in Show, where null
 * hides the whole object.
 */
#include "src/client/ui/images/LeagueIcon.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(LeagueIcon)

namespace {

template <class League, class Id>
const League* Find(const std::vector<League>& leagues, Id League::* key, const auto& wanted) {
    // The pointer leads into the list itself, so nothing is copied.
    auto found = std::ranges::find(leagues, wanted, key);
    return found == leagues.end() ? nullptr : &*found;
}

}

template <class T>
void LeagueIcon::Show(const T* league) {
    object->SetActive(league != nullptr);
    if (!league) return;
    icon->SetSprite(Content::Current().Get<Sprite>(league->GetSprite()));
    const std::string number = NumberOf(*league);
    plate->object->SetActive(!number.empty());
    // The style is the id up to its first underscore: "gold_2" gives "gold league". An id without
    // one is used whole.
    plate->SetStyle(league->id.substr(0, league->id.find('_')) + " league");
    numberLabel->SetText(number);
}

void LeagueIcon::InitializeLeague(std::string_view league) {
    Show(league == "training" ? nullptr : Find(Constants::LEAGUES, &League::id, league));
}
void LeagueIcon::InitializeClubLeague(int32_t leagueNum) {
    Show(Find(Constants::CLUB_LEAGUES, &GenericLeague::num, leagueNum));
}
void LeagueIcon::InitializeCompetitiveLeague(int32_t leagueNum) {
    Show(Find(Constants::COMPETITIVE_LEAGUES, &GenericLeague::num, leagueNum));
}

}
