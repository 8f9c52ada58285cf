// All that can be owned, won or chosen has its picture.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Runtime.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

namespace {

// Rewards that show what they bring have none of their own.
void ExpectPicture(const std::string& address) {
    // An empty address means that no picture is expected, so it passes.
    if (address.empty()) return;
    EXPECT_TRUE(Content::Current().Has<Sprite>(address)) << address;
}

// For records whose picture is found by their id: the folder "skins" and an id "x" give
// "textures/ui/skins/x". An empty list fails, since it would otherwise pass without a single
// check.
void ExpectPictures(const std::string& folder, const auto& records) {
    EXPECT_FALSE(records.empty()) << folder;
    for (const auto& record : records) ExpectPicture("textures/ui/" + folder + "/" + record.id);
}

}

TEST(CataloguePictures, AreComplete) {
    Runtime runtime;
    Catalogues catalogues;
    // All catalogues are read before the first check, as the checks below go through the filled
    // lists.
    for (const std::string& address : Catalogues::Addresses()) {
        catalogues.Read(address, *Content::Current().Get<std::string>(address));
    }
    ExpectPictures("skins", catalogues.skins);
    // The folder isn't always named like the list: blueprints have their pictures under "trails",
    // profile backgrounds under "backgrounds".
    ExpectPictures("trails", catalogues.blueprints);
    ExpectPictures("gliderSkins", catalogues.gliderSkins);
    ExpectPictures("hookSkins", catalogues.hookSkins);
    ExpectPictures("playerIcons", catalogues.playerIcons);
    ExpectPictures("clubIcons", catalogues.clubIcons);
    ExpectPictures("backgrounds", catalogues.profileBackgrounds);
    // From here on the records name their pictures themselves, through GetSprite().
    for (const Material& material : catalogues.materials) ExpectPicture(material.GetSprite());
    for (const ScienceUpgrade& upgrade : catalogues.scienceUpgrades) ExpectPicture(upgrade.GetSprite());
    for (const auto& [season, pass] : catalogues.passes) {
        // The number comes from backgroundFromSeason and not from the key of the pass, so a pass
        // can show the background of another season.
        ExpectPicture("textures/ui/backgrounds/pass_" + std::to_string(pass.backgroundFromSeason));
        for (const PassStep& step : pass.steps) {
            ExpectPicture(step.freeReward.GetSprite());
            ExpectPicture(step.paidReward.GetSprite());
        }
    }
    for (const TrophyRoadReward& reward : catalogues.trophyRoad.rewards)
        ExpectPicture(reward.reward.GetSprite());
}

}
