/*
 * Checks which component counts as the instance of its type, and when its delayed calls run. The
 * first one wins and a later one takes its own object down with it. Once the first is destroyed,
 * the place is free for the next that becomes active. Calls wait for RunFrame, and end with their
 * object.
 */
#include "src/shared/core/Singleton.h"

#include <gtest/gtest.h>

namespace Brastel {

struct Manager : Singleton<Manager> {};

TEST(Singleton, TheFirstWinsAndADestroyedOneIsAbsent) {
    Runtime runtime;
    Scene& scene = runtime.AddScene("main");
    EXPECT_THROW(Manager::Instance(), MissingValueError);
    Object* first = scene.Add();
    Manager* manager = first->Add<Manager>();
    Object* second = scene.Add();
    second->Add<Manager>();
    EXPECT_FALSE(second->IsAlive());
    EXPECT_EQ(&Manager::Instance(), manager);

    Object* hidden = scene.Add();
    // Added to an inactive object, the manager doesn't compete with the first, so it survives and
    // can take over on activation.
    hidden->SetActive(false);
    Manager* later = hidden->Add<Manager>();
    first->Destroy();
    EXPECT_FALSE(Manager::HasInstance());
    EXPECT_EQ(Manager::FindInstance(), nullptr);
    hidden->SetActive(true);
    EXPECT_EQ(&Manager::Instance(), later);
}

TEST(Singleton, CallsLaterUnlessItIsGone) {
    Runtime runtime;
    Manager* manager = runtime.AddScene("main").Add()->Add<Manager>();
    // Game time stands still, yet the delay of 0.5 s is over after two frames of 0.3 s: it follows
    // real time.
    runtime.clock.SetTimeScale(0);
    std::string said;
    manager->CallAfterDelay(0.5f, [&] { said += "delay "; });
    manager->CallNextFrame([&] { said += "next "; });
    manager->CallAtEndOfFrame([&] { said += "end "; });
    EXPECT_EQ(said, "");
    runtime.RunFrame(0.3);
    EXPECT_EQ(said, "next end ");
    runtime.RunFrame(0.3);
    EXPECT_EQ(said, "next end delay ");
    manager->CallNextFrame([&] { said += "never"; });
    manager->object->Destroy();
    runtime.RunFrame(0.3);
    EXPECT_EQ(said, "next end delay ");
}

}
