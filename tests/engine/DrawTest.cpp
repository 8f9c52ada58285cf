// Scenes drawn off screen, judged by a few telling pixels.
#include <gtest/gtest.h>

#include <numeric>

#include "engine/base/Error.h"
#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/renderers/Camera.h"
#include "engine/renderers/LineRenderer.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SortingGroup.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/renderers/TileMap.h"
#include "engine/renderers/TransitionOverlay.h"
#include "src/shared/game/PhysicsLayers.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {

namespace {

constexpr Color RED{1, 0, 0}, GREEN{0, 1, 0}, BLUE{0, 0, 1}, WHITE{1, 1, 1}, BLACK{0, 0, 0};

}

// The camera shows 100 × 100 units around (0, 0), one for each pixel.
class DrawTest : public testing::Test {
protected:
    // The members below are taken from the runtime, so it has to be declared first.
    Runtime runtime;
    Scene& scene = runtime.AddScene("test");
    Painter& painter = runtime.Service<Painter>();
    Camera* camera = scene.Add()->Add<Camera>();

    // 100 units of height on 100 pixels give one pixel for each unit. Without a window for
    // drawing, the tests are skipped and don't fail.
    void SetUp() override {
        if (!OffScreenWindow()) GTEST_SKIP() << "there are no graphics";
        Display::SetSize({100, 100});
        camera->SetHalfHeight(50);
    }
    // Other tests reckon with this size, such as those of the camera in BoundsTest.
    void TearDown() override { Display::SetSize({1280, 720}); }

    // A white texture takes on exactly the colour it is given, so the pixels can be compared with
    // it. The square is centred on its place.
    SpriteRenderer* AddSquare(Vector2 place, Color color, float size = 10, float depth = 0) {
        auto* renderer = scene.Add()->Add<SpriteRenderer>();
        renderer->SetSprite(Sprite::Whole(Texture::White()));
        renderer->SetSize({size, size});
        renderer->SetColor(color);
        renderer->GetObject().SetPosition(Vector3(place, depth));
        return renderer;
    }

    std::shared_ptr<Texture> Draw() {
        // No time passes, so drawing alone moves nothing on.
        runtime.RunFrame(0);
        return painter.CaptureScreen();
    }
    // In units, like the camera's.
    static Color At(Texture& picture, float x, float y) {
        // Adding 50 moves the origin to the corner, and the half more hits the middle of a pixel:
        // (0, 0) reads at 50.5 of 100, free of its neighbours.
        return picture.Sample({(x + 50.5f) / 100, (y + 50.5f) / 100});
    }
};

// The picture is evaluated once, so Draw() can be passed and draws a single frame; x and y are
// evaluated several times. The tolerance of 0.01 is between two and three steps of a byte, which
// leaves room for rounding. As a macro it reports the line of the test that failed.
#define EXPECT_COLOR(picture, x, y, expected)                                      \
    do {                                                                           \
        Color seen = At(*(picture), x, y), wanted = expected;                      \
        EXPECT_NEAR(seen.r, wanted.r, 0.01f) << "red at " << (x) << ", " << (y);   \
        EXPECT_NEAR(seen.g, wanted.g, 0.01f) << "green at " << (x) << ", " << (y); \
        EXPECT_NEAR(seen.b, wanted.b, 0.01f) << "blue at " << (x) << ", " << (y);  \
    } while (false)

