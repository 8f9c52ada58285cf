// The way from screen to screen, and the menu.
#include "engine/controls/TextField.h"
#include "src/client/session/Context.h"
#include "src/shared/level/LevelData.h"
#include "tests/client/session/ShellFixture.h"

namespace Brastel {

// Leads the shared program from the menu to a game screen and back, with a game screen that
// records its calls. GameInTest notes each opening, each close and the context's origin at that
// moment, then hands over to Screen so that the change of screens really happens. The test puts it
// into Screens through the reflected field gameScreen, and each step builds on the screen that the
// one before has left open.
struct GameInTest : GameScreenBase {
    std::string calls;
    std::shared_ptr<LevelData> loaded;
    ContextOrigin closedIn{}, openedIn{};

    using Screen::Open;
    void Open(std::shared_ptr<LevelData> levelData) override {
        Screen::Open();
        calls += "open ";
        loaded = levelData;
        openedIn = Context::Instance()->origin;
    }
    void Close(const std::shared_ptr<LevelData>& next, std::function<void()> callback) override {
        // Compares pointers, not contents: a copy of the loaded level counts as "close", and so
        // does null.
        calls += next && next == loaded ? "keep " : "close ";
        closedIn = Context::Instance()->origin;
        Screen::Close(next, std::move(callback));
    }
};

TEST_F(ShellFixture, ScreensHandOver) {
    Screens& screens = Screens::Instance();
    auto* game = Object::Make(*screens.object)->Add<GameInTest>();
    Screen* menu = screens.CurrentScreen();
    auto* gone = Object::Make(*screens.object)->Add<GameInTest>();
    // The field now refers to a destroyed object. OpenBroadcast has to notice that before it
    // closes anything, or the player would be left without a screen.
    ComponentTypeOf<Screens>().FindField("broadcastScreen")->setReference(screens, *gone->object);
    gone->object->Destroy();
    EXPECT_THROW(screens.OpenBroadcast(nullptr, std::make_shared<Context>()), MissingValueError);
    EXPECT_TRUE(menu->IsOpen());
    ComponentTypeOf<Screens>().FindField("gameScreen")->setReference(screens, *game->object);

    auto level = std::make_shared<LevelData>();
    auto context = std::make_shared<Context>();
    context->origin = ContextOrigin::RANKED;
    const std::string id = context->id;
    screens.OpenGame(level, context);
    EXPECT_EQ(screens.CurrentScreen(), game);
    EXPECT_FALSE(menu->IsOpen() || Seen("playButton"));
    EXPECT_EQ(game->openedIn, ContextOrigin::RANKED);
    // OpenGame gives the context a new id, which is why the old one was copied before the call.
    EXPECT_NE(context->id, id);

    screens.OpenGame(level, context);
    // An equal level in another object gives "close open", where the same pointer gave "keep
    // open". The old screen closes while the RANKED context is still current, although the new one
    // has the default origin.
    screens.OpenGame(std::make_shared<LevelData>(*level), std::make_shared<Context>());
    EXPECT_EQ(game->closedIn, ContextOrigin::RANKED);
    screens.OpenMenu();
    EXPECT_EQ(game->calls, "open keep open close open close ");
    EXPECT_TRUE(Seen("playButton"));
    EXPECT_EQ(Context::Instance()->origin, ContextOrigin::NONE);
    EXPECT_EQ(Context::Instance()->prevContext->prevContext, nullptr);

    // A text that the player was writing is kept while the screen is there that it belongs to.
    auto* field = Object::Make(*Interface::Current().Canvases().front()->object)->Add<TextField>();
    field->onEndEdit.Add(field, [&](const std::string& text) { game->calls += text; });
    screens.OpenGame(level, context);
    game->calls.clear();
    field->StartEditing();
    input.FeedText("Mira ");
    runtime.RunFrame(0.001);
    // The text has to arrive before the screen closes, hence "Mira " ahead of "close ".
    screens.OpenMenu();
    EXPECT_EQ(game->calls, "Mira close ");
    field->object->Destroy();

    bool closed = false;
    screens.Close([&] { closed = !screens.CurrentScreen(); });
    EXPECT_TRUE(closed);
}

}
