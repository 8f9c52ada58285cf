/*
 * Plays sounds and music through Audio on silent test waves and checks handles, volumes, fades and
 * changes of track. The fixture builds a scene with one Audio component, and the tests move its
 * time on by hand with Run, in frames of 0.05 seconds. Where a track has to be read by another
 * thread, RunUntilMusicIs waits on the real clock instead. Volumes come from the local settings,
 * which start at their defaults because the folders are empty. The last test stands apart from the
 * fixture and looks at the program's own presets.
 */
#include "src/client/audio/Audio.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/content/Content.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/renderers/TileMap.h"
#include "engine/renderers/TransitionOverlay.h"
#include "src/client/local/LocalData.h"
#include "src/client/render/GameRenderer.h"
#include "src/shared/game/Game.h"
#include "tests/RunUntil.h"
#include "tests/TemporaryFolders.h"
#include "tests/engine/TemporaryContent.h"
#include "tests/engine/Wave.h"

namespace Brastel {

// The order of members matters: folders and content are replaced before the runtime exists, and
// the runtime is destroyed before they are put back. beep and hum share one clip, but hum loops,
// so it goes on until something stops it.
struct AudioTest : testing::Test {
    TemporaryFolders folders;
    TemporaryContent content;
    Runtime runtime;
    Object* player = nullptr;
    std::shared_ptr<AudioPreset> beep = Preset({"beep"}), hum = Preset({"beep"});
    std::shared_ptr<AudioPreset> calm = Preset({"calm"}), wild = Preset({"wild"});

    AudioTest() {
        for (const char* name : {"beep.wav", "calm.wav", "wild.wav"})
            content.AddFile("sound", name, MakeWave(0.5));
        // Makes "hum" known by its id, for the test in which a game names its sound. It is another
        // object than the member hum.
        content.AddFile(
            "text", "data/audio.json",
            R"({"soundAudioPresets": [{"id": "hum", "clips": ["beep"], "loop": true}]})");
        LocalData::Load();
        player = runtime.AddScene("main").Add("Audio");
        Object::Make(*player)->Add<SoundSource>();
        player->Add<Audio>();
        hum->loop = calm->loop = wild->loop = true;
        calm->group = AudioGroup::MENU_MUSIC;
        wild->group = AudioGroup::GAME_MUSIC;
        Run(0.05);
    }

