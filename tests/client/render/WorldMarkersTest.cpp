// What stands in the world and what lies above it, as the camera zooms.
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/draw/Geometry.h"
#include "src/client/render/entities/ArrowStream.h"
#include "src/client/ui/CanvasUtils.h"
#include "src/client/ui/ConstantScale.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

// The camera is in the same scene as the canvas, and each test sets its height to zoom.
struct WorldMarkersTest : InterfaceFixture {
    Camera* camera = canvas->object->GetScene().Add("camera")->Add<Camera>();
};

TEST_F(WorldMarkersTest, KeepTheirSizeOnTheScreen) {
    Object* marker = canvas->object->GetScene().Add("marker");
    marker->SetLocalScale(Vector2(2, 3));
    auto* constantScale = marker->Add<ConstantScale>();
    constantScale->cameraRef = camera;
    camera->SetHalfHeight(10);
    Frame();
    // The scale grows with the height of the view: at a half height of 5 it is the marker's own,
    // at 10 it is twice that.
    EXPECT_EQ(marker->LocalScale().XY(), Vector2(4, 6));
    // The copy is made while the marker is enlarged to (4, 6). It must still come out at (2, 3),
    // so it may not take the enlarged scale for its own.
    Object* copy = marker->Clone(*marker->Parent());
    camera->SetHalfHeight(5);
    Frame();
    EXPECT_EQ(marker->LocalScale().XY(), Vector2(2, 3));
    EXPECT_EQ(copy->LocalScale().XY(), Vector2(2, 3));
}

TEST_F(WorldMarkersTest, HaveAPlaceOnTheCanvas) {
    camera->object->SetPosition(Vector2(100, 0));
    camera->SetHalfHeight(36);
    auto place = [&](Vector2 position) {
        return CanvasUtils::WorldToCanvas(*Rectangle::Of(*canvas->object), position, *camera);
    };
    EXPECT_EQ(place({100, 0}), Vector2(0, 0));
    // Half the view is 36 units and 360 on the canvas, so one unit is 10: ten units right of the
    // camera give 100.
    EXPECT_NEAR(place({110, -36}).x, 100, 0.01f);
    EXPECT_NEAR(place({110, -36}).y, -360, 0.01f);
}

TEST_F(WorldMarkersTest, AnEndlessBeamHasItsArrowsNearItsFoot) {
    auto fan = Content::Current().Get<Template>("prefabs/objects/fan");
    auto* arrows = fan->Instantiate(canvas->object->GetScene().Root())->GetInTree<ArrowStream>(true);
    arrows->SetLength(1e9f);
    Geometry geometry;
    arrows->Build(geometry);
    EXPECT_GT(geometry.vertices.size(), 0u);
    // An arrow has four corners, and their number is capped however long the beam is.
    EXPECT_LE(geometry.vertices.size(), 4 * size_t(ArrowStream::MOST_ARROWS));
}

}
