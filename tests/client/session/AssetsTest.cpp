/*
 * Loads the game's catalogues, texts, music, thumbnails and shared textures through an Assets
 * component and checks that they are complete and agree with one another. Loading is a routine
 * that advances with the frames of a Runtime, so the fixtures run frames until its handle has
 * ended. Error lines of the log are gathered in a list, and several tests pass only if it stays
 * empty or holds exactly what they expect. Catalogues and localization tables are global, so
 * whoever fills them has to empty them again before the next test.
 */
#include "src/client/session/Assets.h"

#include <gmock/gmock.h>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"
#include "engine/draw/DrawMaterial.h"
#include "engine/files/Base64.h"
#include "src/client/backend/ReplayLoaderResult.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/graphics/GameTextures.h"
#include "src/shared/level/LevelCatalogue.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/match/GameParams.h"
#include "src/shared/records/match/QueueType.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/social/UserPresence.h"
#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"
#include "tests/RunUntil.h"
#include "tests/client/session/Messages.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct AssetsTest : testing::Test {
    AssetsTest() {
        // Set before the scenes are built, so that errors logged while the components are added
        // are gathered too.
        Log::SetListener([this](LogLevel level, std::string_view line) {
            if (level == LogLevel::ERROR) errors.emplace_back(line);
        });
        assets = runtime.AddScene("main").Add()->Add<Assets>();
        alert = runtime.AddScene("alert").Add()->Add<AlertInTest>();
    }
    ~AssetsTest() override {
        // The listener writes into errors, which is destroyed before runtime. It has to go first,
        // or a line logged while the runtime is torn down would reach a vector that is gone.
        Log::SetListener(nullptr);
        SetCatalogues({});
        Localization::SetTables({});
    }
    // True means only that the routine is over. It also ends after a failed load, so callers ask
    // IsInitialized as well.
    bool Load(const RoutineHandle& routine) {
        return RunUntil(runtime, [&] { return routine.HasEnded(); });
    }

    Runtime runtime;
    Assets* assets;
    AlertInTest* alert;
    std::vector<std::string> errors;
};

// Starts each test with everything loaded. Fatal assertions can't be used in a constructor, so
// after a failed load the test body still runs and reports its own failures too.
struct CatalogueTest : AssetsTest {
    CatalogueTest() {
        EXPECT_TRUE(Load(assets->Initialize()));
        EXPECT_TRUE(assets->IsInitialized());
        EXPECT_THAT(ValidateBlueprints(), IsEmpty());
    }
    // Bound before the constructor body runs, thus before anything is loaded. It shows the loaded
    // entries because GetCatalogues keeps handing out the same object, whose content is replaced.
    const Catalogues& all = GetCatalogues();
};

// The id serves only the failure message, which names the entry and the language that lacks a
// text.
void ExpectAllLanguages(const LocalizedTexts& texts, const std::string& id) {
    for (auto [name, language] : EnumEntries(std::type_identity<Language>{})) {
        EXPECT_TRUE(texts.Has(name)) << id << " " << name;
    }
}

}

TEST_F(AssetsTest, LoadOnceHoweverOftenTheyAreAskedTo) {
    RoutineHandle first = assets->Initialize();
    // Asked while the first routine is still under way, so the first is stopped and the second
    // does the whole work.
    ASSERT_TRUE(Load(assets->Initialize()));
    EXPECT_TRUE(first.WasStopped());
    ASSERT_TRUE(assets->IsInitialized());
    // Kept to compare with the count after another Initialize: entries that were appended a second
    // time would raise it.
    const size_t skins = GetCatalogues().skins.size();
    EXPECT_GT(skins, 10u);
    ASSERT_TRUE(Load(assets->Initialize()));
    EXPECT_EQ(GetCatalogues().skins.size(), skins);
    EXPECT_FALSE(assets->soundCollections.IsEmpty());
    for (auto name : {"levels_easy", "levels_medium", "levels_hard"}) {
        EXPECT_FALSE(assets->musicCollections.At(name).empty());
    }
    // This key comes from the catalogue, so the pass exists and may take some frames to load. For
    // 999 no frame is run at all: the routine has to be over when the call returns, and without a
    // logged error.
    EXPECT_TRUE(Load(assets->LoadGlobalAssets(GetCatalogues().passes.begin()->key)));
    EXPECT_TRUE(assets->LoadGlobalAssets(999).HasEnded());
    EXPECT_THAT(errors, IsEmpty());

    assets->Shutdown();
    EXPECT_FALSE(assets->IsInitialized());
    EXPECT_TRUE(GetCatalogues().skins.empty());
}

