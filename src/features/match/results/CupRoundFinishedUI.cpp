// The end of a cup's round: who is out and how many remain; and once a division has ended, its winners.
//
// Many watch a cup, so the emotes are counted instead of being shown at a player.
#include "src/client/audio/Audio.h"
#include "src/client/session/Context.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/features/match/results/CupNextStep.h"
#include "src/features/match/results/MatchExit.h"
#include "src/features/match/results/ResultFrame.h"
#include "src/features/match/standings/Standings.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/match/Cup.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

// How often an emote was sent.
struct EmoteEntry {
    std::string emote;
    int count = 0;
};

// A tile for one kind of emote with its count. It is filled again whenever the count rises.
class EmoteItem final : public Component, public IPoolItem<EmoteEntry> {
public:
    void Initialize(const EmoteEntry& entry) override {
        // Kept so that ShowEmote can find the tile of an emote again.
        Entry = entry;
        emoteView->Initialize(Entry.emote);
        countLabel->SetText(std::to_string(Entry.count));
    }
    void Show() { animController->PlayAnimation("Show"); }

    EmoteEntry Entry;

private:
    DESCRIBED_PRIVATELY(EmoteItem)

    Ref<AnimController> animController;
    Ref<EmoteView> emoteView;
    Ref<Label> countLabel;
};
DESCRIBE(EmoteItem, animController, emoteView, countLabel)
REGISTER_COMPONENT(EmoteItem)

class CupRoundFinishedUI final : public CupRoundFinishedUIBase {
public:
    void Open() override;
    void Back() override { exit->OnClickHome(); }
    void ShowEmote(int playerId, const std::string& emote) override;

    void OnCreate() override { emotePool.emplace(*emoteContainer); }

private:
    DESCRIBED_PRIVATELY(CupRoundFinishedUI)
    bool HasWinners() const { return cup->IsDivisionEnded() && !cup->divisionWinners.empty(); }
    // With nobody eliminated there is nothing to show first, so ShowRound goes straight to the
    // winner.
    bool IsWonAtOnce() const { return HasWinners() && cup->eliminatedPlayers.empty(); }  // alone
    void PrepareWinners();
    Routine ShowRound();
    Routine ShowEliminated();

    Ref<ResultFrame> frame;
    Ref<MatchExit> exit;
    Ref<AnimController> eliminatedAnimController, infoAnimController, endAnimController,
        remainingPlayersAnimController;
    Ref<StandingsList> eliminatedPlayers, remainingPlayers;
    Ref<Label> infoLabel, winnerLabel;
    Ref<RacePlayerItem> winnerPlayerItem, localPlayerItem;
    Ref<Object> emoteContainer;
    std::shared_ptr<const AudioPreset> eliminatedAudioPreset, winnerAudioPreset;

    std::optional<ItemPool<EmoteItem, EmoteEntry>> emotePool;
    // Counts every kind since the dialog opened, also those for which there is no tile.
    std::vector<EmoteEntry> emotes;
    // The routines read this seconds after Open, so they keep to the record that filled the rows
    // even if the context has moved on to another.
    std::shared_ptr<const Cup> cup;
};
DESCRIBE_DERIVED(
    CupRoundFinishedUI, BaseUI, frame, exit, eliminatedAnimController, infoAnimController, endAnimController,
    remainingPlayersAnimController, eliminatedPlayers, remainingPlayers, infoLabel, winnerLabel,
    winnerPlayerItem, localPlayerItem, emoteContainer, eliminatedAudioPreset, winnerAudioPreset)
REGISTER_COMPONENT(CupRoundFinishedUI)

