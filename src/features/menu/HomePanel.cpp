#include "src/features/menu/HomePanel.h"

#include "src/client/session/DataController.h"
#include "src/client/session/levels/LevelActions.h"
#include "src/client/ui/ScrollViewExtensions.h"
#include "src/features/menu/SettingsUI.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/User.h"

namespace Brastel {

REGISTER_COMPONENT(HomePanel)

namespace {

constexpr int TAB_COUNT = 4;

MedalType GetMedal(const StockLevel& level) {
    return DataController::Instance().GetLevelMedal(level.id, level.version);
}

}

void HomePanel::Open() {
    Panel::Open();
    UpdateUI(true);
}

std::vector<StockLevel> HomePanel::Levels(int tab) const {
    const StockLevels& levels = GetCatalogues().levels;
    if (tab == 0) return levels.tutorialLevels;
    const OfficialLevels* official = levels.officialLevels.Find(1);
    return official ? official->OfDifficulty(OfficialLevelDifficulty(tab - 1)) : std::vector<StockLevel>();
}

void HomePanel::UpdateUI(bool firstUpdate) {
    const std::string& skin = DataController::Instance().User->skin;
    skinView->Initialize(skin.empty() ? "default" : skin);
    if (!levelPool) levelPool.emplace(*levelList->object);
    for (int tab = 0; tab < TAB_COUNT; ++tab) {
        if (tabs[tab]->IsOn()) levelPool->Set(Levels(tab));
    }
    if (firstUpdate) ScrollViewExtensions::ScrollToTop(*levelList);
}

void HomePanel::OnClickPlay() {
    for (int tab = DataController::Instance().User->tutorial.complete ? 1 : 0; tab < TAB_COUNT; ++tab) {
        for (const StockLevel& level : Levels(tab)) {
            if (GetMedal(level) == MedalType::NONE) return LevelActions::Play(level, ContextOrigin::PRACTICE);
        }
    }
    LevelActions::Play(Levels(0).front(), ContextOrigin::PRACTICE);
}

void HomePanel::OnClickSettings() { Dialogs::Get<SettingsUI>().Open(); }

}