TEST(AssetsFailure, ACatalogueThatCannotBeReadAsksThePlayer) {
    {
        // The level catalogue is asked for before TemporaryContent exists, so this call can't meet
        // the stub files below. The block also ends this runtime before the one under test is
        // built.
        Runtime runtime;
        GetLevelCatalogue();
    }
    TemporaryContent content;
    content.AddFile("text", "data/levels.json", "{}");
    content.AddFile("text", "data/blueprints.json", R"({"COMMON": []})");
    Runtime runtime;
    auto* assets = runtime.AddScene("main").Add()->Add<Assets>();
    auto* alert = runtime.AddScene("alert").Add()->Add<AlertInTest>();
    // The placeholder takes the error code, which makes "Problem {0}" into "Problem B1".
    // AlertInTest joins text, detail and buttons with bars, so the empty middle part means that no
    // detail was given.
    Localization::SetTables({Language::EN, {{"load_assets_error", "Problem {0}"}}, {}});

    RoutineHandle loading = assets->Initialize();
    RunUntil(runtime, [&] { return !alert->said.empty(); });
    EXPECT_EQ(alert->said, "Problem B1||retry");
    // The routine waits for the answer of the player. Pressing retry then ends this routine within
    // one frame, and the assets are still not initialized.
    EXPECT_FALSE(loading.HasEnded());
    alert->Press(0);
    runtime.RunFrame(0.01);
    EXPECT_TRUE(loading.HasEnded());
    EXPECT_FALSE(assets->IsInitialized());
    // There is no fixture here that would empty the tables.
    Localization::SetTables({});
}

TEST_F(CatalogueTest, EveryEntryIsComplete) {
    // One lambda serves lists with different entry types: the requires conditions leave out the
    // check of names or app version where the type has no such member. An id is the one thing that
    // each of these types must have.
    const auto check = [](const auto& entries) {
        for (const auto& entry : entries) {
            if constexpr (requires { entry.names; }) ExpectAllLanguages(entry.names, entry.id);
            if constexpr (requires { entry.requiredAppVersion; }) {
                EXPECT_TRUE(VersionUtils::IsRequiredVersion(entry.requiredAppVersion)) << entry.id;
            }
            // An entry finds itself, so the count is 1 for a unique id. Two entries with the same
            // id both count 2, and both are reported.
            EXPECT_EQ(std::ranges::count(entries, entry.id, [](const auto& other) { return other.id; }), 1)
                << entry.id;
        }
    };
    check(all.skins), check(all.blueprints), check(all.materials), check(all.gliderSkins);
    check(all.hookSkins), check(all.playerIcons), check(all.clubIcons), check(all.profileBackgrounds);
    // Passes lie in a map by season rather than in a list with ids, so the key is compared with
    // the season that the pass itself states.
    for (const auto& [season, pass] : all.passes) {
        EXPECT_EQ(pass.season, season);
        ExpectAllLanguages(pass.names, "pass");
    }
    for (const SkinInteraction& interaction : all.skinInteractions) {
        EXPECT_TRUE(all.FindSkin(interaction.skinA) && all.FindSkin(interaction.skinB)) << interaction.skinA;
    }
}

TEST_F(CatalogueTest, RewardsNameWhatExists) {
    // Looks up the subType in the place that belongs to the type of the reward. For types without
    // a branch only the amount is checked, so a new type that names something needs a branch here.
    const auto check = [&](const ClaimableReward& reward) {
        using enum ClaimableRewardType;
        const std::string what = reward.id + " " + std::string(EnumName(reward.type)) + " " + reward.subType;
        EXPECT_GE(reward.amount, 1) << what;
        if (reward.type == SKIN || reward.type == BLUEPRINT || reward.type == MATERIAL) {
            EXPECT_TRUE(reward.GetRarity()) << what;
        } else if (reward.type == GLIDER_SKIN) {
            EXPECT_TRUE(all.FindGliderSkin(reward.subType)) << what;
        } else if (reward.type == HOOK_SKIN) {
            EXPECT_TRUE(all.FindHookSkin(reward.subType)) << what;
        } else if (reward.type == PLAYER_ICON) {
            EXPECT_TRUE(FindBy(all.playerIcons, &PlayerIcon::id, reward.subType)) << what;
        } else if (reward.type == EMOTE) {
            EXPECT_TRUE(Content::Current().Has<Sprite>("textures/ui/emotes/" + reward.subType)) << what;
        } else if (reward.type == FEATURE) {
            // Only whether the parsing succeeds matters; the value isn't used.
            Feature feature{};
            EXPECT_TRUE(TryParseEnum(reward.subType, feature)) << what;
        }
    };
    std::vector<std::string> features;
    for (const TrophyRoadReward& step : all.trophyRoad.rewards) {
        check(step.reward);
        if (step.reward.type == ClaimableRewardType::FEATURE) features.push_back(step.reward.subType);
    }
    // Compares regardless of order but counts duplicates. A feature that is added to the road,
    // removed from it or given twice fails here until this list is changed too.
    EXPECT_THAT(
        features, testing::UnorderedElementsAre(
                      "MEDIUM_LEVELS", "HARD_LEVELS", "SEASON_LEVELS", "RANKED_LEVELS", "CLUBS", "EVENTS",
                      "SCIENCE_LAB"));
    for (const auto& [season, pass] : all.passes) {
        for (const PassStep& step : pass.steps) {
            check(step.freeReward);
            check(step.paidReward);
        }
    }
    for (const ScienceUpgrade& upgrade : all.scienceUpgrades) {
        check(upgrade.reward);
        // An upgrade without a skin passes. One with a skin has to hand out that same skin as its
        // reward.
        EXPECT_TRUE(upgrade.GetSkin().empty() || upgrade.reward.subType == upgrade.GetSkin());
    }
}

