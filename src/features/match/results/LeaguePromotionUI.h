// Announces a new league, and then goes on. Whoever leaves the training sees it as the first one.
#pragma once

#include "engine/renderers/ParticleSystem.h"
#include "engine/widgets/Image.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/features/match/results/ResultFrame.h"

namespace Brastel {

struct GenericLeague;
struct League;

class LeaguePromotionUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/league_promotion";

    using BaseUI::Open;
    // The name is the player's, or those of a team. The callback runs when the player goes on.
    void Open(
        const std::string& name, const League& league, const League& prevLeague,
        std::function<void()> callback);
    void Open(
        const std::string& name, const GenericLeague& league, const GenericLeague& prevLeague,
        std::function<void()> callback);
    void Back() override {}
    void OnClickNext();

private:
    DESCRIBED_PRIVATELY(LeaguePromotionUI)
    // As it is shown, whatever kind of league it is.
    struct Face {
        std::string name, number, sprite;
    };
    template <class T>
    static Face FaceOf(const T& league);

    void Open(
        const std::string& name, const Face& league, std::optional<Face> prevLeague, int metal,
        std::function<void()> callback);
    Routine Promote(Face league, std::optional<Face> prevLeague, int metal);
    void ShowLeague(const Face& league);

    Ref<ResultFrame> frame;
    Ref<Label> nameLabel, leagueNameLabel, leagueNumberLabel;
    Ref<Image> leagueImage;
    Ref<Object> leagueBackgroundGo;
    Ref<AnimController> leagueAnimController;
    std::vector<Ref<ParticleSystem>> particles;  // of bronze, silver, gold and diamond
    std::shared_ptr<const AudioPreset> promotionAudioPreset, firstPromotionAudioPreset;

    std::function<void()> callback;
};
DESCRIBE_DERIVED(
    LeaguePromotionUI, BaseUI, frame, nameLabel, leagueNameLabel, leagueNumberLabel, leagueImage,
    leagueBackgroundGo, leagueAnimController, particles, promotionAudioPreset, firstPromotionAudioPreset,
    OnClickNext)

}
