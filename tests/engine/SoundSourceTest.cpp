/*
 * Plays generated hums through SoundSource and checks how long each is reported as playing. Clips
 * come from MakeWave by way of SoundClip::Read, each source sits on an object of its own, and time
 * passes in frames of 0.05 seconds. Some tests hold no expectation on the outcome and pass if the
 * frames run through.
 */
#include "engine/sound/SoundSource.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/base/Error.h"
#include "engine/object/Runtime.h"
#include "engine/sound/SoundListener.h"
#include "tests/engine/Wave.h"

namespace Brastel {

struct SoundSourceTest : testing::Test {
    Runtime runtime;
    Scene& scene = runtime.AddScene("sounds");

    static std::shared_ptr<SoundClip> Clip(double seconds) {
        std::string wave = MakeWave(seconds);
        return SoundClip::Read(Bytes(wave.begin(), wave.end()), "hum");
    }
    SoundSource* Play(const std::shared_ptr<SoundClip>& clip, bool loop = false, float pitch = 1) {
        // The fields are set before Play, so the sound starts with them.
        auto* source = scene.Add()->Add<SoundSource>();
        source->clip = clip;
        source->loop = loop;
        source->pitch = pitch;
        source->Play();
        return source;
    }
    void Run(double seconds) {
        // Adding 0.5 rounds to the nearest whole frame, so 0.3 seconds gives 6 frames even if the
        // product falls just below 6.
        for (int i = 0; i < int(seconds * 20 + 0.5); ++i) runtime.RunFrame(0.05);
    }
};

TEST_F(SoundSourceTest, PlaysForAsLongAsItsClip) {
    auto clip = Clip(0.5);
    EXPECT_NEAR(clip->Length(), 0.5, 0.001);
    SoundSource* once = Play(clip);
    SoundSource* fast = Play(clip, false, 2);
    SoundSource* loop = Play(clip, true);
    // Sounds keep to real time: with scaled time standing still they must end all the same.
    runtime.clock.SetTimeScale(0);
    Run(0.3);
    EXPECT_TRUE(once->IsPlaying());
    // At pitch 2 the half second lasts 0.25 seconds.
    EXPECT_FALSE(fast->IsPlaying());
    Run(0.3);
    EXPECT_FALSE(once->IsPlaying());
    EXPECT_TRUE(loop->IsPlaying());
    // At 0.6 seconds the loop is 0.1 into its second round. Without loop it plays out the
    // remaining 0.4 and ends within the next Run.
    loop->loop = false;
    Run(0.5);
    EXPECT_FALSE(loop->IsPlaying());
}

TEST_F(SoundSourceTest, StopsWithItsObject) {
    SoundSource* source = Play(Clip(1), true);
    source->object->SetActive(false);
    // No frame has run since: switching the object off stops the sound at once.
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->object->SetActive(true);
    source->Play();
    // The source is playing when its object goes, and the frames after it must cope with that.
    source->object->Destroy();
    Run(0.1);
}

TEST_F(SoundSourceTest, MoreThanTheDeviceCanPlayKeepTheirTime) {
    scene.Add()->Add<SoundListener>();
    auto shortClip = Clip(0.6), longClip = Clip(9);  // the long one is decoded while it plays
    std::vector<SoundSource*> sources;
    for (int i = 0; i < 300; ++i) {
        SoundSource* source = sources.emplace_back(Play(i % 7 ? shortClip : longClip));
        source->spatialBlend = 1;
        source->object->SetPosition(Vector2(float(i), 0));
    }
    // Ten frames make 0.5 seconds, so the clips of 0.6 are still due to play. After 0.2 more they
    // are over, and every seventh source, with its 9 seconds, goes on.
    for (int frame = 0; frame < 10; ++frame) {
        // Others come to be the loudest.
        for (int i = 0; i < 300; ++i)
            sources[size_t(i)]->object->SetPosition(Vector2(float((i * frame) % 300), 0));
        Run(0.05);
    }
    for (SoundSource* source : sources) EXPECT_TRUE(source->IsPlaying());
    Run(0.2);
    for (int i = 0; i < 300; ++i) EXPECT_EQ(sources[size_t(i)]->IsPlaying(), i % 7 == 0);
}

TEST_F(SoundSourceTest, TakesAnyNumbers) {
    for (float value :
         {0.f, -1.f, 1e30f, std::numeric_limits<float>::quiet_NaN(),
          std::numeric_limits<float>::infinity()}) {
        SoundSource* source = Play(Clip(0.2), true, value);
        source->volume = source->spatialBlend = source->fullDistance = value;
    }
    Run(0.2);
}

TEST(SoundClip, RefusesWhatIsNoSound) {
    EXPECT_THROW(SoundClip::Read({}, "empty"), InvalidDataError);
    EXPECT_THROW(SoundClip::Read(Bytes(500, 'x'), "text"), InvalidDataError);
    std::string wave = MakeWave(1);
    // The header takes 44 bytes and announces 8000 samples, but 4000 follow: at 8000 a second that
    // is half a second. A torn file is cut to what is there instead of being refused.
    EXPECT_NEAR(SoundClip::Read(Bytes(wave.begin(), wave.begin() + 4044), "torn")->Length(), 0.5, 0.01);
}

}
