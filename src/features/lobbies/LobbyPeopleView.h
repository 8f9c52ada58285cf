// Who is in the lobby and what they say: two tabs, the same in the lobby's room and beside a running game.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/social/ChatView.h"
#include "src/features/lobbies/LobbyMemberItem.h"

namespace Brastel {

// A team, or those who watch.
struct LobbyTeamItemData {
    std::string header;  // empty for the only team
    Color color;
    std::vector<LobbyMember> members;
};

class LobbyTeamItem final : public Component, public IPoolItem<LobbyTeamItemData> {
public:
    void Initialize(const LobbyTeamItemData& data) override;

private:
    DESCRIBED_PRIVATELY(LobbyTeamItem)

    Ref<Label> headerLabel;
    Ref<StyledBox> stripe;
    Ref<Object> memberContainer;

    std::optional<ItemPool<LobbyMemberItem, LobbyMember>> memberPool;
};
DESCRIBE(LobbyTeamItem, headerLabel, stripe, memberContainer)

class LobbyPeopleView final : public Component {
public:
    Event<int> onChooseTab;  // chat, members

    void UpdateUI(int tab);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(LobbyPeopleView)
    void PassOnTab(int index) { onChooseTab.Raise(index); }

    Ref<ToggleGroup> tabs;
    Ref<Label> membersToggleLabel;
    Ref<ChatView> chatView;
    Ref<Object> membersPage, teamContainer;

    std::optional<ItemPool<LobbyTeamItem, LobbyTeamItemData>> teamPool;
};
DESCRIBE(
    LobbyPeopleView, tabs, membersToggleLabel, chatView, membersPage, teamContainer, onChooseTab, PassOnTab)

}
