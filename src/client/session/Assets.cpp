/*
 * Loads the texts of the catalogues at once, parses them into one Catalogues and publishes that
 * only when each text was readable; otherwise an alert shows a code and the load ends unfinished.
 * Initialize() first clears what an earlier load left, then runs Load() as a routine. The lookups
 * for thumbnails, event levels and music then read the published catalogues, the session's data
 * and the audio collections that Load() has grouped. They change only the thumbnail cache and the
 * memory of the last level music.
 */
#include "src/client/session/Assets.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/data/OrderedSet.h"
#include "engine/files/Base64.h"
#include "engine/files/Picture.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/session/DataController.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/texts/Language.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(Assets)

namespace {

// What players report when one can't be loaded.
const OrderedMap<std::string, std::string> ERROR_CODES{
    {"data/levels", "L1"},
    {"data/blueprints", "B1"},
    {"data/materials", "M1"},
    {"data/playerIcons", "PI1"},
    {"data/skins", "S1"},
    {"data/gliderSkins", "G1"},
    {"data/hookSkins", "H1"},
    {"data/trophyRoad", "T1"},
    {"data/passes", "P1"},
    {"data/clubIcons", "C1"},
    {"data/scienceUpgrades", "SU1"},
    {"data/profileBackgrounds", "PB1"},
    {"data/skinInteractions", "SI1"}};

// Thumbnails come from other players.
constexpr size_t LARGEST_THUMBNAIL_TEXT = 1 << 20;
constexpr int LONGEST_THUMBNAIL_SIDE = 1024;

// Turns a missing text and a parse error alike into false, so that Load() has one kind of failure
// to handle. Only the parse error is logged here. A failed Read may leave the catalogues half
// filled; Load() drops them then.
bool TryRead(Catalogues& catalogues, const std::string& address, const std::string* text) try {
    if (!text) return false;
    catalogues.Read(address, *text);
    return true;
} catch (const std::exception&) {
    Log::Error("can't read " + address + ": " + Log::CurrentException());
    return false;
}

// Presets without a collection are for the program alone.
AudioCollections ByCollection(const AudioPresets& presets, const std::string& kind) {
    AudioCollections collections;
    OrderedSet<std::string> ids;
    for (const auto& preset : presets) {
        if (preset->collection.empty()) continue;
        // A duplicate is reported, but its preset stays in the list. Ids are compared across all
        // collections of the kind.
        if (!ids.Add(preset->id)) Log::Error("Duplicate " + kind + " id " + preset->id);
        collections[preset->collection].push_back(preset);
    }
    return collections;
}

std::shared_ptr<const Sprite> DefaultThumbnail() {
    return Content::Current().Get<Sprite>("textures/ui/default_thumbnail");
}

}

RoutineHandle Assets::Initialize() {
    Shutdown();
    // The handle is kept so that Shutdown() can stop a load that is still waiting.
    return loading = Run(Load());
}

void Assets::Shutdown() {
    // The load is stopped first: left running, it could publish its catalogues after they were
    // emptied here.
    loading.Stop();
    initialized = false;
    SetCatalogues({});
}

Routine Assets::Load() {
    Log::Info("initializing assets");
    GetLevelCatalogue();
    // All at once, as each takes a frame or two.
    const std::vector<std::string> addresses = Catalogues::Addresses();
    // Requests stand in the order of the addresses, so that one index serves both lists below.
    std::vector<ContentLoadHandle<std::string>> requests;
    for (const std::string& address : addresses) {
        requests.push_back(Content::Current().Load<std::string>(address));
    }
    // Filled apart from the published catalogues, so a failure half way leaves those empty, as
    // Shutdown() left them.
    Catalogues catalogues;
    for (size_t n = 0; n < requests.size(); ++n) {
        const std::string& address = addresses[n];
        ContentLoadHandle<std::string>& request = requests[n];
        while (!request.IsDone()) co_await NextFrame();
        // Parsed before the request is released, as TryRead() gets only a bare pointer to the
        // text.
        const bool wasRead = TryRead(catalogues, address, request.Result().get());
        request.Release();
        if (wasRead) continue;

        auto retry = std::make_shared<bool>(false);  // the alert may outlive the routine
        AlertController::Instance().Open(
            Localization::Get("load_assets_error", ERROR_CODES.At(address)),
            {AlertButton::Retry([retry] { *retry = true; })});
        // Another message may have taken its place: the player is being signed in meanwhile.
        Until answered([retry] { return *retry || !AlertController::Instance().IsOpen(); });
        // Retry and a closed alert both end the routine here with initialized still false. Nothing
        // is loaded again until Initialize() is called once more.
        co_await std::move(answered);
        co_return;
    }
    SetCatalogues(std::move(catalogues));
    // Needs the catalogues published above, as ValidateBlueprints() reads them through
    // GetCatalogues(). Problems are logged and don't stop the load.
    for (const std::string& problem : ValidateBlueprints()) Log::Error(problem);
    soundCollections = ByCollection(AudioCollection::Current().soundAudioPresets, "sound");
    musicCollections = ByCollection(AudioCollection::Current().musicAudioPresets, "music");
    // Set last, so that it is true only once the catalogues and both collections are in place.
    initialized = true;
}

