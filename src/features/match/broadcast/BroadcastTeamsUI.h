// Presents the two teams of a tournament match, each with its members. Who plays for a country stands in the
// content.
#pragma once

#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/features/match/broadcast/Tournament.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

struct ZPTTeam {
    Country country{};
    std::vector<BasicUser> users;  // the captain first
};
DESCRIBE(ZPTTeam, country, users)

struct ZPTUserItemData {
    BasicUser user;
    bool captain = false;
};

class ZPTUserItem final : public Component, public IPoolItem<ZPTUserItemData> {
public:
    void Initialize(const ZPTUserItemData& data) override;

private:
    DESCRIBED_PRIVATELY(ZPTUserItem)
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel;
    Ref<Object> captainGo;
};
DESCRIBE(ZPTUserItem, playerIconView, skinView, displayNameLabel, clubLabel, captainGo)

class ZPTTeamItem final : public Component, public IPoolItem<ZPTTeam> {
public:
    void Initialize(const ZPTTeam& team) override;

private:
    DESCRIBED_PRIVATELY(ZPTTeamItem)
    Ref<Label> countryLabel;
    Ref<Image> flagIcon;
    Ref<Object> userContainer;

    std::optional<ItemPool<ZPTUserItem, ZPTUserItemData>> userPool;
};
DESCRIBE(ZPTTeamItem, countryLabel, flagIcon, userContainer)

class BroadcastTeamsUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/broadcast_teams";

    void Open() override;
    void Back() override;  // to the play tab
    void UpdateUI();       // after the settings of the tournament have changed

    void OnCreate() override { teamPool.emplace(*teamContainer); }

private:
    DESCRIBED_PRIVATELY(BroadcastTeamsUI)
    Ref<Label> titleLabel;
    Ref<Object> teamContainer;

    std::optional<ItemPool<ZPTTeamItem, ZPTTeam>> teamPool;
};
DESCRIBE_DERIVED(BroadcastTeamsUI, BaseUI, titleLabel, teamContainer)

}