void CupRoundFinishedUI::Open() {
    BaseUI::Open();
    frame->Begin();
    cup = Context::Instance()->cup;
    // Counts and tiles belong to one round and are cleared together; a leftover tile would show an
    // old count.
    emotes.clear();
    emotePool->Reset();
    const bool isEnded = cup->IsDivisionEnded();
    // A finished cup goes before a finished division, since both can be true at once. Numbers
    // count from zero in the record: round 2 is shown as 3.
    frame->SetTitle(
        CupNextStep::IsOver(*cup) ? Localization::Get("cup_ended")
        : isEnded                 ? Localization::Get("division_x", cup->division + 1)  // the others go on
                                  : Localization::Get("round_x_complete", cup->round + 1));
    eliminatedAnimController->SetAnimationFinalState("Open");
    // Without a row it says that nobody has won. Whoever comes back during a round isn't told who is out.
    eliminatedAnimController->object->SetActive(
        !cup->eliminatedPlayers.empty() || (isEnded && !HasWinners()));
    eliminatedPlayers->Set(Standings::Of(*cup, cup->eliminatedPlayers));
    infoAnimController->SetAnimationInitialState("Open");
    // In a running division the leader is shown right away. The winner of an ended one is held
    // back until ShowRound gets to it.
    if (!isEnded && !cup->topPlayers.empty()) frame->ShowWinner(cup->topPlayers.front());
    // Without divisions nobody remains, whatever the player count says.
    infoLabel->SetText(
        Localization::Get("x_players_remaining", cup->divisionCount < 1 ? 0 : cup->playerCount));
    endAnimController->object->SetActive(false);
    if (HasWinners()) PrepareWinners();
    frame->LeadOnAfter(Run(ShowRound()), isEnded);
    frame->PlayMusic(true);
}

// Needs at least one winner, which HasWinners makes sure of. The first gets the large place and
// the others the list: of A, B and C, the list holds B and C. The own row is checked against all
// winners, including the first.
void CupRoundFinishedUI::PrepareWinners() {
    StandingsList::Rows winners = Standings::Of(*cup, cup->divisionWinners);
    winnerLabel->SetText(Localization::Get("division_x_winner", cup->division + 1));
    endAnimController->SetAnimationInitialState("Show");
    winnerPlayerItem->Initialize(winners.front());
    winners.erase(winners.begin());
    remainingPlayersAnimController->SetAnimationInitialState("Show");
    remainingPlayers->Set(winners);
    Standings::ShowOwnBelow(cup->divisionWinners, *localPlayerItem, *cup);
}

// The frame leads on when this ends. Without winners that is after 1 + 3 = 4 seconds, with
// eliminated players and winners after 1 + 3.5 + 3 + 2 = 9.5, and for a win without eliminations
// after 6.
Routine CupRoundFinishedUI::ShowRound() {
    co_await RealSeconds(1);
    if (!IsWonAtOnce()) {
        RoutineHandle eliminated = Run(ShowEliminated());
        co_await eliminated;
    }
    if (!HasWinners()) co_return;
    endAnimController->PlayAnimation("Show");
    frame->ShowWinner(cup->divisionWinners.front());
    Audio::PlaySound(winnerAudioPreset);
    co_await RealSeconds(3);
    remainingPlayersAnimController->PlayAnimation("Show");
    co_await RealSeconds(2);
}

Routine CupRoundFinishedUI::ShowEliminated() {
    for (const auto& item : eliminatedPlayers->Items()) item->AnimateEliminated();
    // The list can be empty, when it only says that nobody has won; then no sound is played.
    if (!eliminatedPlayers->Items().empty()) Audio::PlaySound(eliminatedAudioPreset);
    co_await RealSeconds(1);
    // Nobody goes on from the last round.
    if (!cup->IsDivisionEnded()) infoAnimController->PlayAnimation("Open");
    co_await RealSeconds(2);
    if (!HasWinners()) co_return;
    // The eliminated players make room for the winners, and the half second lets the closing get
    // under way before ShowRound goes on.
    eliminatedAnimController->PlayAnimation("Close", true);
    co_await RealSeconds(0.5);
}

void CupRoundFinishedUI::ShowEmote(int, const std::string& emote) {
    // Unknown emotes are dropped before they are counted, so they can't use up a place for a tile.
    if (!EmoteBar::Exists(emote)) return;
    EmoteEntry* entry = FindBy(emotes, &EmoteEntry::emote, emote);
    // A new kind starts at zero and the next line makes it one. The pointer goes into the vector,
    // so it holds only until another kind is added.
    if (!entry) entry = &emotes.emplace_back(EmoteEntry{emote});
    ++entry->count;
    EmoteItem* tile = nullptr;
    for (const auto& item : emotePool->GetActiveItems()) {
        if (item->Entry.emote == emote) tile = item.Get();
    }
    if (tile) {
        tile->Initialize(*entry);
    } else if (emotes.size() <= size_t(Constants::MAX_EMOTES_IN_CUP)) {
        // The size already includes this kind. With a maximum of 5, the fifth kind still gets a
        // tile and the sixth is only counted. As kinds are never removed while the dialog is open,
        // it gets none later either.
        tile = emotePool->Add(*entry);
    }
    // Plays for known tiles too, so each further emote is noticed and not just the changed number.
    if (tile) tile->Show();
}

}
