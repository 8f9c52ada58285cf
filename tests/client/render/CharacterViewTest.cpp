// What a character shows of its run, and what it wears. None of it needs a display.
#include <gmock/gmock.h>

#include "engine/content/Template.h"
#include "engine/renderers/SmoothMotion.h"
#include "src/client/render/GameDialog.h"
#include "src/client/render/GameRenderer.h"
#include "src/client/render/ParticleEffects.h"
#include "src/client/render/character/CharacterEntityView.h"
#include "src/client/render/character/SkinInteractionController.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/GameSettings.h"
#include "tests/RunUntil.h"
#include "tests/shared/game/Course.h"
#include "tests/shared/game/ScriptLevel.h"
#include "tests/shared/game/ShownGame.h"

namespace Brastel {

using Scripts::ScriptLevel;

namespace {

// Tests write the state of the character by hand, call Frame and look at what the view made of it.
// Show has to come first, as it initializes the view; Dress is needed where a test looks at the
// body, trail, hook or glider.
struct Stage : Course {
    using Course::Course;

    // Bound once the Course base is built, so the character and its view have to exist by the end
    // of that constructor.
    CharacterEntityView& view = *character->Get<CharacterEntityView>();

    void Show() {
        view.Initialize();
        view.ResetState();
    }
    // Render takes over what the test has just changed, and then the runtime moves on by the given
    // time. The other way round, a change would be shown one frame late.
    void Frame(double seconds = 1 / 60.0) {
        view.Render();
        runtime.RunFrame(seconds);
    }
    // Until the condition holds; what is loaded comes from another thread.
    bool Wait(const std::function<bool()>& condition) { return Brastel::RunUntil(runtime, condition, 0.001); }
    // Returns nothing because ASSERT_TRUE works in void functions alone. All four pieces are
    // awaited, since each may arrive in a different frame and tests use them without asking again.
    void Dress(const std::string& skin = "default", const std::string& trail = "default") {
        view.SetSkin(skin);
        view.SetTrail(trail, "");
        view.SetHookSkin("default");
        view.SetGliderSkin("default");
        ASSERT_TRUE(Wait([&] { return view.character && view.trail && view.hook && view.glider; }));
    }
    // The id has to exist, as the result is dereferenced unchecked. Pieces of a skin, such as
    // "body", are found once that skin has been loaded.
    Object& Part(std::string_view id) { return *view.object->FindInTree(id); }
    bool IsPlaying(std::string_view particles) { return Part(particles).Get<ParticleSystem>()->IsPlaying(); }
    // Makes a second character from the game's own prefab, next to the one of the course. Its body
    // alone is awaited, because no trail, hook or glider is asked for.
    CharacterEntityView& AddGhost(Vector2 place, const std::string& skin) {
        auto* entity = game->characterPrefab->Instantiate(*game->entityContainer)->Get<CharacterEntity>();
        entity->Initialize(*game);
        entity->pos = place;
        auto& ghost = *entity->Get<CharacterEntityView>();
        ghost.Initialize();
        ghost.SetSkin(skin);
        Wait([&] { return bool(ghost.character); });
        return ghost;
    }
};

int CountChildren(const Ref<Object>& object) { return int(object->Children().size()); }

}

// The trail serves as the sign of a jump: it starts when the view notices that the counter has
// moved on.
TEST(CharacterView, ShowsEachEventOnce) {
    Stage stage({"C  ", "###"});
    stage.Show();
    stage.Dress();
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());

    // Three jumps between two frames are one; going back in time is none.
    CharacterEntity& runner = *stage.character;
    // In the air, so that standing on the ground doesn't end the trail.
    runner.onGround = runner.hasContact = false;
    for (int n = 0; n < 3; ++n) runner.jumpCounter.Next();
    runner.jumpCounter.Next();
    runner.jumpCounter.Next();
    stage.Frame();
    EXPECT_TRUE(stage.view.trail->Emitting());
    // Stopped by hand, the trail would start again in the next frame if the view had not
    // remembered the counter it has already shown.
    stage.view.trail->StopTrail();
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());
    // The counter now differs from the one last shown but lies behind it, so a mere test for a
    // difference would start the trail here.
    runner.jumpCounter.Value = 0;
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());

    // What happened before a reset stays unseen.
    runner.jumpCounter.Next();
    // Both the new jump and the death come before the reset, which counts them as seen. So the
    // body isn't shown dead although the state says DEAD; ResetOnReplaySeek differs in this.
    runner.logicState = CharacterLogicState::DEAD;
    stage.view.ResetState();
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());
    EXPECT_FALSE(stage.view.character->Dead());
}