// Keys that are put together from the names of values.
TEST_F(CatalogueTest, EveryValueHasAText) {
    const Json english = Json::Parse(*Content::Current().Get<std::string>("localization/en"));
    Localization::SetTables({Language::EN, FromJson<OrderedMap<std::string, std::string>>(english), {}});
    // The arguments carry only their types: Rarity{} stands for the whole enumeration, and askAll
    // goes through all its values. The returned texts are dropped, since a missing key is expected
    // to show as a logged error, which the last line of the test looks for.
    const auto ask = [](auto... enumerations) {
        const auto askAll = [](auto first) {
            for (auto [name, value] : EnumEntries(std::type_identity<decltype(first)>{})) GetText(value);
        };
        (askAll(enumerations), ...);
    };
    ask(Rarity{}, Feature{}, GameMode{}, UserReportType{}, LevelReportType{}, CustomLevelTopTimeFrame{},
        ClubJoinType{}, ClubRole{}, ClubReportType{}, LevelLoaderResult{}, ReplayLoaderResult{},
        TrailCategory{}, MaterialCategory{});
    for (auto [name, value] : EnumEntries(std::type_identity<Rarity>{})) {
        GetSkinText(value), GetTrailText(value), GetMaterialText(value);
    }
    for (auto [name, value] : EnumEntries(std::type_identity<QueueType>{})) GetName(value);
    for (auto [name, value] : EnumEntries(std::type_identity<PresenceState>{})) {
        UserPresence presence;
        presence.state = value;
        presence.GetText(DateTime::Now());
    }
    for (const Material& material : all.materials) material.GetName();
    for (const ScienceUpgrade& upgrade : all.scienceUpgrades) {
        upgrade.GetName(), upgrade.GetDescription();
        if (upgrade.HasPaidDescription()) upgrade.GetPaidDescription();
    }
    for (const League& league : Constants::LEAGUES) league.GetName(), league.GetNameWithoutNumber();
    // The JSON holds nothing but the type, so each kind of event has to be readable, and give its
    // four texts, with all other fields at their defaults.
    for (auto [name, type] : EnumEntries(std::type_identity<EventType>{})) {
        auto event =
            FromJson<std::unique_ptr<GameEvent>>(Json::Parse("{\"type\": \"" + std::string(name) + "\"}"));
        event->GetText(), event->GetDescription(), event->GetNotificationTitle(),
            event->GetNotificationText();
    }
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(AssetsTest, ThumbnailsOfOthersAreReadWithCare) {
    const auto standard = assets->GetLevelThumbnail("a", "");
    EXPECT_EQ(assets->GetLevelThumbnail("a", "no picture"), standard);
    // A well-formed picture, 4000 x 1 pixels with 4 bytes each making 16000, so it is turned down
    // for its size and not for damage.
    const std::string huge = ToBase64(EncodePng({4000, 1, Bytes(16000)}));
    EXPECT_EQ(assets->GetLevelThumbnail("a", huge), standard);
    // Three calls but two errors: an empty text just means that there is no picture, while the
    // unreadable and the oversized one are logged.
    EXPECT_EQ(errors.size(), 2u);

    // The standard sprite that was handed out before isn't stored under "a", or it would come back
    // here instead of the 3 x 2 picture.
    const auto own = assets->GetLevelThumbnail("a", ToBase64(EncodePng({3, 2, Bytes(24, 255)})));
    EXPECT_EQ(own->texture->Size(), Vector2Int(3, 2));
    EXPECT_EQ(assets->GetLevelThumbnail("a", huge), own);  // the first one stays
    assets->levelThumbnailSpriteCache.RemoveSprite("a");
    EXPECT_EQ(own->texture->Size(), Vector2Int(3, 2));  // who shows it keeps it
}

TEST_F(AssetsTest, GameTexturesAreShared) {
    const auto sparks = GetParticleMaterial("circle", BlendMode::ADDITIVE);
    EXPECT_EQ(sparks->blending, Blending::ADDITIVE);
    // Pointers are compared, so material and sprite must use the very same texture object and not
    // two equal ones.
    EXPECT_EQ(sparks->texture, GetParticleSprite("circle")->texture);
    EXPECT_EQ(GetParticleMaterial("circle", BlendMode::ADDITIVE), sparks);
    // An unknown name gives the plain material with ALPHA, although ADDITIVE was asked for.
    EXPECT_EQ(GetParticleMaterial("unknown", BlendMode::ADDITIVE), DrawMaterial::Plain(Blending::ALPHA));

    // More than three patterns, so the indices 0 and 2 below are in range. An index of -1 gives an
    // empty list.
    EXPECT_GT(GetDefaultPatternCount(), 3);
    EXPECT_EQ(GetDefaultPatternTextures(0).size(), 1u);
    EXPECT_GT(GetDefaultPatternTextures(2).size(), 1u);
    EXPECT_TRUE(GetDefaultPatternTextures(-1).empty());
}

TEST_F(CatalogueTest, LevelsHaveMusicThatChanges) {
    const auto nameOf = [](const std::shared_ptr<const AudioPreset>& preset) {
        return preset ? preset->id : "";
    };
    LevelData level;
    level.id = all.levels.tutorialLevels.front().id;
    EXPECT_EQ(nameOf(assets->GetLevelMusic(level)), "tutorial");
    level.id = all.levels.tutorialLevels.back().id;
    EXPECT_EQ(nameOf(assets->GetLevelMusic(level)), "final_tutorial");
    // Only the collection is compared, because which piece of it is chosen is left open.
    level.id = all.levels.officialLevels.At(1).hardLevels.front().id;
    EXPECT_EQ(assets->GetLevelMusic(level)->collection, "levels_hard");

    level.id = "own";
    // Starts empty, and nameOf turns null into an empty name, so the first round also demands that
    // there is music at all. Each later round demands a piece other than the one just before.
    std::string last;
    for (int time = 0; time < 20; ++time) {
        const std::string now = nameOf(assets->GetLevelMusic(level));
        EXPECT_NE(now, last);
        last = now;
    }
    level.defaultMusic = false;
    level.musicIds = {last};
    EXPECT_EQ(nameOf(assets->GetLevelMusic(level)), last);  // there is no other
    level.musicIds = {"no_such_music"};
    EXPECT_EQ(assets->GetLevelMusic(level), nullptr);
}

TEST_F(AssetsTest, OfTwoTilesWithOneIdTheLaterCounts) {
    LevelCatalogue catalogue;
    // The second "a" replaces the first in the lookup, but "b" still points to the old tile as its
    // parent. A replaced tile therefore has to stay alive.
    catalogue.ReadTiles(R"({"tiles": [{"id": "a", "name": "old", "subtiles": [{"id": "b"}]},
                                      {"id": "a", "name": "new"}]})");
    EXPECT_EQ(catalogue.FindTile("a")->name, "new");
    EXPECT_EQ(catalogue.FindTile("b")->parentTile->name, "old");
    EXPECT_THAT(errors, ElementsAre("Duplicate tile id a name=new existing=old"));
}