// A season without a pass gives an empty handle and loads nothing. The number of the picture comes
// from the pass: if season 7 has backgroundFromSeason 5, pass_5 is loaded.
RoutineHandle Assets::LoadGlobalAssets(int season) {
    const Pass* pass = GetCatalogues().passes.Find(season);
    if (!pass) return {};
    return Run(
        LoadPassBackground("textures/ui/backgrounds/pass_" + std::to_string(pass->backgroundFromSeason)));
}

// The address is taken by value, because the routine goes on after the caller's temporary string
// is gone.
Routine Assets::LoadPassBackground(std::string address) {
    // The handle in globalAssets remains after the routine ends. The local one is a copy and not a
    // reference, since another call may grow the vector while this one waits.
    ContentLoadHandle<Sprite> background =
        globalAssets.emplace_back(Content::Current().Load<Sprite>(address));
    Until completed([&] { return background.IsDone(); });
    co_await std::move(completed);
}

// Without picture text, a built-in level gives its own sprite and any other the default, and the
// cache isn't asked. With text, a cached sprite wins whatever the new text holds. Failures aren't
// cached, so an unreadable picture is tried and logged again at the next call.
std::shared_ptr<const Sprite> Assets::GetLevelThumbnail(
    const std::string& levelId, std::string_view thumbnail) {
    if (thumbnail.empty()) {
        const StockLevel* level = GetCatalogues().levels.Find(levelId);
        return level ? Content::Current().Get<Sprite>(ThumbnailView::AddressOf(*level)) : DefaultThumbnail();
    }
    if (auto known = levelThumbnailSpriteCache.Find(levelId)) return known;
    try {
        // Checked before decoding, so that oversized text costs no such work. The limit of 1048576
        // Base64 characters amounts to 786432 bytes of picture. The exception ends in the handler
        // below, which gives the default sprite.
        if (thumbnail.size() > LARGEST_THUMBNAIL_TEXT) throw InvalidDataError("the thumbnail is too large");
        const Picture picture = DecodePicture(FromBase64(thumbnail), LONGEST_THUMBNAIL_SIDE);
        return levelThumbnailSpriteCache.SetSprite(levelId, std::make_shared<Texture>(picture));
    } catch (const std::exception&) {
        Log::Error("can't read the thumbnail of level " + levelId + ": " + Log::CurrentException());
        return DefaultThumbnail();
    }
}

// Looks among the built-in event levels first, then among the session's events. Events other than
// races fail the cast and are passed over.
bool Assets::IsEventLevel(const std::string& levelId) {
    if (FindBy(GetCatalogues().levels.eventLevels, &StockLevel::id, levelId)) return true;
    return std::ranges::any_of(Session().Events, [&](const auto& event) {
        const auto* race = dynamic_cast<const RaceEvent*>(event.get());
        return race && race->levelId == levelId;
    });
}

std::shared_ptr<const AudioPreset> Assets::GetMenuMusic() {
    // The session must have its settings by now. Halloween is asked first and wins if both periods
    // overlap.
    const GameSettings& settings = *Session().GameSettings;
    return AudioCollection::Current().FindMusic(
        settings.IsHalloweenMenuActive(ServerTime::Now())   ? "halloween_menu"
        : settings.IsChristmasMenuActive(ServerTime::Now()) ? "christmas_menu"
                                                            : "menu");
}