TEST_F(DrawTest, WhatIsFurtherInFrontCovers) {
    // From back to front.
    std::string_view layers[] = {"Background", "Default", "Front"};
    SortingLayer::SetOrder(layers);
    // Depth decides last, the order before it, the layer before that.
    AddSquare({-30, 0}, RED, 10, 1);
    // Made later but deeper, so the red one at depth 1 stays in front.
    AddSquare({-30, 0}, BLUE, 10, 2);
    // Nearer by depth, yet behind, because its order of -1 is below the 0 of the blue one.
    AddSquare({0, 0}, RED, 10, -5)->SetOrder(-1);
    AddSquare({0, 0}, BLUE, 10, 5);
    AddSquare({30, 0}, RED)->SetSortingLayer(SortingLayer::Named("Front"));
    auto* last = AddSquare({30, 0}, BLUE);
    // However high, an order counts only within its layer, so red in "Front" still covers it. Once
    // both are in that layer, the order wins.
    last->SetOrder(99855);
    // Equal ones in the order in which they were made; a step of 0.001 far away is a step.
    AddSquare({0, 30}, BLUE, 10, 499.999f);
    AddSquare({0, 30}, GREEN, 10, 499.998f);
    AddSquare({0, 30}, RED, 10, 500);
    auto picture = Draw();
    EXPECT_COLOR(picture, -30, 0, RED);
    EXPECT_COLOR(picture, 0, 0, BLUE);
    EXPECT_COLOR(picture, 30, 0, RED);
    EXPECT_COLOR(picture, 0, 30, GREEN);
    last->SetSortingLayer(SortingLayer::Named("Front"));
    EXPECT_COLOR(Draw(), 30, 0, BLUE);
    RegisterLayers();  // those that other tests know
}

TEST_F(DrawTest, AGroupIsOneUnit) {
    // Without the group, the blue square would come between the two others.
    auto* below = AddSquare({0, 0}, GREEN, 30);
    // The sizes are chosen so that two places tell everything: (8, 0) lies in the green and the
    // blue square but outside the red one, (0, 0) lies in all three.
    auto* above = AddSquare({0, 0}, RED, 10);
    auto* between = AddSquare({0, 0}, BLUE, 20);
    above->SetOrder(2);
    between->SetOrder(1);
    EXPECT_COLOR(Draw(), 8, 0, BLUE);
    Object* root = scene.Add();
    // The group as a whole has order 0 and so lies below the blue square with 1. The red square's
    // 2 now counts inside the group alone.
    auto* group = root->Add<SortingGroup>();
    below->GetObject().SetParent(*root);
    above->GetObject().SetParent(*root);
    auto picture = Draw();
    EXPECT_COLOR(picture, 8, 0, BLUE);
    EXPECT_COLOR(picture, 0, 0, BLUE);
    group->SetOrder(1);  // made later than the blue one
    picture = Draw();
    EXPECT_COLOR(picture, 8, 0, GREEN);
    EXPECT_COLOR(picture, 0, 0, RED);
    // Without the group, the three orders are compared with each other again.
    group->SetEnabled(false);
    EXPECT_COLOR(Draw(), 8, 0, BLUE);
}

TEST_F(DrawTest, ChangesShowInTheNextFrame) {
    auto* square = AddSquare({0, 0}, RED);
    EXPECT_COLOR(Draw(), 0, 0, RED);
    square->SetColor(GREEN);
    EXPECT_COLOR(Draw(), 0, 0, GREEN);
    square->GetObject().SetPosition(Vector2(20, 0));
    auto picture = Draw();
    // The old place must be cleared, not just the new one drawn.
    EXPECT_COLOR(picture, 0, 0, BLACK);
    EXPECT_COLOR(picture, 20, 0, GREEN);
    // Far out of sight, and back; the camera follows.
    square->GetObject().SetPosition(Vector2(5000, 0));
    EXPECT_COLOR(Draw(), 20, 0, BLACK);
    camera->GetObject().SetPosition(Vector2(5000, 0));
    EXPECT_COLOR(Draw(), 0, 0, GREEN);
    square->GetObject().SetActive(false);
    EXPECT_COLOR(Draw(), 0, 0, BLACK);
    square->GetObject().SetActive(true);
    // Seen by a camera turned by a quarter, the 40 × 10 square stands upright, so 15 up is inside
    // it and 15 aside is not.
    camera->GetObject().SetAngle(90);
    square->SetSize({40, 10});
    picture = Draw();
    EXPECT_COLOR(picture, 0, 15, GREEN);
    EXPECT_COLOR(picture, 15, 0, BLACK);
}

