// What the level settings show and change, as it was at one moment: for the history of both editors.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

struct LevelSettings {
    LevelSettings() = default;
    LevelSettings(const LocalLevel& localLevel, const LevelData& levelData);

    // Writes back only what differs from `other`, the other side of the same change: what else has changed
    // since then stays, such as a faster run of the author. A run comes back only while the level has it.
    void Restore(const LevelSettings& other, LocalLevel& localLevel, LevelData& levelData) const;
    // The same for what the record in the list of own levels holds.
    void RestoreLocalLevel(const LevelSettings& other, LocalLevel& localLevel) const;

    bool operator==(const LevelSettings&) const = default;

    // In the record of the level.
    std::string name;
    int64_t authorTime = 0;
    std::vector<int64_t> authorLapTimes;
    std::string authorRunId;
    int64_t silverMedalTime = 0, goldMedalTime = 0;
    int32_t laps = 0;
    bool privateLevel = false;

    // In the level itself.
    bool centerCamera = false;
    std::string theme;
    Color customBackgroundColor;
    FillMode customTerrainFillMode{};
    int32_t customTerrainPatternId = 0;
    Vector2 customTerrainPatternTiling, customTerrainPatternOffset;
    Color customTerrainColor, customTerrainSecondaryColor;
    BlendMode customTerrainBlendMode{};
    Color customTerrainBorderColor;
    float customTerrainBorderThickness = 0, customTerrainCornerRadius = 0;
    bool customTerrainRoundReflexAngles = false, customTerrainRoundCollider = false;
    float customTerrainFriction = 0;
    bool defaultMusic = false;
    std::vector<std::string> musicIds;
    bool allowDirectionChange = false, disableReplays = false, disableRevivePads = false;
    bool disableStartAnimation = false;
    Vector2 gravity;
};

}
