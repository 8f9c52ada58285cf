// A whole level in memory: what players make, trade and race on.
//
// One record serves both kinds. A tile level fills the six tile maps and `scripts`; an object level
// (ravuLevel) fills `objects`, `layers` and what stands beside them. Copying a level copies everything in it;
// the game and the editors hold on to single records of the level, which are therefore shared pointers. Maps
// keep the order of the file, which is the order of the simulation.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Vector.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/core/RecordList.h"
#include "src/shared/level/LevelTimes.h"
#include "src/shared/level/ObjectTileData.h"
#include "src/shared/level/objects/RavuBrush.h"
#include "src/shared/level/objects/RavuLayer.h"
#include "src/shared/level/objects/RavuObjectData.h"
#include "src/shared/level/objects/RavuPattern.h"
#include "src/shared/level/objects/RavuUserPrefab.h"
#include "src/shared/level/scripts/GameScript.h"
#include "src/shared/level/scripts/RavuScript.h"

namespace Brastel {

enum class MedalType : int32_t;
struct ClubLeagueLevel;
struct CupEvent;
struct DailyLevelSubmission;
struct Level;
struct LevelSubmission;
struct LocalLevel;
struct RankedLevel;
struct StockLevel;

using TileLayer = OrderedMap<Vector2Int, GenericTileData>;

// Where something is, in the frame of its parent or of the level.
struct RavuTransform {
    Vector2 pos, scale{1, 1};
    float rotation = 0;  // degrees
};

// What the level file holds.
struct StoredLevelData : LevelTimes {
    // The newest: files are written in no other. It goes up with each new field, kind of object, property,
    // and trigger, action or value of scripts: older games don't know them, and then ask for an update.
    static constexpr int32_t SERIALIZATION_VERSION = 18;
    static constexpr int32_t MIN_COMPATIBLE_SERIALIZATION_VERSION = 1;

    StoredLevelData();  // with a new id
    StoredLevelData(const StoredLevelData&);
    StoredLevelData& operator=(const StoredLevelData&);
    ~StoredLevelData();

    std::string id;  // shared by all versions of the level
    int32_t version = 1;
    int32_t serializationVersion = SERIALIZATION_VERSION;  // the format in which it is to be written
    bool ravuLevel = false;                                // of objects instead of tiles

    // Tiles, in the order in which the layers are drawn.
    TileLayer underDecorationTiles, backgroundDecorationTiles, terrainTiles, floatingZoneTiles;
    RecordMap<Vector2Int, ObjectTileData> objectTiles;
    TileLayer foregroundDecorationTiles;

    // Objects, at any depth, by their ids.
    RecordMap<int32_t, RavuObjectData> objects;
    RecordList<RavuLayer> layers;  // the last one in front
    RecordList<RavuUserPrefab> userPrefabs;
    RecordList<RavuBrush> brushes;
    RecordList<RavuPattern> patterns;
    std::vector<Color> colorPalette;  // what the colour picker offers

    int32_t laps = 1;
    bool centerCamera = false;

    RecordMap<std::string, GameScript> scripts;  // of tile levels
    RecordMap<int32_t, RavuScript> ravuScripts;  // of object levels, functions included
    RecordMap<int32_t, RavuVariable> variables;

    std::string theme = "mountains";  // or "halloween", "christmas", "custom"
    // What follows until friction counts for the theme "custom" only.
    Color customBackgroundColor{0, 0, 0, 1};
    FillMode customTerrainFillMode = FillMode::FLAT;
    int32_t customTerrainPatternId = 0;
    Vector2 customTerrainPatternTiling{1, 1}, customTerrainPatternOffset;
    Color customTerrainColor{1, 1, 1, 1}, customTerrainSecondaryColor;
    BlendMode customTerrainBlendMode = BlendMode::ALPHA;
    Color customTerrainBorderColor = Color::FromBytes(213, 213, 213);
    float customTerrainBorderThickness = 0.3f, customTerrainCornerRadius = 0;
    bool customTerrainRoundReflexAngles = false, customTerrainRoundCollider = false;
    float customTerrainFriction = 1;

    bool defaultMusic = true;           // by difficulty, instead of from musicIds
    std::vector<std::string> musicIds;  // presets
    bool allowDirectionChange = false;
    bool disableReplays = false;
    bool disableRevivePads = false;  // in team survival races
    bool disableStartAnimation = false;
    Vector2 gravity{0, -75};
};

struct LevelData : StoredLevelData {
    LevelData();
    LevelData(const LevelData& source);  // without what stands below
    ~LevelData();

    static std::shared_ptr<LevelData> NewLevel();
    static std::shared_ptr<LevelData> NewRavuLevel();
    // About `count` coloured objects on a grid, in random order if asked.
    static std::shared_ptr<LevelData> NewRavuPerformanceTestLevel(int32_t count, bool shuffle, float spacing);

    std::shared_ptr<RavuObjectData> GetRavuObject(int32_t id) const;  // null for an unknown id
    std::shared_ptr<RavuLayer> GetRavuLayer(int32_t id) const;
    std::shared_ptr<RavuLayer> GetActiveRavuLayer() const;
    int32_t GetObjectCount() const;  // tiles included
    int32_t GetScriptCount() const;
    bool AllLayersHidden() const;  // false without layers
    bool AllLayersLocked() const;
    MedalType GetMedalType(int64_t time) const;  // at least bronze

    // The look of the level's theme.
    Color GetBackgroundColor() const;
    Color GetGridColor() const;  // of the editors
    FillMode GetTerrainFillMode() const;
    int32_t GetTerrainPatternId() const;
    Vector2 GetTerrainPatternTiling() const;
    Vector2 GetTerrainPatternOffset() const;
    Color GetTerrainColor() const;
    Color GetTerrainSecondaryColor() const;
    BlendMode GetTerrainBlendMode() const;
    Color GetTerrainBorderColor() const;
    float GetTerrainBorderThickness() const;
    float GetTerrainCornerRadius() const;
    bool GetTerrainRoundReflexAngles() const;
    bool GetTerrainRoundCollider() const;
    float GetTerrainFriction() const;

    // Between the frame of an object's parent and that of the level.
    RavuTransform GetGlobalTransform(const RavuObjectData& object) const;
    RavuTransform GetLocalTransform(const RavuObjectData& object, const RavuTransform& global) const;

    // Takes over times and laps; the list of lap times is one for both from then on.
    void UpdateLevelProperties(const LocalLevel& localLevel);
    // What the record from which the level was opened says about it.
    void UpdateLevelInfo(const StockLevel& stockLevel);
    void UpdateLevelInfo(const LocalLevel& localLevel);
    void UpdateLevelInfo(const Level& level);
    void UpdateLevelInfo(const CupEvent& cup);
    void UpdateLevelInfo(const LevelSubmission& submission);
    void UpdateLevelInfo(const DailyLevelSubmission& submission);
    void UpdateLevelInfo(const ClubLeagueLevel& level);
    void UpdateLevelInfo(const RankedLevel& level);

    // Never stored, and not copied: see UpdateLevelInfo.
    std::string levelName, authorDisplayName;
    std::string authorSkin = "default", authorGliderSkin = "default", authorHookSkin = "default";
    std::string authorTrail = "default", authorSecondaryTrail;  // empty: none
    int64_t championMedalTime = 0;                              // 0: none
};

}
