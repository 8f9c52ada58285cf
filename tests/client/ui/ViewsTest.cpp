// What a player sees of entities, and what the renderer does for scripts. None of it needs a display.
#include <gtest/gtest.h>

#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/TrailRenderer.h"
#include "engine/text/TextRenderer.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/ParticleEffects.h"
#include "src/client/render/entities/CourseMarkerViews.h"
#include "src/client/render/entities/PadViews.h"
#include "src/shared/game/entities/Displays.h"
#include "src/shared/game/entities/Hazards.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "tests/engine/widgets/InterfaceFixture.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

namespace {

// Builds a small level from rows of characters, changes its entities by hand and looks at what
// their views then show. Data goes one way: a test writes to the game or an entity, Render lets
// the views take it over, and RunFrame lets time pass for animations and particles. Frame does
// both in that order, so what a long frame has brought about is rendered only by the next one.
// Show has to be called before the views are looked at. Tests that call Render alone want the
// state before time has passed.
struct Scenery : Course {
    using Course::Course;

    GameRenderer& renderer = *game->object->Get<GameRenderer>();

    void Show() {
        renderer.Initialize();
        renderer.ResetState();
        Frame();
    }
    void Frame(double seconds = 1 / 60.0) {
        renderer.Render(true);
        runtime.RunFrame(seconds);
    }
    template <class T>
    Object& PartOf(std::string_view id) {
        // A name that isn't in the entity's tree would be a null pointer here, so the names must
        // match those of the templates.
        return *Get<T>().object->FindInTree(id);
    }
    template <class T>
    bool IsPlaying(std::string_view particles) {
        return PartOf<T>(particles).template Get<ParticleSystem>()->IsPlaying();
    }
    int CountLights() {
        int count = 0;
        for (const Object* part : Get<DoorEntity>().object->Children()) {
            // Adds 1 or 0. Lights that are no longer needed may still be there but hidden, so only
            // active ones count.
            count += part->name == "lightTemplateGo" && part->IsActive();
        }
        return count;
    }
};

std::string SpriteOf(const Object& object) { return object.Get<SpriteRenderer>()->GetSprite()->name; }

}

TEST(Views, ADoorShowsWhatItWaitsFor) {
    Scenery course({"C  d", "####"}, {{'d', {{"activationCount", "3"}}}});
    course.Show();
    auto& door = course.Get<DoorEntity>();
    const Object& gate = course.PartOf<DoorEntity>("gateHeight");
    auto height = [&](float seconds) {
        // The first frame lets the time pass and the second renders the result. A hidden gate
        // counts as height 0, the same as one shrunk to nothing.
        course.Frame(seconds);
        course.Frame();
        return gate.IsActiveInTree() ? gate.LocalScale().y : 0;
    };
    EXPECT_EQ(course.CountLights(), 3);
    door.Activate(nullptr);
    course.Frame();
    // One of three: the door still shows three lights and stays shut.
    EXPECT_EQ(course.CountLights(), 3);
    EXPECT_EQ(height(1), 1);
    door.Activate(nullptr);
    door.Activate(nullptr);
    course.Frame();
    EXPECT_EQ(course.CountLights(), 0);
    // Between 0.05 and 0.75, thus neither shut nor already gone after a tenth of a second.
    EXPECT_NEAR(height(0.1f), 0.4f, 0.35f) << "it is seen to open";
    EXPECT_EQ(height(1), 0);
    // Two of three are too few again, so the gate comes back with all its lights.
    door.Deactivate(nullptr);
    course.Frame();
    EXPECT_EQ(course.CountLights(), 3);
    EXPECT_EQ(height(1), 1);

    // Nor does an open door stay open for the next run.
    door.Activate(nullptr);
    course.Frame();
    // The game goes first, because the renderer takes over the state that it finds. No frame
    // follows, so the gate has to be shut at once and not slide there.
    course.game->ResetState(true);
    course.renderer.ResetState();
    EXPECT_EQ(gate.LocalScale().y, 1);

    // A jump in a replay leaves out how it was opened.
    for (int n = 0; n < 3; ++n) door.Activate(nullptr);
    // Again without a frame: after a jump the gate must already stand where its way would have
    // ended.
    course.renderer.ResetOnReplaySeek();
    EXPECT_EQ(gate.LocalScale().y, 0);

    // Whatever a level asks for, a picture of it can be drawn.
    door.totalActivationCount = 2'000'000'000;
    // The count is written straight into the entity, and ShowEditorInfo makes the view read it
    // anew. It stops at 50 lights, or two billion objects would be created.
    course.renderer.GetEntityView(door)->ShowEditorInfo();
    EXPECT_EQ(course.CountLights(), 50);
    door.totalActivationCount = 0;
    course.renderer.GetEntityView(door)->ShowEditorInfo();
    EXPECT_EQ(course.CountLights(), 0);
}