TEST(CharacterView, TrailEndsSoonAfterLandingAndAtOnceOnAHook) {
    Stage stage({"C  ", "###"});
    stage.Show();
    stage.Dress();
    CharacterEntity& runner = *stage.character;
    runner.onGround = runner.hasContact = false;
    runner.jumpCounter.Next();
    stage.Frame();
    runner.onGround = true;
    // After 0.05 seconds on the ground the trail still runs, and after four more such frames, 0.25
    // seconds in all, it has to be over. The delay may lie anywhere in between.
    stage.Frame(0.05);
    EXPECT_TRUE(stage.view.trail->Emitting());
    for (int n = 0; n < 4; ++n) stage.Frame(0.05);
    EXPECT_FALSE(stage.view.trail->Emitting());

    runner.onGround = false;
    // A second jump has to start the trail again after landing has ended it.
    runner.jumpCounter.Next();
    stage.Frame();
    EXPECT_TRUE(stage.view.trail->Emitting());
    // The runner is still in the air, so it is the hook that ends the trail, and within a single
    // frame.
    runner.hooked = true;
    // The anchor is 5 units away, by 3 and 4, so the line has some way to go.
    runner.hookAnchor = runner.pos + Vector2(3, 4);
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());
    // One second for the line to fly out. Then its end has to lie on the anchor itself, not merely
    // near it.
    for (int n = 0; n < 60; ++n) stage.Frame();
    EXPECT_EQ(stage.view.hook->State(), HookState::OPEN);
    auto end = stage.view.hook->object->FindInTree("endTransform")->Position().XY();
    EXPECT_LT((end - runner.hookAnchor).Length(), 0.01f);
}

// Goes through DEAD, REVIVE and NORMAL in turn, with one frame for each, so every change has to
// show in the first frame after it.
TEST(CharacterView, DiesWaitsAndStandsUp) {
    Stage stage({"C  ", "###"});
    stage.Show();
    stage.Dress();
    CharacterEntity& runner = *stage.character;
    runner.usingFan = true;
    stage.Frame();
    EXPECT_EQ(stage.view.glider->State(), GliderState::OPENING);

    runner.usingFan = false;
    // The fan is left in the same step as the character dies, while the glider is still opening.
    runner.logicState = CharacterLogicState::DEAD;
    stage.Frame();
    EXPECT_TRUE(stage.view.character->Dead());
    // The picture is switched off and the particles take its place, so both have to change in the
    // same frame.
    EXPECT_FALSE(stage.Part("spriteGo").IsActive());
    EXPECT_TRUE(stage.IsPlaying("deathParticles"));

    runner.logicState = CharacterLogicState::REVIVE;
    stage.Frame();
    EXPECT_TRUE(stage.Part("spriteGo").IsActive());
    EXPECT_TRUE(stage.Part("readyToReviveGo").IsActive());
    // Who waits to be revived is shown at half size, and the picture is on again.
    EXPECT_EQ(stage.Part("characterTransform").LocalScale().x, 0.5f);

    runner.logicState = CharacterLogicState::NORMAL;
    stage.Frame();
    EXPECT_FALSE(stage.view.character->Dead());
    EXPECT_FALSE(stage.Part("readyToReviveGo").IsActive());
    // Scale and place are both back at rest after a single frame; a remainder of either would
    // leave the living character small or shifted.
    EXPECT_EQ(stage.Part("characterTransform").LocalScale().x, 1);
    EXPECT_EQ(stage.Part("characterTransform").LocalPosition(), Vector3());
    EXPECT_TRUE(stage.IsPlaying("reviveParticles"));
}

