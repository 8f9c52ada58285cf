// The levels that come with the game and the ranked ones, to practise.
#pragma once

#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/features/levels/LevelPages.h"

namespace Brastel {

class LevelListUI final : public LevelListUIBase {
public:
    void Open() override;
    void Back() override;  // to the play tab

private:
    DESCRIBED_PRIVATELY(LevelListUI)
    Ref<LevelPages> pages;
};
DESCRIBE_DERIVED(LevelListUI, BaseUI, pages)

// All sources of levels, to choose one for a lobby.
class LevelPickerUI final : public LevelPickerUIBase {
public:
    using Callback = std::function<void(const std::string& levelId, int32_t levelVersion)>;
    void Open(Callback newCallback) override;  // only called back with a choice
    void SelectLevel(const std::string& levelId, int32_t levelVersion) override;

private:
    DESCRIBED_PRIVATELY(LevelPickerUI)
    Ref<LevelPages> pages;
    Callback callback;
};
DESCRIBE_DERIVED(LevelPickerUI, BaseUI, pages)

}
