// How each theme of a level looks. "custom" has its own colours and shapes; the others share the plain ones.
#include "engine/base/Hsv.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

// The one theme whose look comes from the level's own fields. The comparison is exact, so "Custom"
// would count as an unknown theme.
static bool IsCustom(const LevelData& level) { return level.theme == "custom"; }

// Palette names are joined from the theme, "Theme" and the given name: "halloween" with
// "TerrainColor" gives "halloweenThemeTerrainColor". A theme that isn't known here takes the
// colours of "mountains", so an unknown text in a level still gives a palette name.
static Color ThemeColor(const LevelData& level, std::string_view name) {
    const bool known = level.theme == "halloween" || level.theme == "christmas";
    return PaletteColor((known ? level.theme : "mountains") + "Theme" + std::string(name));
}

Color LevelData::GetBackgroundColor() const {
    return IsCustom(*this) ? customBackgroundColor : ThemeColor(*this, "BackgroundColor");
}
Color LevelData::GetTerrainColor() const {
    return IsCustom(*this) ? customTerrainColor : ThemeColor(*this, "TerrainColor");
}
Color LevelData::GetTerrainBorderColor() const {
    return IsCustom(*this) ? customTerrainBorderColor : ThemeColor(*this, "TerrainBorderColor");
}

// The grid keeps the hue and saturation of the background and differs in brightness by 0.03. It is
// lighter, 0.5 giving 0.53, unless the background is above 0.9: 0.95 gives 0.92, where adding
// could pass 1.
Color LevelData::GetGridColor() const {
    Hsv color = ToHsv(GetBackgroundColor());
    color.value += color.value > 0.9f ? -0.03f : 0.03f;
    return ToColor(color);
}

// All themes but the custom one share the look that a new level begins with.
static const LevelData& Look(const LevelData& level) {
    // Made once, at the first call, with the defaults of LevelData. Changing a default of a custom
    // field therefore changes how levels of the other themes look too.
    static const LevelData PLAIN;
    return IsCustom(level) ? level : PLAIN;
}

// These getters ignore the custom fields of a level with another theme, even if they are set.
FillMode LevelData::GetTerrainFillMode() const { return Look(*this).customTerrainFillMode; }
int32_t LevelData::GetTerrainPatternId() const { return Look(*this).customTerrainPatternId; }
Vector2 LevelData::GetTerrainPatternTiling() const { return Look(*this).customTerrainPatternTiling; }
Vector2 LevelData::GetTerrainPatternOffset() const { return Look(*this).customTerrainPatternOffset; }
Color LevelData::GetTerrainSecondaryColor() const { return Look(*this).customTerrainSecondaryColor; }
BlendMode LevelData::GetTerrainBlendMode() const { return Look(*this).customTerrainBlendMode; }
float LevelData::GetTerrainBorderThickness() const { return Look(*this).customTerrainBorderThickness; }
float LevelData::GetTerrainCornerRadius() const { return Look(*this).customTerrainCornerRadius; }
bool LevelData::GetTerrainRoundReflexAngles() const { return Look(*this).customTerrainRoundReflexAngles; }
bool LevelData::GetTerrainRoundCollider() const { return Look(*this).customTerrainRoundCollider; }
float LevelData::GetTerrainFriction() const { return Look(*this).customTerrainFriction; }

}