// After a jump in a replay, steps don't sound again, but what is different there shows.
TEST(CharacterView, JumpsInTimeTakeOverOnlyWhatWouldRepeat) {
    Stage stage({"C  ", "###"});
    stage.Show();
    stage.Dress();
    CharacterEntity& runner = *stage.character;
    // A jump, a hook and a death all lie between the last frame and the place in the replay.
    runner.onGround = runner.hasContact = false;
    runner.jumpCounter.Next();
    runner.hooked = true;
    runner.logicState = CharacterLogicState::DEAD;
    // The jump counts as shown, so no trail starts, and the dead character has no line although
    // hooked is set. Death is a lasting state and has to show, unlike after ResetState.
    stage.view.ResetOnReplaySeek();
    stage.Frame();
    EXPECT_FALSE(stage.view.trail->Emitting());
    EXPECT_EQ(stage.view.hook->State(), HookState::CLOSED);
    EXPECT_TRUE(stage.view.character->Dead());

    // Who swings there hangs on a line.
    runner.logicState = CharacterLogicState::NORMAL;
    stage.view.ResetOnReplaySeek();
    // No time passes in this frame, so the line has to be open at once instead of flying out as it
    // does after an ordinary throw.
    stage.Frame(0);
    EXPECT_EQ(stage.view.hook->State(), HookState::OPEN);
}

// The slope has to be measured against gravity and not against the world's up. No Dress is needed,
// as offsetTransform is there without a skin.
TEST(CharacterView, LooksUprightUnderAnyGravity) {
    Stage stage({"C  ", "###"});
    stage.Show();
    CharacterEntity& runner = *stage.character;
    // Gravity points up, so the normal of a flat ceiling, (0, -1), is straight against it and the
    // picture needs no shift.
    runner.SetGravity({0, 60});
    runner.onGround = true;
    runner.groundNormal = {0, -1};  // it stands on the ceiling
    stage.Frame();
    EXPECT_EQ(stage.Part("offsetTransform").LocalPosition().y, 0);
    // Now the ground is tilted by 45 degrees against gravity, and the picture has to sink by more
    // than 0.05 to meet the slope.
    runner.groundNormal = {0.7071f, -0.7071f};
    stage.Frame();
    EXPECT_LT(stage.Part("offsetTransform").LocalPosition().y, -0.05f);
}

// Steps come 60 times a second; what is drawn moves and turns in every frame of a faster display.
TEST(CharacterView, IsSmoothAtAnyFrameRate) {
    // Twenty columns of floor, so that the runner meets no wall or edge while it is measured.
    Stage stage(
        {"                    ", "                    ", "                    ", "                    ",
         "                    ", "C                   ", "####################"});
    stage.Show();
    stage.Dress();
    // The driver runs the game and its renderer from within the runtime, so this test calls
    // RunFrame itself and not Stage::Frame.
    auto* driver = stage.runtime.AddScene("driver").Add()->Add<GameDriver>();
    driver->game = stage.game;
    driver->renderer = stage.game->object->Get<GameRenderer>();
    driver->renderer->Initialize();
    driver->renderer->ResetState();
    driver->press = true;
    // About 0.14 seconds to get going, so that the start of the run isn't measured as a jerk.
    for (int n = 0; n < 20; ++n) stage.runtime.RunFrame(1 / 144.0);

    // The measured place is that of the drawn matrix. With 144 frames to 60 steps there are 2.4
    // frames to a step, so a place that changed with the steps alone would stand still in some
    // frames.
    const Object& body = stage.Part("directionTransform");
    float least = 1, most = 0, lastWay = 0, jerk = 0;
    Vector2 before = SmoothMotion::DrawnMatrix(body).origin.XY();
    for (int n = 0; n < 40; ++n) {
        stage.runtime.RunFrame(1 / 144.0);
        Vector2 now = SmoothMotion::DrawnMatrix(body).origin.XY();
        float way = now.x - before.x;
        // The first frame has no way before it to compare with; lastWay is still 0 there, and the
        // whole way would count as a jerk.
        if (n > 0) jerk = std::max(jerk, std::abs(way - lastWay));
        least = std::min(least, way);
        most = std::max(most, way);
        lastWay = way;
        before = now;
    }
    // No frame may stand still, and from one frame to the next the way may change by less than a
    // fifth of the longest one.
    EXPECT_GT(least, 0.02f);
    EXPECT_LT(jerk, most * 0.2f) << least << " to " << most;
}