TEST_F(DrawTest, CamerasSeeTheirLayersInTheirViewports) {
    // The first camera keeps to "Default", so the green square is at first seen by the preview
    // alone.
    int layer = RenderLayerNamed("GamePreview");
    AddSquare({0, 0}, RED, 100);
    auto* second = AddSquare({0, 0}, GREEN, 100);
    second->GetObject().SetRenderLayer(layer);
    camera->layers = RenderLayers::Only("Default");
    auto* preview = scene.Add()->Add<Camera>();
    // The upper right quarter of the view, so (20, 20) lies in it and (20, -20) doesn't.
    preview->viewport = {0.5f, 0.5f, 0.5f, 0.5f};
    preview->layers = RenderLayers::Only("GamePreview");
    // Drawn after the first camera, over its picture.
    preview->order = 1;
    auto picture = Draw();
    EXPECT_COLOR(picture, -20, -20, RED);
    EXPECT_COLOR(picture, 20, -20, RED);
    EXPECT_COLOR(picture, 20, 20, GREEN);
    second->GetObject().SetRenderLayer(DEFAULT_RENDER_LAYER);
    picture = Draw();
    EXPECT_COLOR(picture, -20, -20, GREEN);
    // With nothing left to see, the preview still fills its quarter with its own background.
    EXPECT_COLOR(picture, 20, 20, BLACK);
}