std::shared_ptr<const AudioPreset> Assets::GetLevelMusic(const LevelData& level) {
    const StockLevels& levels = GetCatalogues().levels;
    // A negative index means no tutorial level. With five tutorial levels, index 4 gets the final
    // music and 0 to 3 the common one. Tutorials leave lastLevelMusic as it was.
    if (int tutorial = levels.GetTutorialLevelIndex(level.id); tutorial >= 0) {
        const bool isLast = tutorial == int(levels.tutorialLevels.size()) - 1;
        return AudioCollection::Current().FindMusic(isLast ? "final_tutorial" : "tutorial");
    }
    AudioPresets choice = MusicFor(level);
    if (choice.empty()) return nullptr;
    // The choice is a copy, so musicCollections stays whole. With two pieces A and B, only B is
    // left to draw after A. A single piece is kept even if it was the last one played, or nothing
    // would be left to draw.
    if (choice.size() > 1) std::erase(choice, lastLevelMusic);
    return lastLevelMusic = choice[size_t(Random::Int(0, int(choice.size())))];
}

// A level with its own choice gets the presets whose ids it names, in the order of the audio
// collection; unknown ids drop out, so the result can be empty. Otherwise the difficulty picks one
// collection, and a level in none of the three gets them all: 3, 4 and 2 pieces give 9.
AudioPresets Assets::MusicFor(const LevelData& level) const {
    AudioPresets music;
    if (!level.defaultMusic) {
        for (const auto& preset : AudioCollection::Current().musicAudioPresets) {
            if (Contains(level.musicIds, preset->id)) music.push_back(preset);
        }
        return music;
    }
    const StockLevels& levels = GetCatalogues().levels;
    if (levels.IsEasyLevel(level.id)) return musicCollections.At("levels_easy");
    if (levels.IsMediumLevel(level.id)) return musicCollections.At("levels_medium");
    if (levels.IsHardLevel(level.id)) return musicCollections.At("levels_hard");
    for (const char* name : {"levels_easy", "levels_medium", "levels_hard"}) {
        const AudioPresets& presets = musicCollections.At(name);
        music.insert(music.end(), presets.begin(), presets.end());
    }
    return music;
}

// The pointers belong to the level catalogue and are valid only as long as its prefabs.
std::vector<const RavuPrefab*> GetSpritePrefabs() {
    std::vector<const RavuPrefab*> sprites;
    for (const auto& [id, prefab] : GetLevelCatalogue().ravuPrefabs) {
        if (!prefab->hidden && prefab->info->type == RavuPrefabType::SPRITE) sprites.push_back(prefab.get());
    }
    return sprites;
}

// Checks only the lines that ask for one specific material or trail. A blueprint with several bad
// lines gives an entry for each.
std::vector<std::string> ValidateBlueprints() {
    const Catalogues& catalogues = GetCatalogues();
    std::vector<std::string> problems;
    for (const Blueprint& blueprint : catalogues.blueprints) {
        for (const BlueprintMaterial& line : blueprint.materials) {
            if (line.type == BlueprintMaterialType::SPECIFIC_MATERIAL &&
                !catalogues.FindMaterial(line.materialId)) {
                problems.push_back("blueprint " + blueprint.id + " has invalid material " + line.materialId);
            }
            // Trails are looked up among the blueprints themselves, not among the materials.
            if (line.type == BlueprintMaterialType::SPECIFIC_TRAIL &&
                !catalogues.FindBlueprint(line.trailId)) {
                problems.push_back("blueprint " + blueprint.id + " has invalid trail " + line.trailId);
            }
        }
    }
    return problems;
}

void PrintTileIds() {
    std::string lines;
    for (const auto& [id, tile] : GetLevelCatalogue().tiles) lines += tile->name + ": " + id + "\n";
    Log::Info(lines);
}

void PrintSkinNames() {
    std::string lines;
    for (const Skin& skin : GetCatalogues().skins) {
        lines += skin.id;
        for (auto [name, language] : EnumEntries(std::type_identity<Language>{})) {
            // A language without a name leaves an empty field, so that the columns stay in line:
            // with three languages and only the first one named, the line is "id,Name,,".
            lines += "," + skin.names.GetOr(name, "");
        }
        lines += "\n";
    }
    Log::Info(lines);
}

}
