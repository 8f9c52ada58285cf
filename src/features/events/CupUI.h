// A cup: its level, its phase, its rules or its winners, and the way in.
#pragma once

#include "engine/controls/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/records/GameEvent.h"

namespace Brastel {

// One row of the winners' list. The event id is set for filler rows as well, and goes into the
// tooltip of a player.
struct CupWinnerItemData {
    std::string eventId;
    std::optional<CupPlayer> player;  // null: fills up a division that has fewer winners
};

class CupWinnerItem final : public Component, public IPoolItem<CupWinnerItemData> {
public:
    void Initialize(const CupWinnerItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();

private:
    DESCRIBED_PRIVATELY(CupWinnerItem)

    Ref<PlaceTile> place;
    // Hidden as a whole when the row has no player.
    Ref<Object> infoGo;
    Ref<PlayerIconView> playerIconView;
    Ref<SkinView> skinView;
    Ref<Label> displayNameLabel, clubLabel;
    // A copy of what is shown, because the click and long press handlers need the player's id
    // later.
    CupWinnerItemData data;
};
DESCRIBE(
    CupWinnerItem, place, infoGo, playerIconView, skinView, displayNameLabel, clubLabel, OnClickSelect,
    OnLongPressTooltip)

class CupUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/cup";
    using BaseUI::Open;
    // The cup must not be null: Show reads it at once.
    void Open(std::shared_ptr<CupEvent> cup);

    void OnClickPlay();
    void OnClickPlayLevel();
    void OnClickAuthorInfo() { ShowUser(); }
    // Stepping below 0 or past the last division is harmless, since ShowDivision ignores numbers
    // out of range.
    void OnClickPrevDivision() { ShowDivision(division - 1); }
    void OnClickNextDivision() { ShowDivision(division + 1); }
    void ShowUser();

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(CupUI)
    void Show(std::shared_ptr<CupEvent> cup);
    // One more than the highest division number that has winners; 0 while there are none.
    int DivisionCount() const;
    // Start date plus the qualification's length in seconds. The phase label, the author's ban and
    // the queries for results all depend on it.
    DateTime GetQualificationEnd() const;
    void ShowLevel();
    void ShowRulesOrWinners();
    void ShowDivision(int newDivision);
    void ShowPlayButton();
    // Has no end of its own and runs until StopRoutines.
    Routine ShowState();
    // Ends by itself once the cup has winners or is no longer active.
    Routine FollowServer();
    void Join(const std::string& token);

    Ref<Label> titleLabel, stateLabel, stateInfoLabel, levelNameLabel, levelAuthorLabel, descriptionLabel,
        divisionLabel, playLabel;
    Ref<Object> stateGo, nextStateGo, levelGo, descriptionGo, winnersGo, winnersContainer, bottomGo,
        playButton, waitingForServerGo, levelAuthorGo, officialGo;
    Ref<Image> levelThumbnailImage;
    Ref<ThumbnailView> shippedThumbnailView;  // over it, for a level that came with the game
    Ref<Button> prevDivisionButton, nextDivisionButton;

    // Empty until OnCreate, as the pool is built on winnersContainer. It has to exist before a cup
    // with winners is shown.
    std::optional<ItemPool<CupWinnerItem, CupWinnerItemData>> winnerPool;
    // Replaced as a whole by newer answers, so code that waits must read it again afterwards and
    // not keep references into it.
    std::shared_ptr<CupEvent> cupEvent;
    // Counted from 0, as the keys of the winners are; the label adds 1.
    int division = 0;
};
DESCRIBE_DERIVED(
    CupUI, BaseUI, titleLabel, stateLabel, stateInfoLabel, levelNameLabel, levelAuthorLabel, descriptionLabel,
    divisionLabel, playLabel, stateGo, nextStateGo, levelGo, descriptionGo, winnersGo, winnersContainer,
    bottomGo, playButton, waitingForServerGo, levelAuthorGo, officialGo, levelThumbnailImage,
    shippedThumbnailView, prevDivisionButton, nextDivisionButton, OnClickPlay, OnClickPlayLevel,
    OnClickAuthorInfo, OnClickPrevDivision, OnClickNextDivision)

}