TEST_F(DrawTest, BlendingsTintsAndGradients) {
    // None of the channels is 0 or 1, so what each blending does to the ground shows in all three.
    camera->background = Color(0.2f, 0.4f, 0.6f);
    auto add = [&](float x, Color color, Blending blending) {
        auto* square = AddSquare({x, 0}, color);
        square->SetMaterial(DrawMaterial::Plain(blending));
        return square;
    };
    // Half of red and half of the ground: 0.5 + 0.1, 0.2 and 0.3.
    add(-40, {1, 0, 0, 0.5f}, Blending::ALPHA);
    // The ground stays whole and half of red is added: 0.2 + 0.5 is 0.7.
    add(-20, {1, 0, 0, 0.5f}, Blending::ADDITIVE);
    // Half the colour is taken away: 0.6 - 0.2 is 0.4, and 0.2 - 0.5 ends at 0.
    add(0, {1, 0.4f, 0.4f, 0.5f}, Blending::SUBTRACTIVE);
    add(20, {0, 0, 4, 0.5f}, Blending::ADDITIVE);  // beyond 1
    // The tint is mixed into the square's own colour by its alpha and leaves the square opaque;
    // nothing of the ground shows.
    add(40, RED, Blending::ALPHA)->SetTint({0, 1, 0, 0.5f});
    auto picture = Draw();
    EXPECT_COLOR(picture, -40, 0, Color(0.6f, 0.2f, 0.3f));
    EXPECT_COLOR(picture, -20, 0, Color(0.7f, 0.4f, 0.6f));
    EXPECT_COLOR(picture, 0, 0, Color(0, 0.2f, 0.4f));
    EXPECT_COLOR(picture, 20, 0, Color(0.2f, 0.4f, 1));
    EXPECT_COLOR(picture, 40, 0, Color(0.5f, 0.5f, 0));

    // A gradient texture of 1 × 64 stretches smoothly from the second colour to the first.
    Picture ramp{1, 64, {}};
    // Rows are stored from the top, so the picture is white above and black below. White stands
    // for the colour of the mesh, black for the gradient colour.
    for (int row = 63; row >= 0; --row)
        ramp.pixels.insert(ramp.pixels.end(), 3, uint8_t(row * 255 / 63)), ramp.pixels.push_back(255);
    auto* mesh = scene.Add()->Add<MeshRenderer>();
    Vector3 corners[] = {{-20, 20}, {20, 20}, {20, 40}, {-20, 40}};
    Vector2 texturePlaces[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    int32_t triangles[] = {0, 1, 2, 2, 3, 0, 0, 1, 9};  // the last one names a vertex that isn't there
    // The triangle with the missing vertex must not keep the other two from being drawn.
    mesh->GetOrMakeMesh().Set(corners, {}, texturePlaces, triangles);
    mesh->GetMesh()->SetColors(RED);
    EXPECT_COLOR(Draw(), 0, 39, RED);
    mesh->SetGradientTexture(std::make_shared<Texture>(ramp));
    mesh->SetGradientColor(BLUE);
    // The gradient is held apart from the colour texture, which stays unset.
    EXPECT_TRUE(mesh->ColorTexture() == nullptr);
    picture = Draw();
    // The mesh is 20 units high and pixels are read at their middle: half a unit up is 0.025 of
    // the way, 19.5 units are 0.975.
    EXPECT_COLOR(picture, 0, 20, Color(0.025f, 0, 0.975f));
    EXPECT_COLOR(picture, 0, 29.5f, Color(0.5f, 0, 0.5f));
    EXPECT_COLOR(picture, 0, 39, Color(0.975f, 0, 0.025f));
}

TEST_F(DrawTest, TexturesAreTheSameInMemoryAndOnTheGraphicsSide) {
    Picture quarters{
        2, 2, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 128}};  // top row first
    auto texture = std::make_shared<Texture>(quarters);
    auto* square = AddSquare({0, 0}, WHITE, 40);
    // Once before the texture has been drawn and once after; reading, copying and refusing must be
    // the same in both.
    for (bool drawn : {false, true}) {
        SCOPED_TRACE(drawn);
        if (drawn) {
            square->SetSprite(Sprite::Whole(texture));
            auto picture = Draw();
            EXPECT_COLOR(picture, -15, 15, RED);
            EXPECT_COLOR(picture, -15, -15, BLUE);
            // White with an alpha of 128 over black.
            EXPECT_COLOR(picture, 15, -15, Color(0.5f, 0.5f, 0.5f));
        }
        EXPECT_EQ(texture->Read().pixels, quarters.pixels);
        // A part, from the lower left.
        Texture target(4, 4);
        // Places count from the lower left, so (0, 1) is the upper row, red and green. It lands in
        // the top row of the target, beginning at its second pixel.
        target.CopyFrom(*texture, {0, 1}, {2, 1}, {1, 3});
        Picture copy = target.Read();
        EXPECT_EQ(copy.pixels[4], 255);      // red, in the top row
        EXPECT_EQ(copy.pixels[8 + 1], 255);  // green
        // Two colour bytes and two alphas of 255; the remaining bytes of the target must still be
        // zero.
        EXPECT_EQ(std::accumulate(copy.pixels.begin(), copy.pixels.end(), 0), 4 * 255);
        // The whole of a 2 × 2 texture doesn't fit a target of 4 × 4, and two pixels from column 3
        // reach past its edge.
        EXPECT_THROW(target.CopyFrom(*texture), ArgumentError);
        EXPECT_THROW(target.Write({3, 0}, {2, 1}, quarters.pixels), ArgumentError);
    }
    Texture empty(0, 0);
    // Textures without pixels must not disturb drawing, and one of them takes on the size of what
    // is written to it.
    square->SetColorTexture(std::make_shared<Texture>(0, 0));
    Draw();
    empty.Write(quarters);
    EXPECT_EQ(empty.Size(), Vector2Int(2, 2));
    // A pattern repeats, without seams.
    auto* mesh = scene.Add()->Add<MeshRenderer>();
    Vector3 corners[] = {{-50, -50}, {50, -50}, {50, 50}, {-50, 50}};
    Vector2 texturePlaces[] = {{-5, -5}, {5, -5}, {5, 5}, {-5, 5}};  // one in 10 units
    mesh->GetOrMakeMesh().Set(corners, {}, texturePlaces, std::vector<int32_t>{0, 1, 2, 2, 3, 0});
    mesh->SetColorTexture(std::make_shared<Texture>(quarters, TextureEdge::REPEAT));
    auto picture = Draw();
    // Read at -37.5 and 7.5, which is a quarter along and three quarters up in its repetition: the
    // red one. The next place is the same spot in another repetition.
    EXPECT_COLOR(picture, -38, 7, RED);
    EXPECT_COLOR(picture, 22, -23, RED);
    // Read at x = 20, where one repetition ends in green and the next begins with red. Both must
    // show, so the pattern is smoothed across its edge.
    Color seam = At(*picture, 19.5f, 7);
    EXPECT_GT(seam.r, 0.3f);
    EXPECT_GT(seam.g, 0.3f);
    // Replaced by one of another size.
    mesh->ColorTexture()->Write(Picture{1, 1, {0, 255, 0, 255}});
    EXPECT_EQ(mesh->ColorTexture()->Size(), Vector2Int(1, 1));
    EXPECT_COLOR(Draw(), -38, 7, GREEN);
}

