// The row of a player, the same in every list: friends, club members, search results. A tap opens the
// profile, the button at its end or a long press the menu with all that one can do with a player.
//
//     std::optional<PlayerItemPool> rows;
//     rows.emplace(*friendList);
//     rows->Set({{.user = BasicUser(user), .league = user.league, .trophies = user.trophies}});
//
// What a list doesn't tell of its players is hidden.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/session/social/PresenceView.h"
#include "src/client/session/social/TooltipBuilder.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

struct PlayerItemData {
    BasicUser user;
    std::string tag;             // of the player's part: "Admin"
    bool isLeader = false;       // of the group or the lobby
    std::string line;            // below the name: "2h ago"
    bool showsPresence = false;  // there instead
    std::string league;
    std::optional<int> trophies;
    std::optional<int> materials;                      // given to the club
    std::optional<int> reports;                        // that wait for a moderator
    std::function<TooltipBuilder::Options()> options;  // of the menu, before those that it always has
    std::function<void()> select;                      // instead of the profile
};

class PlayerItem final : public Component, public IPoolItem<PlayerItemData> {
public:
    void Initialize(const PlayerItemData& data) override;
    void OnClickSelect();
    void OnLongPressTooltip();
    const PlayerItemData& Data() const { return data; }

private:
    DESCRIBED_PRIVATELY(PlayerItem)

    Ref<Object> portrait, tag, leaderGo, league, trophies, materials, reports, menuButton;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel, tagLabel, lineLabel, trophyLabel, materialLabel, reportLabel;
    Ref<LeagueIcon> leagueIcon;

    PlayerItemData data;
};
DESCRIBE(
    PlayerItem, portrait, tag, leaderGo, league, trophies, materials, reports, menuButton, playerIconView,
    skinView, displayNameLabel, clubLabel, tagLabel, lineLabel, trophyLabel, materialLabel, reportLabel,
    leagueIcon, OnClickSelect, OnLongPressTooltip)

using PlayerItemPool = ItemPool<PlayerItem, PlayerItemData>;

}