TEST(Views, AButtonGoesDownOnce) {
    Scenery course({"C  u", "####"});
    course.Show();
    const Object& picture = course.PartOf<ButtonEntity>("spriteRenderer");
    EXPECT_EQ(SpriteOf(picture), "button_off");
    course.Get<ButtonEntity>().Activate(nullptr);
    course.Frame();
    EXPECT_EQ(SpriteOf(picture), "button_on");
    // Restart sets back the game alone; the picture follows with the renderer's reset.
    course.Restart();
    course.renderer.ResetState();
    EXPECT_EQ(SpriteOf(picture), "button_off");
}

TEST(Views, AUnitShowsBlowsSlamsAndDeath) {
    Scenery course({"C  U", "####"});
    course.Show();
    auto& unit = course.Get<UnitEntity>();
    SpriteRenderer& picture = *unit.object->FindInTree("spriteRenderer")->Get<SpriteRenderer>();

    unit.Damage(1);
    // Render without a frame: the red must be there before any time has passed.
    course.renderer.Render(true);
    EXPECT_EQ(picture.GetColor(), Color(1, 0, 0, 1));
    // Six frames are a tenth of a second, after which the unit has its own colour again.
    for (int n = 0; n < 6; ++n) course.Frame();
    EXPECT_EQ(picture.GetColor(), unit.color);

    // Two slams between two pictures: the view compares the counter with the one it saw last, so
    // they needn't be rendered one by one.
    unit.slamCounter.Next();
    unit.slamCounter.Next();
    course.renderer.Render(true);
    EXPECT_TRUE(course.IsPlaying<UnitEntity>("slamParticles"));
    // Back in time nothing happens again.
    course.renderer.ResetOnReplaySeek();
    EXPECT_FALSE(course.IsPlaying<UnitEntity>("slamParticles"));
    // The counter differs from the last one seen, but it is lower. Only a rise is a new slam,
    // otherwise each jump back in a replay would play the effect.
    unit.slamCounter.Value = 0;
    course.renderer.Render(true);
    EXPECT_FALSE(course.IsPlaying<UnitEntity>("slamParticles"));

    unit.charging = true;
    course.renderer.Render(true);
    const auto& trail = *unit.object->FindInTree("chargeTrail")->Get<TrailRenderer>();
    EXPECT_TRUE(trail.IsEmitting());
    // A slam is a moment and is dropped by a jump, while charging is a state that still holds
    // afterwards, so the trail goes on.
    course.renderer.ResetOnReplaySeek();  // to where it still charges
    EXPECT_TRUE(trail.IsEmitting());

    unit.Damage(1000);
    course.renderer.Render(true);
    EXPECT_TRUE(course.IsPlaying<UnitEntity>("deathParticles"));
    EXPECT_FALSE(picture.object->IsActive());
    // Both the picture and the particles have to be set right, or the next run would begin with an
    // unseen unit.
    course.Restart();
    course.renderer.ResetState();
    EXPECT_FALSE(course.IsPlaying<UnitEntity>("deathParticles"));
    EXPECT_TRUE(picture.object->IsActive());
}

TEST(Views, BeamsFadeWithTheirColor) {
    Scenery course({"C  A  P", "#######"});
    course.Show();
    course.Frame();
    // Takes any entity with a lightColor, so the fan and the portal go through the same steps.
    auto fade = [&](auto& entity, const Object& light) {
        entity.lightColor.a = 0;
        // The test writes straight to the field, so the view is told by hand that the colour has
        // changed.
        course.renderer.GetEntityView(entity)->InitializeRavuProperties(RavuObjectUpdate::COLOR);
        course.Frame(0.3);
        return light.Get<SpriteRenderer>()->GetColor().a;
    };
    EXPECT_EQ(fade(course.Get<FanEntity>(), course.PartOf<FanEntity>("lightSpriteRenderer")), 0);
    EXPECT_EQ(fade(course.Get<GravityPortalEntity>(), course.PartOf<GravityPortalEntity>("field")), 0);
}

