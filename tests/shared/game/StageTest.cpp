// What scripts ask of whoever shows the game. The run is the same when nobody does.
#include "src/shared/game/GameStage.h"

#include "engine/draw/Geometry.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/TransitionOverlay.h"
#include "src/shared/game/entities/UnitEntity.h"
#include "src/shared/graphics/GroundRelief.h"
#include "src/shared/level/scripts/TransitionType.h"
#include "tests/shared/game/ScriptFixture.h"

namespace Brastel {

using namespace Scripts;
using testing::HasSubstr;

namespace {

// Plays scripted levels without a window and checks what the scripts tell whoever shows the game
// and what they leave in the world. StageInTest appends a word to one string for sounds, music,
// dialogs, messages and camera shakes, so a test can compare the order of requests as plain text.
// Most tests fill the level first, call Start, and then advance the run by a number of fixed steps
// before they look at entities, overlays or built geometry. A step is a sixtieth of a second, so a
// duration of 0.1 is over after about 6 steps, and the step counts in the tests are chosen from
// that.
struct StageInTest final : GameStage {
    GameView* GetView() override { return &view; }
    void Shake(float, float, float, float, float) override { told += "shake "; }
    void PlaySound(const ScriptSound& sound) override {
        told += "play " + sound.preset->id + " " + std::to_string(sound.id) + " ";
    }
    void StopSound(int32_t id, float) override { told += "stop " + std::to_string(id) + " "; }
    void PlayMusic(const std::shared_ptr<const AudioPreset>& preset) override {
        told += preset ? "music " : "silence ";
    }
    void ShowDialog(const std::string& text, Vector2, bool, float) override {
        told += "bubble " + text + " ";
    }
    void ClearDialogs() override { told += "no bubbles "; }
    void ShowMessage(const std::string& text) override { told += text; }

