#include "src/client/session/social/PlayerItem.h"

#include "src/client/session/DataController.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

REGISTER_COMPONENT(PlayerItem)

namespace {

void Show(Label& label, const std::string& text) {
    label.object->SetActive(!text.empty());
    label.SetText(text);
}
void Show(Object& element, Label& label, std::optional<int> number) {
    element.SetActive(number.has_value());
    label.SetText(std::to_string(number.value_or(0)));
}

}

void PlayerItem::Initialize(const PlayerItemData& newData) {
    data = newData;
    const BasicUser& user = data.user;
    const bool isMine = !user.id.empty() && user.id == Session().User->id;
    Get<StyledBox>()->SetStyle(isMine ? "my row" : "row");
    const bool hasLooks =
        !user.playerIcon.empty() || !user.skin.empty();  // of blocked players none are known
    portrait->SetActive(hasLooks);
    if (hasLooks) {
        playerIconView->Initialize(user.playerIcon);
        skinView->Initialize(user.skin);
    }
    displayNameLabel->SetText(user.displayName);
    // Below the name there is more room for the club, unless the list tells something else there.
    const bool isClubBelow = data.line.empty() && !data.showsPresence;
    Show(*clubLabel, isClubBelow ? "" : user.clubName);
    tag->SetActive(!data.tag.empty());
    tagLabel->SetText(data.tag);
    leaderGo->SetActive(data.isLeader);
    if (data.showsPresence) {
        Get<PresenceView>()->Initialize(user.id, true);
    } else {
        Get<PresenceView>()->Clear();
        lineLabel->SetColor(PaletteColor("secondaryTextColor"));
        Show(*lineLabel, isClubBelow ? user.clubName : data.line);
    }
    // Newcomers have none yet; its place stays, so that columns stay columns.
    league->SetActive(data.trophies || data.reports || !data.league.empty());
    leagueIcon->InitializeLeague(data.league);
    Show(*trophies, *trophyLabel, data.trophies);
    Show(*materials, *materialLabel, data.materials);
    Show(*reports, *reportLabel, data.reports);
}

void PlayerItem::OnClickSelect() {
    // It may fill this row anew.
    if (const auto select = data.select) return select();
    if (!data.user.id.empty()) TooltipBuilder::ShowUser(data.user.id);
}

void PlayerItem::OnLongPressTooltip() {
    if (data.user.id.empty()) return;
    // These rows are wide: the menu hangs at their button.
    TooltipBuilder::ShowUserTooltip(
        data.user.id, *menuButton, data.options ? data.options() : TooltipBuilder::Options{},
        {.side = TooltipSide::LEFT});
}

}
