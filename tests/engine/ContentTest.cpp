/*
 * Checks how content is loaded by address and given back: a load returns a handle, completes in a
 * later frame, and ends with the release of the last handle. The fixture puts three small texts
 * into a temporary folder and runs frames until a condition holds or everything under way has
 * arrived. On top of plain handles come slots, which deliver the latest request, and scenes, which
 * live as long as their handle. Much of it is about timing: releasing before, during and after
 * completion.
 */
#include "engine/content/Content.h"

#include <gmock/gmock.h>

#include "engine/content/AssetHandle.h"
#include "engine/content/Template.h"
#include "engine/files/Bytes.h"
#include "engine/object/Runtime.h"
#include "tests/RunUntil.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

using testing::ElementsAre;

class ContentTest : public testing::Test {
protected:
    ContentTest() {
        for (const char* name : {"a", "b", "c"})
            content.AddFile("text", std::string("texts/") + name + ".txt", name);
    }

    void RunUntil(const std::function<bool()>& condition) {
        // The assertion leaves this helper when the condition doesn't come true in time; the
        // calling test goes on.
        ASSERT_TRUE(Brastel::RunUntil(runtime, condition));
    }
    // Long enough for everything that is on its way.
    void RunAll() {
        // The handle serves as a flag: an empty job, started after the loads that are to be
        // awaited, releases it on completion, and the loop runs frames until then.
        auto last = Content::Current().Load<Bytes>("nothing");
        Files::RunInBackground([] {}, [&](std::exception_ptr) { last.Release(); });
        RunUntil([&] { return !last.IsValid(); });
        runtime.RunFrame(0.01);
    }

    // Declared before the runtime, so the folder is there when the runtime starts and goes after
    // it.
    TemporaryContent content;
    Runtime runtime;
};

TEST_F(ContentTest, AnAssetIsLoadedOnceForAllAndFreedAfterTheLast) {
    Content& assets = Content::Current();
    auto first = assets.Load<std::string>("texts/a"), second = assets.Load<std::string>("texts/a");
    // Even a small file isn't ready at once; frames have to run first.
    EXPECT_FALSE(first.IsDone());
    RunUntil([&] { return first.IsDone() && second.IsDone(); });
    ASSERT_TRUE(first.Succeeded());
    EXPECT_EQ(*first.Result(), "a");
    EXPECT_EQ(first.Result(), second.Result());
    EXPECT_EQ(assets.Get<std::string>("texts/a"), first.Result());

    // A weak pointer, so that the test itself doesn't keep the text alive.
    std::weak_ptr<std::string> text = first.Result();
    // Must spare the text, as two handles still hold it.
    assets.ReleaseUnused();
    first.Release();
    // The second release of the same handle must not count as that of the other one.
    first.Release();
    EXPECT_FALSE(first.IsValid());
    EXPECT_FALSE(text.expired());
    second.Release();
    EXPECT_TRUE(text.expired());
}

TEST_F(ContentTest, AddressesAreKeysAndNeverPaths) {
    // Written past AddFile, so the file is there but has no address.
    Files::Write(content.folder + "/secret.txt", "secret");
    std::vector<std::string> log;
    Log::SetListener([&](LogLevel, std::string_view line) { log.emplace_back(line); });
    // In turn: an unknown name, a way out of the folder, a detour to a text that exists, a file
    // name with its ending, and nothing at all.
    for (const char* address : {"texts/d", "../secret", "texts/../texts/a", "texts/a.txt", ""}) {
        auto handle = Content::Current().Load<std::string>(address);
        RunUntil([&] { return handle.IsDone(); });
        EXPECT_FALSE(handle.Succeeded()) << address;
        // Asks a second time for the same address, yet the log must hold five lines and not ten.
        EXPECT_EQ(Content::Current().Get<std::string>(address), nullptr) << address;
    }
    // The listener refers to the local log and must be gone before it.
    Log::SetListener(nullptr);
    EXPECT_EQ(log.size(), 5u) << "one line for each, however often it is asked for";
}

TEST_F(ContentTest, NoCompletionFollowsARelease) {
    int completions = 0;
    auto released = Content::Current().Load<std::string>("texts/a");
    released.OnCompleted([&](auto) { ++completions; });
    released.Release();
    // Asks for the same text while the released load may still be on its way; the old callback
    // must not come back with it.
    auto again = Content::Current().Load<std::string>("texts/a");
    // The first callback releases the handle, so the second one on it is dropped. That leaves 10,
    // not 11, 110 or 111.
    again.OnCompleted([&](auto handle) {
        completions += 10;
        handle.Release();
    });
    again.OnCompleted([&](auto) { completions += 100; });
    RunAll();
    RunAll();
    EXPECT_EQ(completions, 10);
}

TEST_F(ContentTest, ASlotDeliversOnlyWhatWasAskedForLast) {
    std::vector<std::string> delivered;
    auto deliver = [&](std::shared_ptr<std::string> text) { delivered.push_back(text ? *text : "none"); };
    {
        AssetHandle<std::string> slot;
        // A slot that holds nothing may be unloaded.
        slot.Unload();
        slot.Load("texts/a", deliver);
        // Takes the place of the load of "a", which is then never delivered.
        slot.Load("texts/b", deliver);
        EXPECT_EQ(slot.State(), AssetHandleState::LOADING);
        RunAll();
        EXPECT_THAT(delivered, ElementsAre("b"));
        EXPECT_EQ(slot.State(), AssetHandleState::LOADED);

        // What is missing gives null, and the callback may ask for something else at once.
        slot.Load("texts/missing", [&](std::shared_ptr<std::string> text) {
            deliver(text);
            EXPECT_EQ(slot.State(), AssetHandleState::NOT_LOADED);
            slot.Load("texts/c", deliver);
        });
        // The first round delivers the null, whose callback asks for "c"; the second delivers
        // that.
        RunAll();
        RunAll();
        EXPECT_THAT(delivered, ElementsAre("b", "none", "c"));

        slot.Load("texts/a", deliver);
        slot.Unload();
        RunAll();
        // The slot goes out of scope with this load under way, and its callback must not be called
        // afterwards.
        slot.Load("texts/a", deliver);
    }
    RunAll();
    EXPECT_THAT(delivered, ElementsAre("b", "none", "c"));
}

TEST_F(ContentTest, AnAddedSceneGoesWithItsHandle) {
    content.AddFile("template", "scenes/part.xml", R"xml(<Object><Object id="game"/></Object>)xml");
    auto handle = Content::Current().LoadScene("scenes/part");
    RunUntil([&] { return handle.IsDone(); });
    ASSERT_EQ(runtime.Scenes().size(), 1u);
    EXPECT_TRUE(handle.Result()->Root().FindInTree("game"));
    // Releasing takes the scene out of the runtime at once, without another frame.
    handle.Release();
    EXPECT_TRUE(runtime.Scenes().empty());

    auto given = Content::Current().LoadScene("scenes/part");
    // Released before it has loaded, the scene must not turn up later.
    given.Release();
    RunAll();
    EXPECT_TRUE(runtime.Scenes().empty());
}

}
