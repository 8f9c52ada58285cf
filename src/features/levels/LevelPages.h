// Tabs, each with a source of levels. Those that the player hasn't unlocked yet stay closed.
#pragma once

#include "engine/controls/Toggle.h"
#include "src/client/session/levels/LevelListView.h"

namespace Brastel {

class LevelPages final : public Component {
public:
    void Initialize();  // the one that was shown last comes first
    void UpdateUI();
    void OnChoose(int index);

private:
    DESCRIBED_PRIVATELY(LevelPages)
    bool IsOpen(int index) const;

    Ref<ToggleGroup> tabs;
    std::vector<std::string> tabTexts;  // keys
    std::vector<Ref<LevelListView>> views;
    int current = 0;
};
DESCRIBE(LevelPages, tabs, tabTexts, views, OnChoose)

}
