/*
 * Shows how a player or a team comes from one league into another. The public Open overloads turn
 * two kinds of league into a common Face and the index of a metal, and the private one fills the
 * page and starts Promote. That routine shows the old league, plays the animation with its sound,
 * and then puts up the new league with the particles of its metal. OnClickNext closes the page and
 * runs the stored callback.
 */
#include "src/features/match/results/LeaguePromotionUI.h"

#include <algorithm>
#include <array>

#include "engine/content/Content.h"
#include "src/client/audio/Audio.h"
#include "src/client/ui/images/LeagueIcon.h"
#include "src/shared/records/players/League.h"

namespace Brastel {

REGISTER_COMPONENT(LeaguePromotionUI)

namespace {

constexpr std::array METALS{"bronze_", "silver_", "gold_"};  // what is above them is diamond
constexpr int LEAGUES_OF_A_METAL = 3;

// Gives the index of the matching prefix, or 3 when none matches, since find_if then returns the
// end. The list of particles needs an entry for that index, too.
int MetalOf(const League& league) {
    auto found =
        std::ranges::find_if(METALS, [&](const char* metal) { return league.id.starts_with(metal); });
    return int(found - METALS.begin());
}

// League numbers start at 1, three to a metal: 3 gives 0, 4 gives 1, and 10 or more gives 3.
int MetalOf(const GenericLeague& league) {
    return std::clamp((league.num - 1) / LEAGUES_OF_A_METAL, 0, int(METALS.size()));
}

}

template <class T>
LeaguePromotionUI::Face LeaguePromotionUI::FaceOf(const T& league) {
    return {league.GetNameWithoutNumber(), LeagueIcon::NumberOf(league), league.GetSprite()};
}

void LeaguePromotionUI::Open(
    const std::string& name, const League& league, const League& prevLeague, std::function<void()> callback) {
    const bool isFirst = prevLeague.id == "training";
    Open(
        name, FaceOf(league), isFirst ? std::nullopt : std::optional(FaceOf(prevLeague)), MetalOf(league),
        std::move(callback));
}

void LeaguePromotionUI::Open(
    const std::string& name, const GenericLeague& league, const GenericLeague& prevLeague,
    std::function<void()> callback) {
    Open(name, FaceOf(league), FaceOf(prevLeague), MetalOf(league), std::move(callback));
}

void LeaguePromotionUI::Open(
    const std::string& name, const Face& league, std::optional<Face> prevLeague, int metal,
    std::function<void()> next) {
    BaseUI::Open();
    frame->Begin();
    callback = std::move(next);
    nameLabel->SetText(name);
    frame->LeadOnAfter(Run(Promote(league, std::move(prevLeague), metal)));
}

void LeaguePromotionUI::ShowLeague(const Face& league) {
    leagueNameLabel->SetText(league.name);
    leagueNumberLabel->SetText(league.number);
    leagueImage->SetSprite(Content::Current().Get<Sprite>(league.sprite));
}

// Takes the faces by value, since the routine runs on after the caller's temporaries are gone.
Routine LeaguePromotionUI::Promote(Face league, std::optional<Face> prevLeague, int metal) {
    const char* animation = prevLeague ? "Upgrade" : "Show";
    ShowLeague(prevLeague.value_or(league));
    leagueBackgroundGo->SetActive(!prevLeague);
    leagueAnimController->SetAnimationInitialState(animation);
    co_await RealSeconds(0.8);
    Audio::PlaySound(prevLeague ? promotionAudioPreset : firstPromotionAudioPreset);
    RoutineHandle upgrade = frame->Play(*leagueAnimController, animation);
    co_await upgrade;
    particles.at(size_t(metal))->Play();
    ShowLeague(league);
    co_await RealSeconds(1);
}

void LeaguePromotionUI::OnClickNext() {
    if (!IsOpen()) return;
    Close();
    // Empties the member before the call, so that the callback can open this page again and leave
    // a new one there.
    std::exchange(callback, nullptr)();
}

}