TEST(Views, GhostsLeaveCheckpointsDark) {
    Scenery course({"C  c", "####"});
    course.Show();
    auto* view = course.Get<CheckpointEntity>().object->Get<CheckpointEntityView>();
    const Object& lit = course.PartOf<CheckpointEntity>("onGo");
    // With the first argument true the particles play, but the checkpoint is not lit.
    view->Activate(true, false);
    EXPECT_FALSE(lit.IsActive());
    EXPECT_TRUE(course.IsPlaying<CheckpointEntity>("activateParticleSystem"));
    view->Activate(false, true);
    EXPECT_TRUE(lit.IsActive());
    // The same flag when deactivating: a ghost must not put out the light that the player has lit.
    view->Deactivate(true);
    EXPECT_TRUE(lit.IsActive());
    view->Deactivate(false);
    EXPECT_FALSE(lit.IsActive());
}

TEST(Views, PadsOfOldRecordingsAnswerOnce) {
    Scenery course({"C  J", "####"});
    course.Show();
    auto& pad = course.Get<DoubleJumperEntity>();
    pad.extendedDuration = 1;
    course.renderer.Render(true);
    EXPECT_TRUE(course.IsPlaying<DoubleJumperEntity>("activateParticleSystem"));
    // Ninety frames are 1.5 seconds. The test leaves the duration at 1, so a view that began the
    // effect anew with each picture would still be playing it.
    for (int n = 0; n < 90; ++n) course.Frame();
    EXPECT_FALSE(course.IsPlaying<DoubleJumperEntity>("activateParticleSystem"));
}

TEST(Views, EditorsShowWhereThingsLead) {
    // The button is linked to an entity with the number 4 and to 99, which doesn't exist and must
    // be left out without harm.
    Scenery course(
        {"                ", "                ", "C B u d H T .  t", "################"},
        {{'u', {{"linkedObjects", "4,99"}}}});
    course.Show();
    // A lambda can't easily be called with a type in angle brackets, so an empty type_identity
    // carries the type and lets it be deduced.
    auto line = [&]<class T>(std::type_identity<T>, std::string_view id) {
        return course.PartOf<T>(id).template Get<LineRenderer>()->Points().size();
    };
    auto isShown = [&]<class T>(std::type_identity<T>, std::string_view id) {
        // Asks for the whole tree, since a part can also be hidden by its parent.
        return course.PartOf<T>(id).IsActiveInTree();
    };
    course.renderer.ShowEditorInfo();
    EXPECT_EQ(
        line(std::type_identity<ButtonEntity>(), "linkLineRenderer"),
        3u);  // there and back; 99 is nobody
    EXPECT_EQ(line(std::type_identity<HookAnchorEntity>(), "rangeLineRenderer"), 80u);
    EXPECT_TRUE(isShown(std::type_identity<BumperEntity>(), "impulseLineRenderer"));
    EXPECT_TRUE(isShown(std::type_identity<TriggerEntity>(), "areaSpriteRenderer"));
    EXPECT_TRUE(isShown(std::type_identity<PointEntity>(), "originSprite"));
    EXPECT_TRUE(isShown(std::type_identity<TextEntity>(), "areaTransform"));
    course.renderer.HideEditorInfo();
    EXPECT_FALSE(isShown(std::type_identity<BumperEntity>(), "impulseLineRenderer"));
    EXPECT_FALSE(isShown(std::type_identity<TriggerEntity>(), "areaSpriteRenderer"));
    EXPECT_FALSE(isShown(std::type_identity<TextEntity>(), "areaTransform"));
}

TEST(Views, OnlyWhatMovesIsSmoothed) {
    Scenery course({"     o   ", "C  d   T ", "#########"});
    course.Show();
    // The game runs first, so that the saw has had time to move.
    course.Run(3);
    course.Frame();
    EXPECT_TRUE(course.Get<SawEntity>().object->Get<SmoothMotion>());
    EXPECT_FALSE(course.Get<DoorEntity>().object->Get<SmoothMotion>());
    EXPECT_FALSE(course.Get<TriggerEntity>().object->Get<SmoothMotion>());
}