TEST(CharacterView, WearsOnlyWhatWasChosenLast) {
    Stage stage({"C  ", "###"});
    stage.Show();
    const Ref<Object> bodies = &stage.Part("characterTransform"), trails = &stage.Part("trailTransform");
    // Counted before anything is put on, so that one piece too many shows as more than one new
    // child.
    int body = CountChildren(bodies), trail = CountChildren(trails);
    // None of these is awaited, so the loads may finish in any order. The last choice has to win,
    // not the last to arrive.
    for (const char* skin : {"cat", "frog", "robot"}) stage.view.SetSkin(skin);
    stage.view.SetTrail("hearts", "bubbles");
    // Replaces a pair by a single trail, so neither "hearts" nor the second trail "bubbles" may
    // turn up later.
    stage.view.SetTrail("default", "");
    ASSERT_TRUE(stage.Wait([&] { return stage.view.character && stage.view.trail; }));
    // Half a second more for late loads to arrive. Without it the counts could be right simply
    // because the others were not there yet.
    for (int n = 0; n < 50; ++n) stage.runtime.RunFrame(0.01);
    EXPECT_EQ(stage.view.Skin(), "robot");
    EXPECT_EQ(CountChildren(bodies), body + 1);
    EXPECT_EQ(CountChildren(trails), trail + 1);
    EXPECT_FALSE(stage.view.secondaryTrail);

    // The second trail is on its way when the first one is replaced.
    stage.view.SetTrail("hearts", "bubbles");
    ASSERT_TRUE(stage.Wait([&] { return bool(stage.view.trail); }));
    stage.view.SetTrail("neon", "");
    ASSERT_TRUE(stage.Wait([&] { return bool(stage.view.trail); }));
    for (int n = 0; n < 50; ++n) stage.runtime.RunFrame(0.01);
    EXPECT_FALSE(stage.view.secondaryTrail);

    stage.view.SetTrail("hearts", "bubbles");
    ASSERT_TRUE(stage.Wait([&] { return bool(stage.view.secondaryTrail); }));
    // Starting the first trail has to carry the second one along; nobody starts that one here.
    stage.view.trail->StartTrail();
    EXPECT_TRUE(stage.view.secondaryTrail->object->GetInTree<ParticleSystem>()->IsPlaying());

    // Loading goes on when the character is gone.
    stage.view.SetSkin("bee");
    // The view goes while "bee" may still be on its way. The frames after it have to pass without
    // touching what was destroyed.
    stage.view.object->Destroy();
    for (int n = 0; n < 50; ++n) stage.runtime.RunFrame(0.01);
}

TEST(CharacterView, UnknownIdsGiveTheDefaults) {
    Stage stage({"C  ", "###"});
    auto settings = std::make_shared<GameSettings>();
    // "king" alone is given the gold effect, so the default skin has to be without it and "king"
    // without the silver one.
    settings->goldEffectSkins = {"king"};
    SetGameSettings(settings);
    stage.Show();
    // An id that reads like a path is unknown like any other and is not followed: Skin() gives
    // "default" afterwards.
    stage.view.SetSkin("../objects/character");
    stage.view.SetTrail("nobody_has_it", "hearts");
    stage.view.SetGliderSkin("");
    stage.view.SetHookSkin("../skins/default");
    ASSERT_TRUE(stage.Wait(
        [&] { return stage.view.character && stage.view.trail && stage.view.glider && stage.view.hook; }));
    EXPECT_EQ(stage.view.Skin(), "default");
    EXPECT_FALSE(stage.Part("goldEffectGo").IsActive());

    stage.view.SetSkin("king");
    ASSERT_TRUE(stage.Wait([&] { return bool(stage.view.character); }));
    EXPECT_TRUE(stage.Part("goldEffectGo").IsActive());
    EXPECT_FALSE(stage.Part("silverEffectGo").IsActive());
}

TEST(CharacterView, GhostsRunBehindWhateverTheyPutOnLater) {
    Stage stage({"C  ", "###"});
    stage.Show();
    stage.view.SetGhost(true);
    stage.view.SetLayer(RenderLayerNamed("GamePreview"));
    // Put on after SetGhost and SetLayer, so the view has to remember both and apply them to a
    // body that arrives later.
    stage.Dress("cat");
    auto* body = stage.Part("body").Get<SpriteRenderer>();
    EXPECT_EQ(body->GetSortingLayer(), SortingLayer::Named("Ghosts"));
    EXPECT_EQ(body->object->RenderLayer(), RenderLayerNamed("GamePreview"));
    float alpha = body->GetColor().a;
    EXPECT_LT(alpha, 1);
    stage.view.SetGhost(true);  // no paler the second time
    EXPECT_EQ(body->GetColor().a, alpha);

    // Whom the camera follows is seen as a player's own character, whatever they put on meanwhile.
    stage.view.SetWatched(true);
    EXPECT_FLOAT_EQ(body->GetColor().a, 1);
    stage.Dress("fox");
    // Has to be fetched anew, since the fox has replaced the body the pointer referred to.
    body = stage.Part("body").Get<SpriteRenderer>();
    EXPECT_FLOAT_EQ(body->GetColor().a, 1);
    // The fox was put on while watched and has not been pale yet. It has to get the same alpha as
    // the cat had.
    stage.view.SetWatched(false);
    EXPECT_FLOAT_EQ(body->GetColor().a, alpha);
}

