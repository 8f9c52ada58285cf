// The lobby's chat and members beside a running game.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/features/lobbies/LobbyPeopleView.h"

namespace Brastel {

class LobbySideUI final : public LobbySideUIBase {
public:
    void Open() override;
    void Close(std::function<void()> callback = nullptr) override;
    // CurrentTab comes from the base and is passed as a plain int, so the tab enum must keep the
    // order of the tabs in LobbyPeopleView, where the chat comes before the members.
    void UpdateUI() { peopleView->UpdateUI(int(CurrentTab)); }

private:
    DESCRIBED_PRIVATELY(LobbySideUI)
    void OnChooseTab(int index);

    Ref<LobbyPeopleView> peopleView;
};
DESCRIBE_DERIVED(LobbySideUI, BaseUI, peopleView, OnChooseTab)

}
