// How fast this device makes and draws many objects, in the ways in which the game can draw them.
//
//     brastel -trial performance        to step through the trials and look around
//     brastel -trial performance -all   does all of them, prints what it measured, and quits
//
// The time to set up is that of making the objects. What drawing costs shows in the time of a frame.
#pragma once

#include "engine/widgets/Label.h"
#include "src/features/debug/trials/CameraMovementHandler.h"

namespace Brastel {

DESCRIBED_ENUM(
    PerformanceTestType, SPRITE_1, SPRITE_1000, SPRITE_100000, SPRITE_SHAPES_100000, SPRITE_ENTITIES_100000,
    GRID_RANDOM, GRID_ORDERED, GRID_RANDOM_SHAPES, GRID_ORDERED_SHAPES, GRID_ORDERED_SUB_GAME_OBJECT,
    GRID_ORDERED_NEW_SHADER, GRID_ORDERED_NEW_SHADER_Z_POS, GRID_ORDERED_MESH, GRID_ORDERED_MESH_Z_POS,
    GRID_SHUFFLE_ORDERED_MESH, GRID_SHUFFLE_ORDERED_MESH_Z_POS)

// How the objects of a grid lie over each other: by their order in the layer, or by their depth.
enum class PerformanceTestSortType { NONE, ORDER_IN_LAYER, Z_POS };

class PerformanceTestController final : public Component {
public:
    void OnClickPrev() { Step(-1); }
    void OnClickNext() { Step(1); }
    void OnClickUpdate() { UpdateTest(); }
    void OnClickClear();

    void UpdateTest();  // sets up the chosen trial
    void ClearTest();

    void OnStart() override;

private:
    DESCRIBED_PRIVATELY(PerformanceTestController)
    using Make = std::function<Object*()>;

    void Step(int by);
    void ReadyForUpdate();
    std::string Title() const;
    Routine RunAll();
    Routine MeasureFrames();

    void SetUp(PerformanceTestType test);
    void Scatter(int count, const Make& make);
    void Arrange(PerformanceTestSortType sortType, bool isShuffled, const Make& make);
    Object* Copy(const Ref<Object>& source);
    Object* MakeSprite(const Ref<Object>& source);  // with a picture and a colour by chance
    Object* MakeShape();
    Object* MakeSpriteEntity();
    Object* MakeMesh();

    Ref<Object> parentTransform;
    Ref<Object> spriteSource, subObjectSource, newShaderSource, spriteEntitySource, meshSource;
    Ref<Object> squareShapeSource, circleShapeSource, triangleShapeSource;
    Ref<Label> titleLabel, timeLabel;
    Ref<Object> updateButton;
    Ref<CameraMovementHandler> cameraMovementHandler;
    int32_t largeAmount = 100000;
    PerformanceTestType type{};

    std::vector<Ref<Object>> objects;
};
DESCRIBE(
    PerformanceTestController, parentTransform, spriteSource, subObjectSource, newShaderSource,
    spriteEntitySource, meshSource, squareShapeSource, circleShapeSource, triangleShapeSource, titleLabel,
    timeLabel, updateButton, cameraMovementHandler, largeAmount, type, OnClickPrev, OnClickNext,
    OnClickUpdate, OnClickClear)

}