    GameView view;
    std::string told;
};

}

class StageTest : public ScriptFixture {
protected:
    // Starts twice on purpose. The stage is a component of the game's object, so the game must be
    // loaded before one can be added, and the scripts of LEVEL_START have then already run without
    // it. Runs::Start plays the beginning again with the stage in place, so told holds what the
    // second start asked for. Scripts must be added to the level before this call.
    StageInTest& StartBefore() {
        Start();
        auto* stage = game->object->Add<StageInTest>();
        game->stage = stage;
        Runs::Start(*game);
        return *stage;
    }
};

// Plays the same scripts with a stage and then without one, and compares what they read at the
// same steps: the number of the last sound, the place of the camera and its size. A script may
// branch on these values, so a run that is checked without a screen would end differently if they
// came from the stage.
TEST_F(StageTest, ScriptsFindTheSameWorldWhetherOrNotAnybodyLooks) {
    int32_t sound = AddVariable(Int(0)), place = AddVariable(Vector(0, 0)), size = AddVariable(Float(0));
    RavuValuePtr jump = GetDefaultValue(RavuValueCategory::SOUND);
    jump->stringValue = "jump";
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    for (int n = 0; n < 3; ++n) Add<PlaySoundRavuScriptAction>(script.actions, {{"sound", jump}});
    AddSet(script.actions, sound, Of(INT_LAST_SOUND_INSTANCE));
    // Zoom and pan last 6 steps each, and the pan begins when the zoom is over. After 10 steps the
    // pan is therefore still under way, after 20 both have ended.
    Add<CameraZoomRavuScriptAction>(script.actions, {{"viewportSize", Float(9)}, {"duration", Float(0.1f)}});
    Add<CameraPanRavuScriptAction>(
        script.actions, {{"position", Vector(1, 2)}, {"duration", Float(0.1f)}}, false);
    RavuScript& watch = AddScript(Trigger::EVERY_FRAME);
    AddSet(watch.actions, place, Of(VECTOR_CAMERA_POS));
    AddSet(watch.actions, size, Of(FLOAT_CAMERA_VIEWPORT_SIZE));

    StageInTest& stage = StartBefore();
    // Three sounds in one step get three numbers, counted from 1 although the start inside Start()
    // had already played them once.
    EXPECT_THAT(stage.told, HasSubstr("play jump 1 play jump 2 play jump 3 "));
    Run(10);
    // Taken in the middle of the pan, so that the comparison covers the motion and not just its
    // end.
    Vector2 middle = Variable(place).vectorValue;
    Run(10);
    EXPECT_EQ(stage.view.OrthographicSize(), 9);
    EXPECT_EQ(stage.view.Position(), Vector2(1, 2));
    Vector2 end = Variable(place).vectorValue;

    // From here nobody shows the game. The sound number must be 3 again, not 6 or 0: the count
    // belongs to the run, begins anew with it, and goes on without a stage.
    game->stage = nullptr;
    Runs::Start(*game);
    EXPECT_EQ(IntOf(sound), 3);
    Run(10);
    EXPECT_EQ(Variable(place).vectorValue, middle);
    Run(10);
    EXPECT_EQ(Variable(place).vectorValue, end);
    EXPECT_EQ(Variable(size).floatValue, 9);
}

// The function calls itself, and the script of the level start enters it once. The calls must end
// at a limit of depth, and the reason has to reach the stage as text.
TEST_F(StageTest, ThePlayerHearsWhyAScriptWasDisabled) {
    RavuScript& function = AddFunction();
    AddCall(function.actions, function.id);
    AddCall(AddScript(Trigger::LEVEL_START).actions, function.id);
    EXPECT_THAT(StartBefore().told, HasSubstr("disabled: functions call one another too deep"));
}

// Crosses the two things that decide whether an emitter runs, its AUTOPLAY property and a script's
// order, and then disables and enables all four. Enabling must bring back the state from before
// and not read AUTOPLAY again, or the stopped one would play and the started one would be silent.
TEST_F(StageTest, OnlyScriptsStartEmittersDuringARun) {
    const auto put = [&](bool autoplay) {
        const int32_t id = Put("Particles", {0, 20});
        level->GetRavuObject(id)->properties.Set(
            RavuPrefabPropertyId::AUTOPLAY, RavuPropertyValue::Bool(autoplay));
        return id;
    };
    const int32_t playing = put(true), silent = put(false), stopped = put(true), started = put(false);
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    Add<StopParticleSystemRavuScriptAction>(script.actions, {{"targetObjects", AnObject(stopped)}});
    Add<PlayParticleSystemRavuScriptAction>(script.actions, {{"targetObjects", AnObject(started)}});
    // Waits a step and disables the emitters, then waits another step and enables them. The checks
    // after each Run(1) below fall between these.
    for (const bool isShown : {false, true}) {
        Add<WaitFramesRavuScriptAction>(script.actions);
        Add<SetEnabledRavuScriptAction>(
            script.actions,
            {{"targetObjects", Objects({playing, silent, stopped, started})}, {"enabled", Bool(isShown)}});
    }
    Start();
    const auto arePlaying = [&] {
        std::vector<bool> are;
        for (const int32_t id : {playing, silent, stopped, started}) {
            are.push_back(game->GetRavuObject(id)->transform->GetInTree<ParticleSystem>(true)->IsPlaying());
        }
        return are;
    };
    // In the order playing, silent, stopped, started: the script's order wins over the property in
    // the last two.
    const std::vector<bool> all{true, false, false, true};
    EXPECT_EQ(arePlaying(), all);
    Run(1);
    EXPECT_EQ(arePlaying(), std::vector<bool>(4)) << "nobody sees them";
    Run(1);
    EXPECT_EQ(arePlaying(), all);
}

// A window may become larger afterwards, and nothing moves the cover any more.
TEST_F(StageTest, NothingIsLeftOfATransitionThatUncoversTheView) {
    // Both kinds uncover by moving the cover or opening a hole. At step 10 the way out, which
    // began around step 6, is still under way and the opacity is a full 1. At step 20 it is over,
    // and the opacity must have dropped to 0, as a cover that is merely moved aside would show
    // again in a larger view.
    for (const TransitionType type : {TransitionType::LINEAR_LEFT, TransitionType::CIRCLE}) {
        RavuValuePtr value = GetDefaultValue(RavuValueCategory::TRANSITION);
        value->intValue = int32_t(type);
        // A level of its own for each type, so the overlay that the first one leaves can't hide a
        // mistake in the second.
        ScriptLevel covered;
        RavuScript& script = covered.AddScript(Trigger::LEVEL_START);
        Add<TransitionInRavuScriptAction>(script.actions, {{"type", value}, {"duration", Float(0.1f)}});
        Add<TransitionOutRavuScriptAction>(script.actions, {{"type", value}, {"duration", Float(0.1f)}});
        const TransitionOverlay& overlay = *covered.Start().transitionOverlay;
        covered.Run(10);
        EXPECT_EQ(overlay.opacity, 1);
        covered.Run(10);
        EXPECT_EQ(overlay.opacity, 0);
    }
}

// Levels are built on both: a flash within a slow fade, and a circle that closes while the view still
// appears.
TEST_F(StageTest, TransitionsMoveTogetherWhatTheyShareAndNothingElse) {
    // The way out has no type and lasts 12 steps without being waited for, while the way in lasts
    // 6. With FADE both move the opacity, so the longer one has the last word and it ends at 0.
    // With CIRCLE the way in closes the hole and the view has to stay covered at 1, though the
    // other transition runs on for 6 more steps.
    for (auto [type, end] : {std::pair(TransitionType::FADE, 0), {TransitionType::CIRCLE, 1}}) {
        RavuValuePtr value = GetDefaultValue(RavuValueCategory::TRANSITION);
        value->intValue = int32_t(type);
        ScriptLevel covered;
        RavuScript& script = covered.AddScript(Trigger::LEVEL_START);
        Add<TransitionOutRavuScriptAction>(script.actions, {{"duration", Float(0.2f)}}, false);
        Add<TransitionInRavuScriptAction>(script.actions, {{"type", value}, {"duration", Float(0.1f)}});
        const TransitionOverlay& overlay = *covered.Start().transitionOverlay;
        covered.Run(20);
        EXPECT_EQ(overlay.opacity, end);
        EXPECT_EQ(overlay.holeSize, Vector2());
    }
}

// The reverse of the case above: here the circle is the longer one, 12 steps against the 6 of the
// way out. The short one ends in the middle of it and must neither clear the opacity nor stop the
// hole from shrinking to nothing.
TEST_F(StageTest, AFlashDoesNotKeepACircleFromCoveringTheView) {
    RavuValuePtr circle = GetDefaultValue(RavuValueCategory::TRANSITION);
    circle->intValue = int32_t(TransitionType::CIRCLE);
    ScriptLevel covered;
    RavuScript& script = covered.AddScript(Trigger::LEVEL_START);
    Add<TransitionInRavuScriptAction>(script.actions, {{"type", circle}, {"duration", Float(0.2f)}}, false);
    Add<TransitionOutRavuScriptAction>(script.actions, {{"duration", Float(0.1f)}});
    const TransitionOverlay& overlay = *covered.Start().transitionOverlay;
    covered.Run(20);
    EXPECT_EQ(overlay.opacity, 1);
    EXPECT_EQ(overlay.holeSize, Vector2());
}

// Only the start of a run takes health and direction from the properties.
TEST_F(StageTest, AUnitThatIsColouredKeepsItsWounds) {
    // Damage starts a script that colours the unit, and another script resets the unit in each
    // frame. Both touch the object while it is wounded, and neither may go back to the health and
    // direction of the properties.
    int32_t unit = Put("Unit", {50, 0});
    Add<SetColorRavuScriptAction>(
        AddScript(Trigger::OBJECT_DAMAGED, {AnObject(unit)}).actions,
        {{"targetObjects", AnObject(unit)}, {"duration", Int(0)}});
    Add<ResetObjectRavuScriptAction>(
        AddScript(Trigger::EVERY_FRAME).actions, {{"targetObjects", AnObject(unit)}});
    Start();
    auto& entity = dynamic_cast<UnitEntity&>(*game->GetRavuObject(unit)->entity);
    float health = entity.health;
    // Turned round first, so that the direction differs from the one in the properties and a wrong
    // reset would be seen.
    entity.SetDirection(-entity.GetDirection());
    int32_t direction = entity.GetDirection();
    entity.Damage(4);
    Run(3);
    EXPECT_EQ(entity.health, health - 4);
    EXPECT_EQ(entity.GetDirection(), direction);
    // A new run does take both from the properties: the 4 points of damage are gone and the unit
    // faces its first way again.
    Runs::Start(*game);
    EXPECT_EQ(entity.health, health);
    EXPECT_EQ(entity.GetDirection(), -direction);
}

// Colours the border pure red at once and then reads the green of the last vertex of the relief.
// The geometry is built directly, so no picture has to be drawn for it.
TEST_F(StageTest, TheLightInTheGroundFollowsItsOutline) {
    constexpr int32_t GROUND = 2;
    level->theme = "custom";
    RavuScript& script = AddScript(Trigger::LEVEL_START);
    Add<SetBorderColorRavuScriptAction>(
        script.actions, {{"targetObjects", AnObject(GROUND)},
                         {"color", RavuValue::Color({1, 0, 0})},
                         {"duration", Float(0)}});
    Start();
    Run(2);
    Geometry geometry;
    game->GetRavuObject(GROUND)->transform->GetInTree<GroundReliefRenderer>(true)->Build(geometry);
    EXPECT_EQ(geometry.vertices.back().color[1], 0) << "no green is left";
}

// What lies in the ground lies within its border, however wide that is.
TEST_F(StageTest, TheGroundShowsAllOfItsBorder) {
    // Object 2 is the ground that the fixture's level brings along. Its border is widened before
    // Start, since the shapes are made from the properties when the level is loaded.
    constexpr int32_t GROUND = 2;
    level->objects.At(GROUND)->properties.Set(
        RavuPrefabPropertyId::BORDER_THICKNESS, RavuPropertyValue::Float(1));
    Start();
    const Object& ground = *game->GetRavuObject(GROUND)->transform;
    // The mesh gives the extent of the whole ground, border included. The relief has to reach its
    // left and upper edge to within 0.11, so a relief that began inside a border of width 1 would
    // fail.
    const Bounds mass = ground.GetInTree<MeshRenderer>(true)->LocalBounds();
    Geometry geometry;
    ground.GetInTree<GroundReliefRenderer>(true)->Build(geometry);
    Bounds relief;
    for (const Vertex& vertex : geometry.vertices) relief.Add(Vector3(vertex.x, vertex.y, 0));
    EXPECT_NEAR(relief.min.x, mass.min.x, 0.11f);
    EXPECT_NEAR(relief.max.y, mass.max.y, 0.11f);
}

// The strata cover what lies below them, so they make way for another colour.
TEST_F(StageTest, GroundThatFlashesHasItsStrataAgain) {
    // The ground turns red for 12 steps and back to the colour of the terrain for 12 more. At step
    // 10 it is on its way to red and the strata are hidden. At step 40 it has its own colour again
    // and they must be shown.
    constexpr int32_t GROUND = 2;
    RavuScript& flash = AddScript(Trigger::LEVEL_START);
    for (Color color : {Color(1, 0, 0), level->GetTerrainColor()}) {
        Add<SetColorRavuScriptAction>(
            flash.actions, {{"targetObjects", AnObject(GROUND)},
                            {"color", RavuValue::Color(color)},
                            {"duration", Float(0.2f)}});
    }
    Start();
    const auto* strata = game->GetRavuObject(GROUND)->transform->GetInTree<GroundReliefRenderer>(true);
    // Asserted and not just expected, because the pointer is used below.
    ASSERT_TRUE(strata);
    Run(10);
    EXPECT_FALSE(strata->IsEnabled());
    Run(30);
    EXPECT_TRUE(strata->IsEnabled());
}

}
