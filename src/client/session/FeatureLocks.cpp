/*
 * Tells whether the player owns a feature and, when not, words what is missing. Ownership comes
 * from the feature list of the session's inventory, while the number of trophies in the text comes
 * from the trophy road catalogue, so the text follows a change there. CheckFeature joins the two
 * and shows the text as a toast, so callers need no message of their own.
 */
#include "src/client/session/FeatureLocks.h"

#include "src/client/session/DataController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

std::string GetLockTextKey(Feature feature) {
    switch (feature) {
        case Feature::MEDIUM_LEVELS:
            return "reach_x_trophies_for_medium_levels";
        case Feature::HARD_LEVELS:
            return "reach_x_trophies_for_hard_levels";
        case Feature::SEASON_LEVELS:
            return "reach_x_trophies_for_season_levels";
        case Feature::RANKED_LEVELS:
            return "reach_x_trophies_for_ranked_levels";
        case Feature::CLUBS:
            return "reach_x_trophies_for_clubs";
        case Feature::EVENTS:
            return "reach_x_trophies_for_event";
        case Feature::SCIENCE_LAB:
            return "reach_x_trophies_for_lab";
        default:
            return "";
    }
}

}

bool HasFeature(Feature feature) { return Contains(Session().UserInventory->features, feature); }

std::string GetLockText(Feature feature) {
    const std::string key = GetLockTextKey(feature);
    for (const TrophyRoadReward& step : GetCatalogues().trophyRoad.rewards) {
        // Without a text key of its own, a feature skips every step and ends at the general
        // "locked" text.
        if (key.empty() || step.reward.type != ClaimableRewardType::FEATURE) continue;
        // A step names its feature as text, so the enum's name must match it exactly. The first
        // match decides the number.
        if (step.reward.subType == EnumName(feature)) return Localization::Get(key, step.trophies);
    }
    return Localization::Get("locked");
}

bool CheckFeature(Feature feature) {
    if (HasFeature(feature)) return true;
    ToastController::Instance().Show(GetLockText(feature));
    return false;
}

}