TEST_F(DrawTest, BordersOfAStretchedSpriteKeepTheirWidth) {
    Picture frame{18, 18, {}};
    for (int n = 0; n < 18 * 18; ++n) {
        // The outer two pixels on each side are red, the inside is blue.
        bool edge = n % 18 < 2 || n % 18 > 15 || n / 18 < 2 || n / 18 > 15;
        frame.pixels.insert(frame.pixels.end(), {uint8_t(edge ? 255 : 0), 0, uint8_t(edge ? 0 : 255), 255});
    }
    // One pixel for each unit, so the border is 2 units wide.
    auto sprite = std::make_shared<Sprite>(*Sprite::Whole(std::make_shared<Texture>(frame), 1));
    sprite->border = {2, 2, 2, 2};
    auto* square = AddSquare({0, 0}, WHITE, 60);
    square->SetSprite(sprite);
    auto picture = Draw();
    EXPECT_COLOR(picture, -30, 0, RED);
    // Stretched evenly to 60, the border would be almost 7 units wide and red here, 5 units from
    // the edge.
    EXPECT_COLOR(picture, -25, 0, BLUE);
    EXPECT_COLOR(picture, 24, 24, BLUE);
    EXPECT_COLOR(picture, 29, -29, RED);
}

TEST_F(DrawTest, TilesLieInTheirCells) {
    auto* map = scene.Add()->Add<TileMap>();
    // A cell is 10 units wide, so cell (-1, -1) reaches from -10 to 0 and the place (0, 0) already
    // belongs to the next one, which is empty.
    map->GetObject().SetLocalScale(Vector2(10, 10));
    auto tile = Sprite::Whole(Texture::White(), 2);
    map->SetColor(RED);
    map->SetTile({-1, -1}, tile);
    map->SetTile({-30, 2}, tile);
    map->SetTile({3, 3}, tile);
    auto picture = Draw();
    EXPECT_COLOR(picture, -1, -1, RED);
    EXPECT_COLOR(picture, -10, -10, RED);
    EXPECT_COLOR(picture, 0, 0, BLACK);
    EXPECT_COLOR(picture, 35, 35, RED);
    // Tiles out of sight count too: cell -30 begins at -300, and cell 3 ends at 40.
    EXPECT_EQ(map->WorldBounds().min.x, -300);
    EXPECT_EQ(map->WorldBounds().max.y, 40);
    // Null takes the tile away, and the others stay.
    map->SetTile({-1, -1}, nullptr);
    EXPECT_EQ(map->Tile({-1, -1}), nullptr);
    EXPECT_EQ(map->Tile({-30, 2}), tile.get());
    EXPECT_COLOR(Draw(), -1, -1, BLACK);
    map->ClearTiles();
    EXPECT_TRUE(map->WorldBounds().empty);
    EXPECT_COLOR(Draw(), 35, 35, BLACK);
}