// The camera flies to them before anything is drawn anew.
TEST(CharacterView, LooksToTheLeftFromTheFirstMoment) {
    ScriptLevel start;
    // The start is exchanged in the level's data before anything is built from it, so the
    // character looks to the left from the beginning.
    for (const auto& [id, object] : start.level->objects) {
        if (object->prefabId == Runs::FindPrefab("Start").id)
            object->prefabId = Runs::FindPrefab("Start to the left").id;
    }
    Object& root = start.runtime.AddScene("run").Root();
    Content::Current().Get<Template>("prefabs/game")->Instantiate(root);
    // No frame is run and nothing is rendered after this, so BuildLevel itself has to turn the
    // picture. A scale of -1 in x mirrors it.
    const CharacterEntity& character = *root.GetInTree<GameRenderer>(true)->BuildLevel(start.level);
    EXPECT_EQ(character.object->FindInTree("directionTransform")->LocalScale().x, -1);
}

TEST(UnitView, IsNoLongerRedWhenItIsShownAgain) {
    ScriptLevel shown;
    const int32_t id = shown.Put("Unit", {50, 0});
    Game& game = shown.Start();
    auto& renderer = *game.object->Get<GameRenderer>();
    renderer.Initialize();
    renderer.ResetState();
    // A cast to a reference throws if the entity is of another type, so the test can't go on with
    // a wrong one.
    auto& unit = dynamic_cast<UnitEntity&>(*game.GetRavuObject(id)->entity);
    const SpriteRenderer& picture = *unit.gameSprite->spriteRenderer;
    const Color color = picture.GetColor();
    unit.Damage(1);
    renderer.Render(true);
    EXPECT_NE(picture.GetColor(), color);
    // Switched off while it is still red. The ten frames that follow pass without the unit being
    // active, so its colour can't simply fade back in them.
    unit.object->SetActive(false);
    for (int n = 0; n < 10; ++n) {
        shown.runtime.RunFrame(1 / 60.0);
        renderer.Render(true);
    }
    // The colour is compared right after this, with no frame between, so switching the unit on has
    // to restore it.
    unit.object->SetActive(true);
    EXPECT_EQ(picture.GetColor(), color);
}

TEST(CharacterView, PreviewsRepeatBursts) {
    Runtime runtime;
    Object* made = Object::Make(runtime.AddScene("preview").Root());
    auto* particles = Object::Make(*made)->Add<ParticleSystem>();
    particles->object->Add<ParticlePreviewBursts>();
    // With no autoplay and a rate of 0, particles come from bursts alone. They live for 100
    // seconds, so none is lost and the count is the sum of all bursts.
    particles->autoplay = false;
    particles->rate = 0;
    particles->bursts = {{0, 7}};
    particles->lifetime = {100, 100};
    auto* trail = made->Add<Trail>();
    trail->SetBurstPreview(true);
    trail->StartTrail();
    for (int n = 0; n < 22; ++n) runtime.RunFrame(0.1);
    EXPECT_EQ(particles->Count(), 3 * 7);  // its own, and two more
    // Another 2.2 seconds without the preview add nothing, so the count stays at 21.
    trail->SetBurstPreview(false);
    for (int n = 0; n < 22; ++n) runtime.RunFrame(0.1);
    EXPECT_EQ(particles->Count(), 3 * 7);
}

// --- Characters that talk to each other

