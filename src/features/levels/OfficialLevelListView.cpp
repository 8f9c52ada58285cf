/*
 * Shows the game's own levels, either as a list of generations or as one generation's levels of
 * one difficulty. `currentGeneration` decides which: 0 leads to ShowGenerations, other numbers to
 * ShowLevels. Initialize must run before UpdateUI, as it replaces the starting -1. Generation
 * cards find the view among their parents and call SelectGeneration, which stores the choice and
 * redraws. The generation chosen and the one whose levels appear can differ, as GetLevelGeneration
 * may exchange them.
 */
#include "src/features/levels/OfficialLevelListView.h"

#include <numeric>

#include "engine/content/Content.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureLocks.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(GenerationItem)
REGISTER_COMPONENT(OfficialLevelListView)

namespace {

const GameSettings& Settings() { return *Session().GameSettings; }

// Without the servers there is the first one alone.
int LiveGeneration() { return std::max(Settings().currentGeneration, 1); }

// Easy levels are open to everybody.
bool IsUnlocked(OfficialLevelDifficulty difficulty) {
    if (difficulty == OfficialLevelDifficulty::EASY) return true;
    return HasFeature(
        difficulty == OfficialLevelDifficulty::MEDIUM ? Feature::MEDIUM_LEVELS : Feature::HARD_LEVELS);
}

}

// --- Generations ------------------------------------------------------------------------------------------

void GenerationItem::Initialize(const int& newGeneration) {
    generation = newGeneration;
    const int live = LiveGeneration();
    nameLabel->SetText(Localization::Get("generation_x", generation));
    detailLabel->SetText(Localization::Get(
        generation == live  ? "active_generation"
        : generation < live ? "past_generation"
                            : "upcoming_season"));
    medalIcon->Initialize(Session().GetGenerationMedal(generation));
}

void GenerationItem::OnClickSelect() {
    // Past and live generations open at once, later ones only while the warmup is active.
    // Otherwise a toast appears and the view stays as it is.
    if (generation > LiveGeneration() && !Settings().IsGenerationWarmupActive(ServerTime::Now()))
        return ShowToast("upcoming_season");
    object->GetInParents<OfficialLevelListView>()->SelectGeneration(generation);
}

// What was shown last, unless another player has signed in who can't choose it.
void OfficialLevelListView::Initialize() {
    if (currentGeneration == -1 || !HasFeature(Feature::SEASON_LEVELS)) currentGeneration = LiveGeneration();
    if (!IsUnlocked(currentDifficultyTab)) currentDifficultyTab = OfficialLevelDifficulty::EASY;
}

void OfficialLevelListView::UpdateUI() { currentGeneration == 0 ? ShowGenerations() : ShowLevels(); }

void OfficialLevelListView::SelectGeneration(int generation) {
    currentGeneration = generation;
    UpdateUI();
    // UpdateUI has switched the pages by now, so this scrolls when levels are shown and not for
    // the list of generations.
    if (levelsGo->IsActive()) ScrollViewExtensions::ScrollToTop(*levelList);
}

int OfficialLevelListView::GetLevelGeneration() const {
    const int live = LiveGeneration();
    if (HasFeature(Feature::SEASON_LEVELS) ||
        !FirebaseManager::Instance().remoteConfig.GetBool(RemoteConfig::FORCE_GENERATION_1_LEVELS)) {
        return currentGeneration;
    }
    // Exchanges the live generation and the first, so that no levels appear under two names. With
    // 4 live, 4 gives 1, 1 gives 4, and 3 stays 3.
    return currentGeneration == live ? 1 : currentGeneration == 1 ? live : currentGeneration;
}

void OfficialLevelListView::ShowGenerations() {
    levelsGo->SetActive(false);
    generationGo->SetActive(true);
    generationActiveItem->Initialize(LiveGeneration());
    // At least one generation is listed, even if the settings count 0. A count of 5 gives 1, 2, 3,
    // 4, 5.
    std::vector<int> generations(size_t(std::max(Settings().generationCount, 1)));
    std::iota(generations.begin(), generations.end(), 1);
    if (!generationPool) generationPool.emplace(*generationList->object);
    generationPool->Set(std::move(generations));
}

// --- Levels -----------------------------------------------------------------------------------------------

void OfficialLevelListView::ShowLevels() {
    generationGo->SetActive(false);
    levelsGo->SetActive(true);
    backButton->SetActive(HasFeature(Feature::SEASON_LEVELS));

    const int generation = GetLevelGeneration();
    for (int n = 0; n < EnumCount<OfficialLevelDifficulty>(); ++n) {
        const auto difficulty = OfficialLevelDifficulty(n);
        const bool isUnlocked = IsUnlocked(difficulty);
        const MedalType medal = Session().GetGenerationDifficultyMedal(generation, difficulty);
        // `difficultyMedals` and `difficultyLocks` need an entry for each difficulty, in the order
        // of the enum, as its value is the index.
        Image& image = *difficultyMedals[size_t(n)];
        image.object->SetActive(isUnlocked && medal != MedalType::NONE);
        if (medal != MedalType::NONE) image.SetSprite(Content::Current().Get<Sprite>(GetSprite(medal)));
        difficultyLocks[size_t(n)]->SetActive(!isUnlocked);
    }
    difficultyTabs->ChooseWithoutNotify(int(currentDifficultyTab));

    // A generation missing from the catalogue gives null. The pool then gets an empty list, so the
    // levels shown before don't stay.
    const OfficialLevels* levels = GetCatalogues().levels.officialLevels.Find(generation);
    if (!levelPool) levelPool.emplace(*levelList->object);
    levelPool->Set(levels ? levels->OfDifficulty(currentDifficultyTab) : std::vector<StockLevel>());
}

void OfficialLevelListView::OnChooseDifficulty(int index) {
    const auto difficulty = OfficialLevelDifficulty(index);
    if (IsUnlocked(difficulty)) {
        currentDifficultyTab = difficulty;
        ScrollViewExtensions::ScrollToTop(*levelList);
    } else {
        // `currentDifficultyTab` stays as it was, and UpdateUI below moves the tab row back to it.
        CheckFeature(
            difficulty == OfficialLevelDifficulty::MEDIUM ? Feature::MEDIUM_LEVELS : Feature::HARD_LEVELS);
    }
    UpdateUI();
}

}