TEST(Views, MotionIsEvenOnFastDisplays) {
    Scenery course({"     o   ", "C        ", "#########"});
    course.Show();
    // The driver lets the game run with the runtime's frames, 144 to the second, as on a fast
    // display.
    auto* driver = course.runtime.AddScene("driver").Add()->Add<GameDriver>();
    driver->game = course.game;
    const Object& blade = course.PartOf<SawEntity>("bodyGo");
    Vector2 last;
    float shortest = 100, longest = 0;
    for (int n = 0; n < 144; ++n) {
        course.Frame(1 / 144.0);
        // The drawn place is taken and not the object's own, because the smoothing is in the
        // drawing.
        Vector2 place = SmoothMotion::DrawnMatrix(blade).origin.XY();
        // The first frames are left out while the motion settles. `last` is still kept up in them,
        // so the first measured step has a true beginning.
        if (n > 20) {
            shortest = std::min(shortest, (place - last).Length());
            longest = std::max(longest, (place - last).Length());
        }
        last = place;
    }
    // The longest step may exceed the shortest by 2 %. Without smoothing, a game that steps less
    // often than the display draws would stand still in some frames and jump in others.
    EXPECT_NEAR(longest, shortest, 0.02f * longest);
}

TEST(Views, TheRendererListsViewsOnce) {
    Scenery course({"C  d", "####"});
    course.Show();
    auto& door = course.Get<DoorEntity>();
    IEntityView* view = course.renderer.GetEntityView(door);
    ASSERT_TRUE(view);
    EXPECT_EQ(course.renderer.GetOrAddEntityView(door), view);
    course.renderer.RemoveEntityView(door);
    EXPECT_FALSE(course.renderer.GetEntityView(door));
    // Removing a view that is no longer listed does nothing.
    course.renderer.RemoveEntityView(door);
    // The same pointer as before: removing takes the view off the list but leaves it on its
    // object, where it is found again.
    EXPECT_EQ(course.renderer.GetOrAddEntityView(door), view);
    course.renderer.Shutdown();
    EXPECT_FALSE(course.renderer.GetEntityView(door));
}

TEST(Views, TextsAndBarsFollowTheScripts) {
    Display::SetSize({1280, 720});
    Scenery course({"C  d", "####"});
    auto* canvas = course.runtime.AddScene("interface").Add()->Add<Canvas>();
    // The overlays come before Show, so they are there when the renderer is initialized.
    course.renderer.AddOverlays(*canvas->object);
    course.Show();
    const Object &panel = *course.renderer.gameTextAnimController->object,
                 &bars = *course.renderer.cinematicAnimController->object;
    EXPECT_FALSE(panel.IsActive());

    course.game->SetGameText("Hop!", 0.5f);
    course.game->cinematic = true;
    // With false the views are kept up to date without showing anything new; the next Frame
    // renders with true and the panel appears.
    course.renderer.Render(false);
    EXPECT_FALSE(panel.IsActive()) << "in a seek nothing is shown";
    course.Frame();
    EXPECT_TRUE(panel.IsActive());
    EXPECT_TRUE(bars.IsActive());
    EXPECT_EQ(course.renderer.gameTextLabel->Text(), "Hop!");
    // This special name stands for no text: the label is emptied, and the name itself must not be
    // seen.
    course.game->SetGameText("_none", 0.5f);
    course.Frame();
    EXPECT_EQ(course.renderer.gameTextLabel->Text(), "");
    course.game->gameText = "";
    // Sixty frames are a second, time enough for the panel to be hidden.
    for (int n = 0; n < 60; ++n) course.Frame();
    EXPECT_FALSE(panel.IsActive());

    // A reset hides all of it, and what the game still asks for isn't shown again.
    course.game->SetGameText("Again", 5);
    course.Frame();
    // Text and bars are still set in the game when the next frame renders. The renderer has to
    // remember that it has shown them already, or they would come back.
    course.renderer.ResetState();
    course.Frame();
    EXPECT_FALSE(panel.IsActive());
    EXPECT_FALSE(bars.IsActive());
}

