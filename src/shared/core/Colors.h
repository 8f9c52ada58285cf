// The palette of the game and its interface: data/colors. Views name its colours too, as in
// color="selectedColor".
#pragma once

#include <vector>

#include "engine/base/Color.h"
#include "engine/data/Describe.h"

namespace Brastel {

// The member names are also the keys in the palette file, and those of the single colours are the
// names that SetNamedColor gets. Whoever renames a member must therefore rename the key in
// data/colors, and for a single colour whatever refers to it by name.
struct Colors {
    Color greenTimerColor, redTimerColor, neutralTimerColor;
    Color inputNormalColor, inputErrorColor;
    Color selectedColor, disabledColor;
    Color goldColor, silverColor, bronzeColor, remainingRanksColor;
    Color neutralButtonColor, successButtonColor, warningButtonColor, dangerButtonColor, buttonDisabledColor;
    Color commonColor, rareColor, epicColor;
    Color rewardNormalBackgroundColor, rewardBlueBackgroundColor, genericMaterialIconColor;
    Color likedColor, unlikedColor;
    Color friendNormalColor, friendInGroupColor;
    Color presenceOfflineColor, presenceOnlineColor, presenceBusyColor;
    Color secondaryTextColor, secondaryTextDarkerColor;
    // The three themes have the same six parts, each as a member of its own. A further theme needs
    // its six members here, in DESCRIBE and in the palette.
    Color mountainsThemeBackgroundColor, mountainsThemeTerrainColor, mountainsThemeTerrainBorderColor,
        mountainsThemeWallColor, mountainsThemeCrustColor, mountainsThemeGroundLightColor;
    Color halloweenThemeBackgroundColor, halloweenThemeTerrainColor, halloweenThemeTerrainBorderColor,
        halloweenThemeWallColor, halloweenThemeCrustColor, halloweenThemeGroundLightColor;
    Color christmasThemeBackgroundColor, christmasThemeTerrainColor, christmasThemeTerrainBorderColor,
        christmasThemeWallColor, christmasThemeCrustColor, christmasThemeGroundLightColor;
    Color floatingZoneColor, floatingZoneBorderColor, defaultAreaColor, slingshotZoneColor;
    Color entityLinkColor, layerActiveColor, layerInactiveColor, selectionTintColor;
    Color scriptBackgroundColor, functionBackgroundColor;
    Color halloweenBadgeColor, christmasBadgeColor, spaceBadgeColor;
    Color defaultOfferBackgroundColor, defaultOfferFrameColor;
    Color statCompleteColor;

    // Team 1 has index 0 and team 4 has index 3, so an id of 0 has no colour here. The palette
    // alone sets the length, and reading doesn't check that there are enough for all teams.
    std::vector<Color> teamColors;       // that of a team stands at its id - 1
    // With three colours, the fourth level takes the first one again. An empty list in the palette
    // is read without an error, so the length can be 0.
    std::vector<Color> ravuValueColors;  // of values inside values, by depth, from the start again at the end
};
// ReadColors sees only what is listed here. A member that is declared above but left out still
// compiles, yet it is never read from the palette, keeps its initial value and can't be found by
// name.
DESCRIBE(
    Colors, greenTimerColor, redTimerColor, neutralTimerColor, inputNormalColor, inputErrorColor,
    selectedColor, disabledColor, goldColor, silverColor, bronzeColor, remainingRanksColor,
    neutralButtonColor, successButtonColor, warningButtonColor, dangerButtonColor, buttonDisabledColor,
    commonColor, rareColor, epicColor, rewardNormalBackgroundColor, rewardBlueBackgroundColor,
    genericMaterialIconColor, likedColor, unlikedColor, friendNormalColor, friendInGroupColor,
    presenceOfflineColor, presenceOnlineColor, presenceBusyColor, secondaryTextColor,
    secondaryTextDarkerColor, mountainsThemeBackgroundColor, mountainsThemeTerrainColor,
    mountainsThemeTerrainBorderColor, mountainsThemeWallColor, mountainsThemeCrustColor,
    mountainsThemeGroundLightColor, halloweenThemeBackgroundColor, halloweenThemeTerrainColor,
    halloweenThemeTerrainBorderColor, halloweenThemeWallColor, halloweenThemeCrustColor,
    halloweenThemeGroundLightColor, christmasThemeBackgroundColor, christmasThemeTerrainColor,
    christmasThemeTerrainBorderColor, christmasThemeWallColor, christmasThemeCrustColor,
    christmasThemeGroundLightColor, floatingZoneColor, floatingZoneBorderColor, defaultAreaColor,
    slingshotZoneColor, entityLinkColor, layerActiveColor, layerInactiveColor, selectionTintColor,
    scriptBackgroundColor, functionBackgroundColor, halloweenBadgeColor, christmasBadgeColor, spaceBadgeColor,
    defaultOfferBackgroundColor, defaultOfferFrameColor, statCompleteColor, teamColors, ravuValueColors)

// Read when they are first asked for. A colour that is missing or can't be read is an InvalidDataError.
const Colors& GetColors();

}