TEST_F(AssetsTest, ThePaletteIsWhole) {
    EXPECT_GE(GetColors().teamColors.size(), 4u);
    EXPECT_GE(GetColors().ravuValueColors.size(), 1u);
    EXPECT_EQ(PaletteColor("epicColor"), GetColors().epicColor);
}

TEST(SpriteCache, DropsWhatWasStoredFirst) {
    // Each letter is the name of a sprite, stored from left to right. With limit 2, "abc" loses a.
    // In "abac" the second a counts as newly stored, so b is then the oldest and c pushes it out.
    // A limit of 0 means no limit, and all four stay.
    struct {
        int limit;
        std::string stored, kept;
    } cases[] = {{2, "abc", "bc"}, {2, "abac", "ac"}, {0, "abcd", "abcd"}};
    for (const auto& [limit, stored, kept] : cases) {
        SpriteCache cache(limit);
        for (char name : stored) cache.SetSprite(std::string(1, name), std::make_shared<Texture>(1, 1));
        std::string left;
        // Asks in alphabetical order, so kept has to be written in that order too, whatever the
        // order of storing was.
        for (char name : std::string("abcd")) {
            if (cache.Find(std::string(1, name))) left += name;
        }
        EXPECT_EQ(left, kept) << stored;
    }
}

}