    // A preset without an id, not looping, in the default group; the constructor changes what a
    // test needs otherwise.
    static std::shared_ptr<AudioPreset> Preset(std::vector<std::string> clips) {
        auto preset = std::make_shared<AudioPreset>();
        preset->clips = std::move(clips);
        return preset;
    }
    static LocalAudioSettings& Settings() { return LocalData::Instance().settings.audio; }
    // The first clip stands for the track. It is read only while something plays, so silence gives
    // "none" whatever the preset is.
    static std::string Music() {
        auto preset = Audio::MusicAudioInstance().Preset();
        return Audio::MusicAudioInstance().IsPlaying() ? preset->clips[0] : "none";
    }
    // Adding 0.5 rounds to the nearest frame: 0.6 seconds are 12 frames, even if the product comes
    // out just below 12.
    void Run(double seconds) {
        for (int i = 0; i < int(seconds * 20 + 0.5); ++i) runtime.RunFrame(0.05);
    }
    // Reading a track takes a moment of its own.
    void RunUntilMusicIs(const std::string& clip) {
        // A failure also prints what was playing instead.
        EXPECT_TRUE(RunUntil(runtime, [&] { return Music() == clip; })) << Music();
    }
};

TEST_F(AudioTest, AHandleIsDeafToWhatPlaysAfterItsSound) {
    AudioInstance first = Audio::PlaySound(beep);
    EXPECT_TRUE(first.IsPlaying());
    EXPECT_EQ(Audio::GetSoundAudioInstance(first.Id()).Id(), first.Id());
    // The fade would take 5 seconds, but the clip lasts half a second. So the sound ends by itself
    // within 0.6 seconds, with its fade unfinished.
    Audio::FadeOut(first, 5);
    Run(0.6);
    EXPECT_FALSE(first.IsPlaying());

    AudioInstance second = Audio::PlaySound(hum);  // in the same slot
    EXPECT_FALSE(Audio::GetSoundAudioInstance(first.Id()));
    // The old handle still names the slot that hum now uses. Its id no longer fits, so neither
    // call may reach the new sound.
    first.Stop();
    first.SetFadeVolume(0);
    Run(0.3);
    EXPECT_TRUE(second.IsPlaying());
    EXPECT_EQ(Audio::GetAudioInstanceVolume(second), 1);  // the old fade is over, too
}

TEST_F(AudioTest, VolumesAndFadesActAtOnce) {
    Settings().masterVolume = 0.5f;
    AudioInstance instance = Audio::PlaySound(hum, nullptr, 0.5f);
    // The factors are multiplied when asked for: 0.5 of the master times 0.5 of the call is 0.25,
    // and half the effects volume makes it 0.125. No frame is run between.
    EXPECT_EQ(Audio::GetAudioInstanceVolume(instance), 0.25f);
    Settings().sfxVolume = 0.5f;
    EXPECT_EQ(Audio::GetAudioInstanceVolume(instance), 0.125f);

    // Fades go on while the game's time stands. After 10 frames of 0.05 a fade of one second is
    // half done; the tolerance is a little more than one frame. FadeVolume is read, as the full
    // volume of a looping sound would be 0 here.
    runtime.clock.SetTimeScale(0);
    Audio::FadeOut(instance, 1);
    Run(0.5);
    const float reached = instance.FadeVolume();
    EXPECT_NEAR(reached, 0.5f, 0.06f);
    // Fading in begins at the volume reached, not at 0, so there is no jump.
    Audio::FadeIn(instance, 1);
    EXPECT_GE(instance.FadeVolume(), reached);
    Run(1.1);
    EXPECT_EQ(instance.FadeVolume(), 1);
    // A fade of no length stops the sound within the call, without a frame.
    Audio::FadeOut(instance, 0);
    EXPECT_FALSE(instance.IsPlaying());
}

TEST_F(AudioTest, WhatGoesOnIsSilentWhileTimeStands) {
    AudioInstance instance = Audio::PlaySound(hum);
    runtime.clock.SetTimeScale(0);
    EXPECT_EQ(Audio::GetAudioInstanceVolume(instance), 0);
    runtime.clock.SetTimeScale(0.1f);
    // Time's scale is a switch and not a factor: at 0.1 the volume is whole again.
    EXPECT_EQ(Audio::GetAudioInstanceVolume(instance), 1);
}

// A caller can keep and look up the id as usual, without asking whether the sound was audible.
TEST_F(AudioTest, WhatIsSilencedIsNotStartedButHasAnId) {
    Settings().sfxVolume = 0;
    AudioInstance instance = Audio::PlaySound(hum);
    EXPECT_FALSE(instance.IsPlaying());
    EXPECT_TRUE(Audio::GetSoundAudioInstance(instance.Id()));
}

TEST_F(AudioTest, ASoundInTheWorldEndsWithItsObject) {
    Object* saw = runtime.Scenes()[0]->Add("saw");
    AudioInstance instance = Audio::PlaySound(hum, saw);
    Run(0.1);
    EXPECT_TRUE(instance.IsPlaying());
    // hum loops, so nothing but the end of its object can stop it here.
    saw->Destroy();
    Run(0.1);
    EXPECT_FALSE(instance.IsPlaying());
}

// They name a sound, and have no word to stop it.
TEST_F(AudioTest, WhatScriptsOfTilesSetOffIsHeardOnce) {
    auto* game = runtime.Scenes().front()->Add("game")->Add<Game>();
    auto* renderer = game->object->Add<GameRenderer>();
    renderer->game = game;
    game->SetSound("hum");
    renderer->Render(true);
    const auto* source = player->GetInTree<SoundSource>();
    EXPECT_TRUE(source->IsPlaying());
    // The preset loops in the data, yet one second is enough for the half second of its clip to
    // end: the loop is dropped for such sounds.
    Run(1);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, AFloodOfSoundsStaysBounded) {
    // No frame runs in between and these loops don't end by themselves, so the bound must hold
    // within PlaySound, and a new sound must still find a place.
    for (int i = 0; i < 5000; ++i) Audio::PlaySound(hum);
    EXPECT_LT(player->Children().size(), 100u);
    EXPECT_TRUE(Audio::PlaySound(hum).IsPlaying());
    EXPECT_TRUE(Audio::PlaySound(beep).IsPlaying());
}

TEST_F(AudioTest, MusicChangesAndStays) {
    Audio::PlayMusic(calm);
    RunUntilMusicIs("calm");
    Run(0.4);
    EXPECT_EQ(Audio::GetAudioInstanceVolume(Audio::MusicAudioInstance()), 1);
    // The playing clip, calm, is among those of the new preset, so it counts as the same music. A
    // change would have begun to fade, and the volume would be below 1.
    Audio::PlayMusic(Preset({"wild", "calm"}));
    Run(0.1);
    EXPECT_EQ(Audio::GetAudioInstanceVolume(Audio::MusicAudioInstance()), 1);

    Audio::PlayMusic(wild);
    for (int i = 0; i < 3; ++i) {  // asking again and again doesn't hold it up
        Run(0.1);
        Audio::PlayMusic(wild);
    }
    RunUntilMusicIs("wild");

    // A group that is silent stops it; another one may carry the same preset.
    Settings().menuMusicVolume = 0;
    Audio::PlayMusic(calm);
    RunUntilMusicIs("none");
    // The group given here goes before the preset's own, whose volume is 0.
    Audio::PlayMusic(calm, AudioGroup::GAME_MUSIC);
    RunUntilMusicIs("calm");
}

TEST_F(AudioTest, TheLastWordOnMusicCounts) {
    Audio::PlayMusic(calm);
    RunUntilMusicIs("calm");
    Audio::PlayMusic(wild);
    Run(0.1);
    // Stops in the middle of the change from calm to wild. The waiting track must be forgotten, or
    // it would start once calm has faded.
    Audio::StopMusic();
    for (int i = 0; i < 20; ++i) {
        Run(0.05);
        Audio::StopMusic();
        EXPECT_NE(Music(), "wild");
    }
    EXPECT_EQ(Music(), "none");

    Audio::PlayMusic(calm);
    Audio::PlayMusic(wild);
    RunUntilMusicIs("wild");
    // A second more, in case the calm that was asked for first turns up late.
    Run(1);
    EXPECT_EQ(Music(), "wild");

    // Who changes their mind at once hears nothing of it.
    for (const auto& other : {calm, std::shared_ptr<AudioPreset>()}) {
        // The empty preset asks for silence. As wild is asked for again before the next frame, it
        // keeps playing; its volume may dip a little, but not down to 0.7.
        Audio::PlayMusic(other);
        Audio::PlayMusic(wild);
        for (int i = 0; i < 20; ++i) {
            Run(0.05);
            EXPECT_EQ(Music(), "wild");
            EXPECT_GT(Audio::GetAudioInstanceVolume(Audio::MusicAudioInstance()), 0.7f);
        }
    }
}

TEST(AudioPresets, AllHaveTheirSounds) {
    Runtime runtime;
    const AudioCollection& all = AudioCollection::Current();
    std::set<std::string> ids, collections;
    // One set for both lists: a sound and a piece of music may not share an id either.
    for (const auto* presets : {&all.soundAudioPresets, &all.musicAudioPresets}) {
        for (const auto& preset : *presets) {
            EXPECT_TRUE(ids.insert(preset->id).second) << preset->id;
            collections.insert(preset->collection);
            for (const std::string& clip : preset->clips)
                EXPECT_TRUE(Content::Current().Has<SoundClip>(clip)) << clip;
        }
    }
    for (const char* name : {"levels_easy", "levels_medium", "levels_hard"})
        EXPECT_TRUE(collections.contains(name));
}

}
