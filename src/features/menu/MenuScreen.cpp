#include "src/features/menu/MenuScreen.h"

#include "engine/platform/Application.h"
#include "src/client/audio/Audio.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/session/Context.h"
#include "src/client/ui/AlertController.h"
#include "src/client/ui/ScrollViewExtensions.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/game/Game.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(MenuScreen)
REGISTER_COMPONENT(StockLevelItem)

namespace {

constexpr int TAB_COUNT = 4;

MedalType GetMedal(const StockLevel& level) {
    return LocalData::Instance().GetLocalProgress().GetMedal(level.id, level.version);
}

}

void StockLevelItem::Initialize(const StockLevel& data) {
    level = data;
    nameLabel->SetText(level.name);
    timeLabel->SetText(StringUtils::GetRunTimeString(level.goldMedalTime));
    thumbnailView->Initialize(level);
    medalIcon->Initialize(GetMedal(level));
}

void StockLevelItem::OnClickPlay() { GameScreen::Play(level, ContextOrigin::PRACTICE); }

void MenuScreen::Open() { Open(nullptr); }

void MenuScreen::Open(std::function<void()> callback) {
    Screen::Open();
    pageGo->SetActive(true);
    game->ShowMenuBackground(true);
    Audio::PlayMusic(musicAudioPreset);
    UpdateUI();
    if (callback) callback();
}

void MenuScreen::Close(const std::shared_ptr<LevelData>& nextScreenLevelData,
                       std::function<void()> callback) {
    pageGo->SetActive(false);
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void MenuScreen::Back() {
    AlertController::Instance().Open(
        Localization::Get("quit_game_confirm"),
        {AlertButton::Yes([] { Application::Current().Quit(); }), AlertButton::No()});
}

std::vector<StockLevel> MenuScreen::Levels(int tab) const {
    const StockLevels& levels = GetCatalogues().levels;
    if (tab == 0) return levels.tutorialLevels;
    const OfficialLevels* official = levels.officialLevels.Find(1);
    if (!official) return {};
    return tab == 1 ? official->easyLevels : tab == 2 ? official->mediumLevels : official->hardLevels;
}

void MenuScreen::UpdateUI() {
    if (!levelPool) levelPool.emplace(*levelList->Content()->object);
    for (int tab = 0; tab < TAB_COUNT; ++tab) {
        if (tabs[tab]->IsOn()) levelPool->Set(Levels(tab));
    }
    ScrollViewExtensions::ScrollToTop(*levelList);
}

void MenuScreen::OnChangeTab(bool isOn) {
    if (isOn) UpdateUI();
}

void MenuScreen::OnClickPlay() {
    for (int tab = LocalData::Instance().tutorialSkipped ? 1 : 0; tab < TAB_COUNT; ++tab) {
        for (const StockLevel& level : Levels(tab)) {
            if (GetMedal(level) == MedalType::NONE) return GameScreen::Play(level, ContextOrigin::PRACTICE);
        }
    }
    GameScreen::Play(Levels(0).front(), ContextOrigin::PRACTICE);
}

}
