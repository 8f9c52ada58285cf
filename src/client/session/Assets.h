// Loads the catalogues of the content while the program starts, and keeps what the interface looks up in it.
//
// What the content has is at hand everywhere, in a validator without a window too:
//     GetCatalogues()      what can be owned, crafted and won, and the built-in levels (Catalogues.h)
//     GetLevelCatalogue()  tiles and objects (LevelCatalogue.h)
//     GetColors()          the palette (Colors.h)
//     GetParticleMaterial(), GetDefaultPatternTextures()  (GameTextures.h)
//     UiSprite("main", "lock_icon")  the address of a picture of the interface (Texts.h)
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/ContentLoadHandle.h"
#include "engine/data/OrderedMap.h"
#include "engine/draw/Sprite.h"
#include "src/client/ui/images/SpriteCache.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

struct LevelData;
struct RavuPrefab;

using AudioPresets = std::vector<std::shared_ptr<const AudioPreset>>;
using AudioCollections = OrderedMap<std::string, AudioPresets>;  // by name

class Assets : public Singleton<Assets> {
public:
    // Reads all catalogues. The routine ends with IsInitialized() false when the player has answered that one
    // is missing; then call it again. Ends a load that is still running.
    RoutineHandle Initialize();
    bool IsInitialized() const { return initialized; }
    void Shutdown();

    // Loads the background of the season's pass, which stays loaded.
    RoutineHandle LoadGlobalAssets(int season);

    // A level's picture as its record holds it: Base64 of a PNG or JPEG. What can't be read has the default
    // one. The first picture of a level counts until levelThumbnailSpriteCache.RemoveSprite(levelId).
    std::shared_ptr<const Sprite> GetLevelThumbnail(const std::string& levelId, std::string_view thumbnail);

    // What authors choose from.
    AudioCollections soundCollections, musicCollections;

    // Music by season, and by what the level wants: null when it names music that doesn't exist. Two levels
    // in a row have different music where there is a choice.
    static std::shared_ptr<const AudioPreset> GetMenuMusic();
    std::shared_ptr<const AudioPreset> GetLevelMusic(const LevelData& level);

    // Whether the level belongs to an event, also to one of these days.
    static bool IsEventLevel(const std::string& levelId);

    // By the level's id. Editors keep their own pictures here too, by the id and "_editor".
    SpriteCache levelThumbnailSpriteCache;

private:
    Routine Load();
    Routine LoadPassBackground(std::string address);

    AudioPresets MusicFor(const LevelData& level) const;

    bool initialized = false;
    RoutineHandle loading;
    std::vector<ContentLoadHandle<Sprite>> globalAssets;
    std::shared_ptr<const AudioPreset> lastLevelMusic;
};

// The sprites that the object editor offers, each family behind its parent.
std::vector<const RavuPrefab*> GetSpritePrefabs();

// What the blueprints name and the catalogues lack, one line each.
std::vector<std::string> ValidateBlueprints();

// Lists for developers, in the log.
void PrintTileIds();
void PrintSkinNames();

}
