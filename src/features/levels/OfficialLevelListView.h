// The levels of the game itself: generations of them, each in three difficulties.
#pragma once

#include "engine/controls/Toggle.h"
#include "engine/widgets/Image.h"
#include "src/client/session/levels/LevelListView.h"
#include "src/client/session/levels/StockLevelItem.h"
#include "src/client/ui/lists/LongList.h"

namespace Brastel {

// One generation of them.
class GenerationItem final : public Component, public IPoolItem<int> {
public:
    void Initialize(const int& newGeneration) override;
    void OnClickSelect();  // also the next one, in the days before it starts

private:
    DESCRIBED_PRIVATELY(GenerationItem)

    Ref<Label> nameLabel, detailLabel;
    Ref<MedalIcon> medalIcon;
    int generation = 0;
};
DESCRIBE(GenerationItem, nameLabel, detailLabel, medalIcon, OnClickSelect)

class OfficialLevelListView final : public LevelListView {
public:
    void Initialize() override;
    void UpdateUI() override;

    void SelectGeneration(int generation);  // 0: shows all of them
    // Whose levels are shown: beginners may get those of the first generation under the live one's name.
    int GetLevelGeneration() const;

    void OnChooseDifficulty(int difficulty);
    void OnClickBackToGenerations() { SelectGeneration(0); }

private:
    DESCRIBED_PRIVATELY(OfficialLevelListView)
    void ShowGenerations();
    void ShowLevels();

    Ref<Object> generationGo, levelsGo, backButton;
    Ref<GenerationItem> generationActiveItem;
    Ref<ScrollView> generationList, levelList;
    Ref<ToggleGroup> difficultyTabs;
    std::vector<Ref<Image>> difficultyMedals;  // from easy to hard, as all of these
    std::vector<Ref<Object>> difficultyLocks;

    std::optional<LongList<GenerationItem, int>> generationPool;
    std::optional<LongList<StockLevelItem, StockLevel>> levelPool;
    int currentGeneration = -1;  // -1 before it was first opened
    OfficialLevelDifficulty currentDifficultyTab{};
};
DESCRIBE_DERIVED(
    OfficialLevelListView, LevelListView, generationGo, levelsGo, backButton, generationActiveItem,
    generationList, levelList, difficultyTabs, difficultyMedals, difficultyLocks, OnChooseDifficulty,
    OnClickBackToGenerations)

}
