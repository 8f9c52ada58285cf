/*
 * Fills the page that presents both teams of a match. UpdateUI reads the teams from a JSON text in
 * the content, keyed by country, picks the two named in the local data and hands them to a pool of
 * team items; each of these fills a pool of its own with its members.
 */
#include "src/features/match/broadcast/BroadcastTeamsUI.h"

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "src/client/local/LocalData.h"

namespace Brastel {

REGISTER_COMPONENT(ZPTUserItem)
REGISTER_COMPONENT(ZPTTeamItem)
REGISTER_COMPONENT(BroadcastTeamsUI)

void ZPTUserItem::Initialize(const ZPTUserItemData& data) {
    playerIconView->Initialize(data.user.playerIcon);
    skinView->Initialize(data.user.skin);
    displayNameLabel->SetText(data.user.displayName);
    captainGo->SetActive(data.captain);
    clubLabel->object->SetActive(!data.user.clubName.empty());
    clubLabel->SetText(data.user.clubName);
}

void ZPTTeamItem::Initialize(const ZPTTeam& team) {
    Tournament::ShowCountry(*countryLabel, *flagIcon, team.country);
    std::vector<ZPTUserItemData> users;
    // The list is still empty when the first user is added, so that one alone becomes captain:
    // three users give true, false, false.
    for (const BasicUser& user : team.users) users.push_back({user, users.empty()});
    if (!userPool) userPool.emplace(*userContainer);
    userPool->Set(users);
}

void BroadcastTeamsUI::Open() {
    BaseUI::Open();
    Tournament::CalmBackground();
    UpdateUI();
}

void BroadcastTeamsUI::Back() {
    BaseUI::Back();
    Tournament::ReturnToMenu();
}

void BroadcastTeamsUI::UpdateUI() {
    titleLabel->SetText(Tournament::GetTitle());
    teamPool->Reset();
    const auto text = Content::Current().Get<std::string>("data/zpt-2023-teams");
    if (!text) return Log::Error("error loading zpt teams");
    const auto teams = FromJson<OrderedMap<Country, ZPTTeam>>(Json::Parse(*text));
    const LocalData& data = LocalData::Instance();
    const ZPTTeam *first = teams.Find(data.zptTeam1), *second = teams.Find(data.zptTeam2);
    // Both countries must be found, or neither team is shown.
    if (first && second) teamPool->Set({*first, *second});
}

}
