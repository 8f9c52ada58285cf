/*
 * Fills one row of the standings from a record and switches off the parts that the record leaves
 * empty. Initialize() sets the whole row in its finished state, so a list that wants to reveal it
 * calls Hide() and then Show(). Clicks and long presses work from the copy of the record that the
 * row keeps.
 */
#include "src/features/match/standings/RacePlayerItem.h"

#include "engine/content/Content.h"
#include "src/client/audio/Audio.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/core/Colors.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(RacePlayerItem)

namespace {

// An empty text takes no room.
void ShowText(Label& label, std::string_view text) {
    label.object->SetActive(!text.empty());
    label.SetText(text);
}

}

void RacePlayerItem::Initialize(const RacePlayerItemData& data) {
    Data = data;
    animController->SetAnimationFinalState("Show");
    // A row may be filled again with another player, so marks left by the last one are switched
    // off first.
    eliminatedAnimController->object->SetActive(false);
    Get<StyledBox>()->SetStyle(Data.isMine ? "row on" : "row");
    placeTile->object->SetActive(Data.position.has_value());
    // Takes the place of the tile in modes without places. A position below 0 still counts as one
    // and gets the tile.
    noPlaceGo->SetActive(!Data.position);
    if (Data.position) placeTile->Initialize(*Data.position);
    ShowPlayer();
    ShowTime();
    ShowValues();
    // Off first, so that a record without an emote doesn't show an earlier one.
    emoteAnimController->object->SetActive(false);
    if (Data.emote.empty()) return;
    emoteAnimController->SetAnimationFinalState("Show");
    emoteView->Initialize(Data.emote);
}

void RacePlayerItem::ShowPlayer() {
    const Player& player = Data.player;
    disconnectedGo->SetActive(Data.disconnected);
    playerIconView->object->SetActive(!Data.disconnected);
    if (!Data.disconnected) playerIconView->Initialize(player.playerIcon);
    skinView->Initialize(player.skin);
    unfairRaceGo->SetActive(Data.unfairRace);
    displayNameLabel->SetText(player.displayName);
    ShowText(*clubLabel, player.clubName);

    teamRing->object->SetActive(Data.teamId != 0);
    Standings::PaintTeam(*teamRing, Data.teamId);
}

void RacePlayerItem::ShowTime() {
    const int64_t time = Data.time.value_or(0);
    // Three cases: no time hides the label, 0 or less shows dashes for a player still on the way,
    // and a positive one is written out.
    ShowText(*timeLabel, !Data.time ? "" : time < 1 ? "--:---" : StringUtils::GetRunTimeString(time));
    // Needs a best time, a finished run and a place behind the first. With a best time of 61000, a
    // run of 62500 at position 1 gets a difference; position 0, or none, does not.
    const bool isBehind = Data.bestTime >= 1 && Data.position.value_or(0) >= 1 && time >= 1;
    timeDifferenceLabel->object->SetActive(isBehind);
    if (isBehind) timeDifferenceLabel->Initialize(time, Data.bestTime);
}

void RacePlayerItem::ShowValues() {
    valueGo->SetActive(!Data.gain.empty() || !Data.total.empty());
    valueIcon->object->SetActive(!Data.valueIcon.empty());
    if (!Data.valueIcon.empty()) valueIcon->SetSprite(Content::Current().Get<Sprite>(Data.valueIcon));
    ShowText(*gainLabel, Data.gain);
    // "-8" gets the quieter colour, "+8" the gold one.
    gainLabel->SetColor(Data.gain.starts_with('-') ? GetColors().secondaryTextColor : GetColors().goldColor);
    ShowText(*totalLabel, Data.total);
    countsGo->SetActive(!Data.counts.empty());
    // Stops at the shorter of the two lists, so neither is read past its end.
    for (size_t n = 0; n < std::min(Data.counts.size(), countLabels.size()); ++n) {
        countLabels[n]->SetText(std::to_string(Data.counts[n]));
    }
}

void RacePlayerItem::Show() {
    animController->PlayAnimation("Show");
    Audio::PlaySound(itemShowAudioPreset);
}

void RacePlayerItem::Hide() { animController->SetAnimationInitialState("Show"); }

void RacePlayerItem::ShowEmote(const std::string& emote) {
    // Also kept in the record, so the copy handed to onClick carries the latest emote.
    Data.emote = emote;
    emoteAnimController->PlayAnimation("Show");
    emoteView->Initialize(emote);
}

void RacePlayerItem::AnimateEliminated() { eliminatedAnimController->PlayAnimation("Show"); }

void RacePlayerItem::OnClickPlayer() {
    // The callback is optional; calling an empty std::function would throw.
    if (onClick) onClick(Data);
}

void RacePlayerItem::OnLongPressTooltip() {
    TooltipBuilder::ShowUserTooltip(Data.player.id, *object, {}, Data.about);
}

}