TEST_F(DrawTest, SeeThroughLinesAreEvenAtTheirJoints) {
    auto* line = scene.Add()->Add<LineRenderer>();
    line->SetPoints(std::vector<Vector2>{{-30, -30}, {30, -30}, {30, 30}, {-30, 30}});
    line->SetClosed(true);
    line->SetWidth(10);
    // At half strength, a part that is covered twice would show as 0.75 and not 0.5.
    line->SetColor({1, 1, 1, 0.5f});
    auto picture = Draw();
    // Middles of sides and places at the joints, where two pieces meet.
    for (Vector2 place : {Vector2(0, -30), {28, -28}, {30, 0}, {-28, 28}, {-30, 0}, {26, 26}}) {
        EXPECT_COLOR(picture, place.x, place.y, Color(0.5f, 0.5f, 0.5f));
    }
    EXPECT_COLOR(picture, 0, 0, BLACK);
    // Within the corner of a pointed joint, but more than 5 units, half the width, from the point
    // at (30, 30).
    EXPECT_COLOR(picture, 34, 34, BLACK);  // the joint is round
}

struct Runner : Component {
    // Moves 3 units in each fixed step, far enough to tell the simulated place from the drawn one.
    void FixedUpdate() override { object->SetPosition(object->Position().XY() + Vector2(3, 0)); }
};

TEST_F(DrawTest, SteppedThingsAreDrawnBetweenTheirSteps) {
    auto* square = AddSquare({-30, 0}, RED, 2);
    square->GetObject().Add<Runner>();
    auto* motion = square->GetObject().Add<SmoothMotion>();
    // Just over one step, so the simulation goes from -30 to -27. What is drawn runs a step behind
    // and has covered a hundredth of that way.
    runtime.RunFrame(FIXED_STEP * 1.01);
    float simulated = square->GetObject().Position().x;
    EXPECT_FLOAT_EQ(simulated, -27);
    auto middle = [&] { return SmoothMotion::DrawnMatrix(square->GetObject()).origin.x; };
    EXPECT_NEAR(middle(), -30, 0.1f);
    // No further step, as 0.01 + 0.66 is still below 1. Two thirds of the way from -30 to -27 is
    // about -28.
    runtime.RunFrame(FIXED_STEP * 0.66);
    EXPECT_NEAR(middle(), -28, 0.1f);
    // RunFrame has already drawn; Draw() would run another frame.
    auto picture = painter.CaptureScreen();
    EXPECT_COLOR(picture, -28.5f, 0, RED);
    EXPECT_COLOR(picture, -26, 0, BLACK);
    // Ends the gliding, so the drawn place is the simulated one at once.
    motion->Snap();
    EXPECT_EQ(middle(), simulated);
    square->GetObject().SetPosition(Vector2(-25, 0));  // by somebody else, between the steps
    EXPECT_EQ(middle(), -25);
    square->GetObject().SetPosition(Vector2(-27, 0));
    // Shifts what is drawn and leaves the object where it is.
    motion->SetOffset({0, 20});
    EXPECT_COLOR(Draw(), -27.5f, 20, RED);
    EXPECT_EQ(square->GetObject().Position().y, 0);
}

// --- The interface ----------------------------------------------------------------------------------------

