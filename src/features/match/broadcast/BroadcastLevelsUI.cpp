/*
 * Shows the levels of the tournament round set in LocalData, with the two teams and their bans.
 * The ids come from the data file of the round, and a row looks up the player's own level of that
 * id to be able to play it. Shipped levels missing there are loaded and saved among the own
 * levels, after which the rows are built again and find them.
 */
#include "src/features/match/broadcast/BroadcastLevelsUI.h"

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(ZPTLevelItem)
REGISTER_COMPONENT(BroadcastLevelsUI)

void ZPTLevelItem::Initialize(const ZPTLevelItemData& data) {
    // Must come first: the name, the thumbnail and the play button depend on what it finds.
    FindLevel(data.levelId);
    nameLabel->SetText(localLevel ? localLevel->name : "");
    authorLabel->SetText(data.authorDisplayName);
    const StockLevel* shipped = GetCatalogues().levels.Find(data.levelId);
    shippedThumbnailView->object->SetActive(shipped != nullptr);
    if (shipped) shippedThumbnailView->Initialize(*shipped);
    // levelData implies localLevel, as FindLevel loads no data without it. That is why localLevel
    // can be dereferenced here and in OnClickPlay.
    thumbnailImage->SetSprite(
        Assets::Instance().GetLevelThumbnail(data.levelId, levelData ? localLevel->thumbnail : ""));
    playGo->SetActive(bool(levelData));
    ShowBan(data.levelId);
}

void ZPTLevelItem::FindLevel(const std::string& levelId) {
    const auto* own = FindBy(LocalData::Instance().GetLocalLevelList().localLevels, &LocalLevel::id, levelId);
    localLevel = own ? *own : nullptr;
    // Cleared before the early return, so a row that is initialized again can't keep the data of
    // its former level.
    levelData = nullptr;
    if (!localLevel) return Log::Error("could not open level " + levelId + ": local level not found");
    std::exception_ptr error;
    levelData = LevelDataSerializer::LoadLocalLevelData(levelId, error);
    if (!levelData) Log::Error("could not open level " + levelId + ": level data not found");
}

void ZPTLevelItem::ShowBan(const std::string& levelId) {
    const LocalData& data = LocalData::Instance();
    // If both teams have banned the level, the flag of team 1 is shown.
    const bool isBannedBy1 = data.zptTeam1Ban == levelId;
    banGo->SetActive(isBannedBy1 || data.zptTeam2Ban == levelId);
    Tournament::ShowFlag(*banFlagIcon, isBannedBy1 ? data.zptTeam1 : data.zptTeam2);
}

void ZPTLevelItem::OnClickPlay() {
    if (!levelData) return;
    levelData->UpdateLevelInfo(*localLevel);
    Screens::Instance().OpenGame(
        levelData, Context::ForPractice(ContextOrigin::BROADCAST_LEVELS, localLevel->id, 1));
}

void BroadcastLevelsUI::Open() {
    BaseUI::Open();
    Tournament::CalmBackground();
    UpdateUI();
}

void BroadcastLevelsUI::Back() {
    BaseUI::Back();
    Tournament::ReturnToMenu();
}

void BroadcastLevelsUI::UpdateUI() {
    titleLabel->SetText(Tournament::GetTitle());
    const LocalData& data = LocalData::Instance();
    teamsGo->SetActive(!data.zptRoundPreview);
    Tournament::ShowCountry(*team1CountryLabel, *team1FlagIcon, data.zptTeam1);
    Tournament::ShowCountry(*team2CountryLabel, *team2FlagIcon, data.zptTeam2);

    // Emptied before the file is looked for, so a round without data shows no levels instead of
    // those of the round before.
    levels.clear();
    levelPool->Reset();
    const auto text = Content::Current().Get<std::string>("data/zpt-2023-levels-" + data.zptRound);
    if (!text) return Log::Error("error loading zpt levels for round " + data.zptRound);
    levels = FromJson<std::vector<ZPTLevelItemData>>(Json::Parse(*text)["levels"]);
    // The rows appear at once, even if shipped levels still have to be loaded. Those can't be
    // played until their callback sets the rows again.
    levelPool->Set(levels);
    AddShippedLevels();
}

// Those that come with the game needn't be brought into the list of own levels by hand.
void BroadcastLevelsUI::AddShippedLevels() {
    for (const ZPTLevelItemData& level : levels) {
        const StockLevel* shipped = GetCatalogues().levels.Find(level.levelId);
        const auto& own = LocalData::Instance().GetLocalLevelList().localLevels;
        // Skips levels that didn't come with the game, and those already among the own ones, which
        // would otherwise be saved again at each update.
        if (!shipped || FindBy(own, &LocalLevel::id, level.levelId)) continue;
        LevelLoaderController::Instance().LoadLevel(
            shipped->id, shipped->version,
            [self = Ref(this), shipped](
                LevelLoaderResult, const std::shared_ptr<LevelData>& data, std::exception_ptr) {
                if (!data) return Log::Error("could not open level " + shipped->id);
                // Saved even if the dialog has been closed meanwhile, so the level is there the
                // next time.
                LevelUtils::SaveLevel(std::make_shared<LocalLevel>(shipped->ToLocalLevel()), *data);
                // The dialog may be gone or closed when the level arrives, hence the Ref and both
                // checks. Setting the rows runs FindLevel again, which now finds the saved level.
                if (self && self->IsOpen()) self->levelPool->Set(self->levels);
            });
    }
}

}
