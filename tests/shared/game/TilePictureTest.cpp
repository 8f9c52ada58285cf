// What is seen of a level of tiles where its cells alone would leave holes.
#include <gtest/gtest.h>

#include "engine/draw/Geometry.h"
#include "engine/renderers/TileMap.h"
#include "src/shared/graphics/BackWall.h"
#include "src/shared/graphics/TileGround.h"
#include "tests/shared/game/Course.h"

namespace Brastel {

namespace {

// Checks which places a level's ground, air and back walls cover, by asking their geometry instead
// of drawing pictures. Covers builds the triangles of a renderer and looks for one that holds the
// place: the place must lie on the same side of its three edges, whichever way round the corners
// go. Levels are drawn as rows of text, with the last row at height 0 and a cell n reaching from n
// to n + 1. The tests ask about places off the cell borders, as a place exactly on an edge is
// counted differently for the two windings.
bool Covers(const Renderer& renderer, Vector2 place) {
    Geometry geometry;
    renderer.Build(geometry);
    for (size_t n = 0; n < geometry.indices.size(); n += 3) {
        // The remainder wraps the index, so the third edge runs from the last corner back to the
        // first.
        const auto corner = [&](size_t index) {
            const Vertex& vertex = geometry.vertices[geometry.indices[n + index % 3]];
            return Vector2(vertex.x, vertex.y);
        };
        int left = 0;
        for (size_t index : {0, 1, 2})
            left += Cross(corner(index + 1) - corner(index), place - corner(index)) > 0;
        // 3 means left of each edge and 0 left of none, which is inside for either winding. 1 and
        // 2 are outside.
        if (left % 3 == 0) return true;
    }
    return false;
}

}

// The first place is in the upper right half of the slope at (5, 1), which has air above and
// beside it, and the second in the open half of the ice slope at (12, 1). The last is in the slope
// at (4, 2), which has air beside it but none above, so the air must not climb there.
TEST(TilePicture, FloatingAirReachesTheSlopesAroundIt) {
    const Course course(
        {"C    ~~~~~~~~    ",   //
         "####\\~~~~~~~~/###",  //
         "#####\\~~~~~~>####",  //
         "#################"});
    const auto& air = *course.game->floatingZoneTilemap->object->Get<TileGround>();
    EXPECT_TRUE(Covers(air, {5.75f, 1.75f}));
    EXPECT_TRUE(Covers(air, {12.25f, 1.75f})) << "on ice";
    EXPECT_FALSE(Covers(air, {12.75f, 1.25f})) << "in the slope";
    EXPECT_FALSE(Covers(air, {4.75f, 2.75f})) << "beside its surface";
}

// The lower room has the heights 1 to 4, the shaft 5 to 14 and the upper room 15 to 18. The three
// places lie one above the other, one in each part.
TEST(TilePicture, AShaftBetweenTwoRoomsHasItsWall) {
    constexpr const char *ROCK = "##############", *ROOM = "#            #", *SHAFT = "#   ##########";
    const Course course({ROCK,  ROCK,  ROCK,  ROOM,  ROOM,  ROOM,  ROOM,
                         SHAFT, SHAFT, SHAFT, SHAFT, SHAFT, SHAFT, SHAFT,
                         SHAFT, SHAFT, SHAFT, ROOM,  ROOM,  ROOM,  "#C           #",
                         ROCK});
    const auto& wall = *course.game->terrainTilemap->object->Get<BackWall>();
    for (float y : {2.4f, 10.4f, 17.4f}) EXPECT_TRUE(Covers(wall, {2.4f, y})) << y;
}

// The niche is three cells wide and one high, at height 3 above the room. The place at x 20 also
// has rock over it, but is open to both sides, so a roof alone doesn't make a wall behind it.
TEST(TilePicture, ANicheInTheCeilingOfARoomHasItsWall) {
    const Course course(
        {"################         ",  //
         "################         ",  //
         "################   ###   ",  //
         "######   #######   ###   ",  //
         "###          ###   ###   ",  //
         "###C         ###         ",  //
         "#########################"});
    const auto& wall = *course.game->terrainTilemap->object->Get<BackWall>();
    EXPECT_TRUE(Covers(wall, {7.4f, 2.7f}));
    EXPECT_TRUE(Covers(wall, {7.4f, 3.7f})) << "the niche";
    EXPECT_FALSE(Covers(wall, {20.4f, 1.7f})) << "under a rock in the open";
}

// Looks beyond the drawn rows and columns. The levels have at most 4 rows, so heights 5 and 6 are
// above them, and x 9.5 is past the right end of those that are 6 wide.
TEST(TilePicture, OnlyARoofGoesOnUpwardsAndOnlyAWallToTheSide) {
    const auto isCovered = [](const Course& course, Vector2 place) {
        return Covers(*course.game->terrainTilemap->object->Get<TileGround>(), place);
    };
    {
        const Course plain({"C     ", "######"});
        EXPECT_FALSE(isCovered(plain, {2.5f, 5}));
        EXPECT_FALSE(isCovered(plain, {9.5f, 0.4f})) << "whoever steps there falls";
    }
    {
        const Course hall({"   #########   ", "###############", "#C           F#", "###############"});
        EXPECT_TRUE(isCovered(hall, {7.5f, 6})) << "nothing lies in its middle";
    }
    const Course cave({"  tT  ", "######", "#C   #", "######"});
    EXPECT_TRUE(isCovered(cave, {2.5f, 5})) << "texts and areas stand on nothing";
    EXPECT_TRUE(isCovered(cave, {9.5f, 0.4f}));
}

// Whoever draws a first level sees in its test what the editor shows.
TEST(TilePicture, WhatAnythingStandsOnIsNoRoof) {
    // The same place serves for each level: column 8 has rock in all of them, and none has more
    // than 6 rows, so the place is above the level. If the rock counted as a roof, it would go on
    // upwards and cover it.
    const auto expectSky = [](const Course& course, std::string_view which) {
        const auto& ground = *course.game->terrainTilemap->object->Get<TileGround>();
        EXPECT_FALSE(Covers(ground, {8.5f, 6.5f})) << which;
    };
    expectSky(Course({"    C      F ", "#############", "    ###      ", "    ###      "}), "a plain");
    expectSky(
        Course({"    #########", " C           ", "###          ", "###          "}), "nothing on it yet");
    expectSky(
        Course({" C         ^ ", "#############", "             ", " F           ", "#############"}),
        "two floors");
    expectSky(
        Course({"   ##########", " C ##########", "###  ^      #", "#############"}),
        "a hill that is climbed from outside");
    expectSky(
        Course(
            {"###    ######   ###",  //
             "###    ######   ###",  //
             "###    ######   ###",  //
             "#      ######   ###",  //
             "# C  B ###### F ###",  //
             "###################"}),
        "a hill over which a bumper throws");
    expectSky(
        Course(
            {"    ############    ",  //
             "### ############ ###",  //
             "#C  ############  F#",  //
             "####################"}),
        "a hill between two shelters");
}

}