class SkinInteractions : public testing::Test {
protected:
    void SetUp() override {
        Catalogues catalogues;
        // The penguin is A and the cat is B, so the cat speaks first. The two times of a line add
        // up to 1.6 seconds, which is how long a test waits for the answer.
        catalogues.skinInteractions = {
            {"penguin", "cat", {{"B", "?", 1.2f, 0.4f}, {"A", "<b>", 1.2f, 0.4f}}}};
        SetCatalogues(catalogues);
        stage.Show();
        stage.Dress("cat");
        // The two stand 3 apart and look at each other, which AreInPosition accepts.
        stage.character->pos = {2, 1};
        stage.character->direction = 1;
        other = &stage.AddGhost({5, 1}, "penguin");
        Partner().direction = -1;
        controller = stage.runtime.AddScene("screen").Add()->Add<SkinInteractionController>();
        // Asked anew for who is there. A partner that was destroyed leaves its Ref empty and is
        // left out.
        controller->findCharacters = [this] {
            std::vector<InteractingCharacter> found{{stage.character, &stage.view}};
            if (other) found.push_back({&Partner(), other.Get()});
            return found;
        };
    }
    // The catalogues outlive the test, so the next one has to find them empty.
    void TearDown() override { SetCatalogues({}); }
    CharacterEntity& Partner() { return *other->Get<CharacterEntity>(); }
    // Rounding can add a frame: ten times 0.1 add up to slightly less than 1, so Pass(1) runs
    // eleven frames.
    void Pass(double seconds) {
        for (double time = 0; time < seconds; time += 0.1) stage.runtime.RunFrame(0.1);
    }
    // Counts the dialogs below the view, so a bubble has to be gone from the tree to count as
    // over.
    static int Bubbles(const CharacterEntityView& view) {
        std::vector<GameDialog*> found;
        view.object->CollectInTree(found);
        return int(found.size());
    }

    Stage stage{"C       ", "########"};
    Ref<CharacterEntityView> other;
    Ref<SkinInteractionController> controller;
};

TEST_F(SkinInteractions, ACatGreetsAPenguin) {
    controller->Initialize();
    // The greeting doesn't come at once: nothing is said for 3 seconds, and the first bubble is
    // there one second later.
    Pass(3);
    EXPECT_EQ(Bubbles(stage.view) + Bubbles(*other), 0);
    Pass(1);
    EXPECT_EQ(Bubbles(stage.view), 1);
    Pass(1.6);
    EXPECT_EQ(Bubbles(*other), 1);
    // The tags of a line have to be shown as text and not taken for formatting.
    EXPECT_EQ(
        other->object->GetInTree<GameDialog>()->object->GetInTree<TextRenderer>()->Text(), EscapeTags("<b>"));
    controller->ResetState();
}

TEST_F(SkinInteractions, WhoTurnsAwayHearsNothing) {
    controller->Initialize();
    Pass(1);
    // Turned away after one second, before the greeting is due. The 4 seconds that follow would
    // have been enough for it.
    Partner().direction = 1;
    Pass(4);
    EXPECT_EQ(Bubbles(stage.view) + Bubbles(*other), 0);
}

// A ghost may go between rounds; the one who stays can meet somebody else.
TEST_F(SkinInteractions, APartnerMayVanishAtAnyMoment) {
    // Before the greeting, while the first bubble is out, and after both lines are through.
    for (double moment : {1.0, 4.0, 9.0}) {
        controller->ResetState();
        controller->Initialize();
        Pass(moment);
        other->object->Destroy();
        Pass(8);
        other = &stage.AddGhost({5, 1}, "penguin");
        Partner().direction = -1;
        Pass(4.8);
        EXPECT_EQ(Bubbles(stage.view), 1) << "gone after " << moment;
        // Gives the new talk time to end before the next round resets the controller.
        Pass(3);
    }
}

TEST_F(SkinInteractions, FaceToFaceAndNear) {
    struct Case {
        Vector2 place;
        int32_t direction;
        bool fits;
    };
    // The character stands at (2, 1) and looks right. A partner fits from 1 to 7 away in x and up
    // to 2.5 in y, so 2.9 and 9.1 just miss. The last two fail by direction: one looks away, the
    // other stands behind the character's back.
    for (const Case& one :
         {Case{{3, 1}, -1, true},
          {{9, 1}, -1, true},
          {{2.9f, 1}, -1, false},
          {{9.1f, 1}, -1, false},
          {{5, 3.5f}, -1, true},
          {{5, 3.6f}, -1, false},
          {{5, 1}, 1, false},
          {{-2, 1}, 1, false}}) {
        Partner().pos = one.place;
        Partner().direction = one.direction;
        EXPECT_EQ(SkinInteractionController::AreInPosition(*stage.character, Partner()), one.fits)
            << one.place.x << " " << one.place.y;
        // The answer may not depend on who is named first.
        EXPECT_EQ(SkinInteractionController::AreInPosition(Partner(), *stage.character), one.fits);
    }
}

}