TEST_F(DrawTest, TheInterfaceIsDrawnInPixelsOverTheWorld) {
    AddSquare({0, 0}, RED, 100);
    auto rounded = BoxLook::Plain(GREEN, 10);
    rounded.borderWidth = 4;
    rounded.borderColor = BLUE;
    // Pixels count from the lower left, so a place in the picture is the pixel less 50: pixel (20,
    // 2), in the blue border, is read at (-30, -48).
    painter.onInterface.Add(camera, [&](Painter& p) {
        p.DrawBox({0, 0, 40, 40}, rounded);
        p.Push();
        // Of the box from 40 to 100, the part from 50 to 70 remains: 48 and 72 are red, 55 is
        // green.
        p.Clip({50, 0, 20, 100});
        p.DrawBox({40, 0, 60, 20}, BoxLook::Plain(GREEN));
        // Together with the first clip this leaves 50 to 60, so 55 is green and 65 is red.
        p.Clip({0, 0, 60, 100});  // narrows
        p.DrawBox({0, 20, 100, 20}, BoxLook::Plain(GREEN));
        p.Pop();
        // The box of 40 × 10 now stands upright, from 90 to 100 across and from 60 to 100 up. Pop
        // has lifted the clips, which would have hidden it.
        p.Transform({{0, 1}, {-1, 0}, {0, 0, 1}, {100, 60}});  // a quarter turn
        p.DrawBox({0, 0, 40, 10}, BoxLook::Plain(WHITE));
    });
    auto picture = Draw();
    EXPECT_COLOR(picture, -50, -50, RED);  // the corner is round
    EXPECT_COLOR(picture, -30, -48, BLUE);
    EXPECT_COLOR(picture, -30, -30, GREEN);
    EXPECT_COLOR(picture, -2, -40, RED);
    EXPECT_COLOR(picture, 5, -40, GREEN);
    EXPECT_COLOR(picture, 22, -40, RED);
    EXPECT_COLOR(picture, 5, -20, GREEN);
    EXPECT_COLOR(picture, 15, -20, RED);
    EXPECT_COLOR(picture, 45, 30, WHITE);
    EXPECT_COLOR(picture, 35, 30, RED);
}

TEST_F(DrawTest, ACoverHasARoundHole) {
    painter.onInterface.Add(
        camera, [&](Painter& p) { p.DrawCover({0, 50, 100, 50}, {50, 75}, {20, 20}, 10, 0, BLUE); });
    auto picture = Draw();
    EXPECT_COLOR(picture, 0, 25, BLACK);  // the hole
    EXPECT_COLOR(picture, 12, 25, BLUE);
    // 8 aside and 8 up would lie in a square hole, but it is over 11 from the middle and the
    // radius is 10.
    EXPECT_COLOR(picture, 8, 33, BLUE);  // a round one
}

TEST_F(DrawTest, PartsOfTheInterfaceAreNotInTheWorld) {
    AddSquare({0, 0}, BLUE, 100);
    auto* icon = AddSquare({25, 25}, RED);
    painter.SetPartOfInterface(icon->GetObject(), true);
    // Taken out of the world, the icon isn't drawn until something on the interface draws it.
    EXPECT_COLOR(Draw(), 25, 25, BLUE);
    painter.onInterface.Add(camera, [&](Painter& p) {
        p.Fade(0.5f);
        // The icon's position now counts in pixels: (25, 25) from the corner is (-25, -25) in the
        // picture. Faded by half, it mixes with the blue.
        p.DrawRenderer(*icon);
    });
    auto picture = Draw();
    EXPECT_COLOR(picture, -25, -25, Color(0.5f, 0, 0.5f));
    EXPECT_COLOR(picture, 25, 25, BLUE);
}