TEST(Views, TheCameraPansToAnEntityAndBack) {
    // The door stands 151 columns to the right of the runner, so the camera has a long way to go.
    std::string air = "C" + std::string(150, ' ') + "d", ground(152, '#');
    Scenery course({air, ground});
    course.Show();
    GameCamera& camera = *course.renderer.gameCamera;
    camera.Initialize(false);
    camera.Restart();
    float start = camera.Position().x;
    course.game->panCameraDuration = 0.2f;
    course.game->panCameraToEntityId = course.Get<DoorEntity>().id;
    // Half a second for a way of 0.2 seconds, so the pan is over. The camera follows nobody as
    // long as the script asks for the door.
    for (int n = 0; n < 30; ++n) course.Frame();
    EXPECT_FALSE(camera.Target);
    EXPECT_GT(camera.Position().x, start);
    // 0 means no entity, and the camera turns back to the runner.
    course.game->panCameraToEntityId = 0;
    course.Frame();
    EXPECT_EQ(camera.Target.Get(), course.character);
    course.game->panCameraToEntityId = 12345;  // nobody: the log says so
    course.Frame();
    EXPECT_TRUE(camera.Target);

    camera.SnapToTarget();
    // Steps that are skipped without a picture must still move the camera, or it would be behind
    // when the game is shown again.
    course.renderer.SkipSteps([&] {
        course.game->panCameraToEntityId = course.Get<DoorEntity>().id;
        course.renderer.StepUnseen();
    });
    EXPECT_GT(camera.Position().x, start) << "it is on its way";
}

TEST(Views, TheCameraGoesWhereScriptsSentItLast) {
    Scenery course({"C" + std::string(150, ' ') + "d", std::string(152, '#')});
    course.Show();
    GameCamera& camera = *course.renderer.gameCamera;
    camera.Initialize(false);
    camera.Restart();
    // Without the limits of the level the camera can stand exactly on an entity, so places can be
    // compared for equality.
    camera.Clamp = false;
    const Entity &door = course.Get<DoorEntity>(), &runner = *course.character;
    const auto pan = [&](const Entity& target, float seconds, int steps) {
        course.game->panCameraDuration = seconds;
        course.game->panCameraToEntityId = target.id;
        for (int n = 0; n < steps; ++n) course.Frame();
        return camera.Position();
    };
    // Broken off after half of its second, so the next pan has to start from somewhere on the way.
    pan(door, 1, 30);
    EXPECT_EQ(pan(runner, 0.2f, 60), runner.pos);
    // Six frames of 1/60 fill the 0.1 seconds exactly. Whatever rounding leaves over, the next pan
    // must begin at the door itself.
    pan(door, 0.1f, 6);
    EXPECT_EQ(pan(runner, 1, 1), door.pos) << "a script that waits for one way begins the next at its end";
    // About half of the second has passed, so the camera is still between door and runner when
    // `follow` ends the pan.
    const Vector2 onItsWay = pan(runner, 1, 30);
    const auto follow = [&] {
        course.game->panCameraToEntityId = 0;
        for (int n = 0; n < 60; ++n) course.Frame();
        return camera.Position();
    };
    // The runner stands still, so the camera does too and doesn't drift on to him.
    EXPECT_EQ(follow(), onItsWay) << "it follows the runner from there";
    pan(door, 1, 30);
    // This pan is given to the camera directly and not through the game. Neither the door's
    // number, still set in the next frame, nor its change to 0 may stop it.
    camera.PanToPosition(runner.pos, 0.2f);
    course.Frame();
    EXPECT_EQ(follow(), runner.pos) << "no script ends the way to who has finished";
}

TEST(ParticleEffects, EveryThirdParticleIsAnother) {
    Runtime runtime;
    Object& root = runtime.AddScene("test").Root();
    auto* main = Object::Make(root, "main")->Add<ParticleSystem>();
    auto* other = Object::Make(root, "other")->Add<ParticleSystem>();
    for (ParticleSystem* particles : {main, other}) {
        // Neither system makes particles of its own, and a lifetime of 100 seconds outlasts the
        // test, so the counts hold only what the alternator has emitted.
        particles->rate = 0;
        particles->lifetime = {100, 100};
    }
    other->StopEmitting();
    auto* alternator = Object::Make(root)->Add<ParticleAlternator>();
    auto set = [&](std::string_view field, Object& object) {
        alternator->Type().FindField(field)->setReference(*alternator, object);
    };
    set("mainParticleSystem", *main->object);
    set("secondaryParticleSystem", *other->object);
    // The fields are set by name before the first frame, as a stored object would have them when
    // it starts.
    alternator->Type().FindField("cycleParticleCount")->setText(*alternator, "3");
    // Nine frames bring nine particles in all. With a cycle of 3, two go to the main system and
    // one to the other, three times over: 6 and 3.
    for (int n = 0; n < 9; ++n) runtime.RunFrame(0.11);
    EXPECT_EQ(main->Count(), 6);
    EXPECT_EQ(other->Count(), 3);
}

}