TEST_F(DrawTest, PicturesOfCamerasAndTheBlurredWorld) {
    AddSquare({0, 0}, RED, 100);
    // Far outside the first camera's view, so it reaches the screen through the preview alone.
    auto* target = AddSquare({1000, 0}, GREEN, 20);
    target->GetObject().SetRenderLayerInTree(RenderLayerNamed("Capture"));
    auto* preview = scene.Add()->Add<Camera>();
    // Inactive, the camera draws nothing by itself, but pictures can still be taken with it.
    preview->GetObject().SetActive(false);
    preview->GetObject().SetPosition(Vector2(1000, 0));
    preview->layers = RenderLayers::Only("Capture");
    preview->SetHalfHeight(20);
    // Leaves alpha 0 where the camera sees nothing, which the checks below rely on.
    preview->background = Color::Clear();

    // 40 units of height on 20 pixels: the square of 20 units covers 10 pixels, from 15 to 25
    // across and 5 to 15 up.
    Picture capture = painter.CaptureCamera(*preview, {40, 20});
    ASSERT_EQ(capture.pixels.size(), 40u * 20 * 4);
    auto alphaAt = [&](int x, int y) { return capture.pixels[size_t(y * 40 + x) * 4 + 3]; };
    EXPECT_EQ(alphaAt(20, 10), 255);
    EXPECT_EQ(alphaAt(2, 10), 0);  // nothing there
    EXPECT_EQ(alphaAt(20, 2), 0);

    bool blurred = false;
    painter.onInterface.Add(camera, [&](Painter& p) {
        // At 40 × 40 pixels the green square fills the middle half, and the red world shows
        // through the clear ground around it.
        p.DrawCamera(*preview, {0, 0, 40, 40});
        // Blurred red is still red, so half of blue over it gives an even mixture. The result
        // tells whether glass was drawn; with the blur switched off it is false and the world
        // stays as it was.
        blurred = p.DrawGlass({50, 50, 40, 40}, 0, {0, 0, 1, 0.5f});
    });
    auto picture = Draw();
    EXPECT_COLOR(picture, -30, -30, GREEN);
    EXPECT_COLOR(picture, -45, -45, RED);
    EXPECT_TRUE(blurred);
    EXPECT_COLOR(picture, 20, 20, Color(0.5f, 0, 0.5f));
    painter.SetBlur(false);
    EXPECT_COLOR(Draw(), 20, 20, RED);
    EXPECT_FALSE(blurred);
}

TEST_F(DrawTest, TransitionsCoverTheView) {
    AddSquare({0, 0}, RED, 100);
    auto* cover = scene.Add()->Add<TransitionOverlay>();
    EXPECT_EQ(cover->Size(), Vector2(100, 100));
    cover->color = BLUE;
    cover->part = CoverPart::CIRCLE;
    cover->holeSize = {40, 40};
    auto picture = Draw();
    EXPECT_COLOR(picture, 0, 0, RED);
    // Inside a square of 40 but more than 20 from the middle, so outside the circle.
    EXPECT_COLOR(picture, 16, 16, BLUE);
    cover->part = CoverPart::RECTANGLE;
    // Standing on its corner, the square hole reaches 28 units along the axes: (25, 0) is now
    // inside, (18, 18) outside.
    cover->holeAngle = 45;
    picture = Draw();
    EXPECT_COLOR(picture, 25, 0, RED);
    EXPECT_COLOR(picture, 18, 18, BLUE);
    // A hole without size must close altogether, its middle included.
    cover->holeSize = {0, 0};
    EXPECT_COLOR(Draw(), 0, 0, BLUE);
    cover->part = CoverPart::FULL;
    cover->opacity = 0.5f;
    // Moved by half the view, the cover leaves the left side free and mixes with the right.
    cover->offset = {50, 0};
    picture = Draw();
    EXPECT_COLOR(picture, -10, 0, RED);
    EXPECT_COLOR(picture, 10, 0, Color(0.5f, 0, 0.5f));
}

// --- Speed ------------------------------------------------------------------------------------------------

TEST_F(DrawTest, ManyThingsOfManyTexturesTakeFewCalls) {
    std::vector<std::shared_ptr<const Sprite>> atlases;
    for (int n = 0; n < 20; ++n) atlases.push_back(Sprite::Whole(std::make_shared<Texture>(64, 64)));
    for (int n = 0; n < 2000; ++n) {
        // Spreads the squares over the whole view, the same way in each run.
        auto* square = AddSquare({float(n * 37 % 100 - 50), float(n * 61 % 97 - 50)}, WHITE, 3);
        square->SetSprite(atlases[size_t(n) % 20]);
        // 20 textures and three blendings make 60 pairs, twice the calls allowed below, so a call
        // has to serve several of them.
        square->SetMaterial(DrawMaterial::Plain(Blending(n % 3)));
    }
    Draw();
    EXPECT_LE(painter.Counts().drawCalls, 30);
}

}
