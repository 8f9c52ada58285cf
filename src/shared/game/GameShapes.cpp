// Objects whose geometry is made from their properties: figures, and free outlines with a border.
//
// A colour that fades recolours the mesh that is there; only a change of the figure builds it anew. Colliders
// follow the same outlines as the picture.
#include <algorithm>
#include <cmath>

#include "engine/renderers/MeshRenderer.h"
#include "src/shared/game/objects/ObjectSetup.h"
#include "src/shared/graphics/GameMeshCreator.h"
#include "src/shared/graphics/GroundRelief.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// For free outlines only: RoundedOutlines passes it on for the corners it rounds, while figures
// take their own resolution from a property.
constexpr int CORNER_SEGMENTS = 8;

// What levels from strangers may ask for at most; the editor offers far less. An outline that crosses itself
// thousands of times would take minutes to cut.
constexpr int MOST_CORNERS = 60, MOST_RESOLUTION = 256;
// It bounds both directions: TotalAngle turns 1000 into 720 and -1000 into -720.
constexpr float MOST_DEGREES = 720;

// Null when the index lies past the end, or when the renderer there is of another kind. Callers
// test the result, so an object without a picture can still get its colliders.
MeshRenderer* MeshRendererAt(const RavuObjectRef& object, size_t index) {
    return index < object.renderers.size() ? dynamic_cast<MeshRenderer*>(object.renderers[index].Get())
                                           : nullptr;
}

// Tiling and offset are read only for a pattern. With any other fill mode the mesh gets a texture
// that is switched off.
ShapeTexture TextureOf(const ObjectSetup& setup) {
    if (setup.Enum<FillMode>(FILL_MODE) != FillMode::PATTERN) return {false, {}, {}};
    return {true, setup.Vector(PATTERN_TILING), setup.Vector(PATTERN_OFFSET)};
}

// What a figure is built from. A mesh and its outline take the same numbers.
struct Figure {
    // Keeps a reference to the setup and reads sizes from it on each call, so a figure must not
    // outlive its setup. Only the placement is worked out in advance.
    explicit Figure(const ObjectSetup& setup) : setup(setup) {
        const RavuPrefab& prefab = *setup.object.prefab;
        // The scaled offset grows with the prefab, the plain one does not. Offset (1, 0), scale
        // (2, 3) and scaled offset (0.5, 0.5) give (1 + 1, 0 + 1.5) = (2, 1.5).
        place.offset =
            prefab.offset +
            Vector2(prefab.scale.x * prefab.scaledOffset.x, prefab.scale.y * prefab.scaledOffset.y);
        place.scale = prefab.scale;
        place.rotation = prefab.rotation;
    }
    float Width() const { return setup.Float(WIDTH); }
    float Height() const { return setup.Float(HEIGHT); }
    float Thickness() const { return setup.Float(THICKNESS); }
    float CornerRadius() const { return setup.Float(CORNER_RADIUS); }
    float TotalAngle() const { return std::clamp(setup.Float(TOTAL_ANGLE), -MOST_DEGREES, MOST_DEGREES); }
    float InnerRadius() const { return setup.Float(INNER_RADIUS); }
    float Offset() const { return setup.Float(OFFSET); }
    int Resolution() const { return std::min(setup.Int(RESOLUTION), MOST_RESOLUTION); }
    int Corners() const { return std::min(setup.Int(CORNERS), MOST_CORNERS); }

    const ObjectSetup& setup;
    ShapePlacement place;
};

// Each corner of a hollow shape that falls is watched beside each piece of the others. So round ones have no
// more than it takes to roll, which is few where they are small.
float UnseenOf(RavuPrefabMeshType type) {
    using enum RavuPrefabMeshType;
    // Square outlines are hollow too but keep the finer value, as do all filled shapes. The result
    // is the last argument of SetUpColliders in SetUpSprite.
    const bool isRoundAndHollow =
        type == CIRCLE_OUTLINE || type == SEMICIRCLE_OUTLINE || type == QUARTERCIRCLE_OUTLINE || type == MOON;
    return isRoundAndHollow ? 0.04f : 0.025f;
}

// Fills the mesh that is handed in, by the mesh type of the prefab. BuildOutlines has the same
// cases and must get the same numbers for each, or the collider leaves the picture. A new mesh
// type needs a case in both.
void BuildMesh(const Figure& f, Color color, const ShapeTexture& texture, Mesh& mesh) {
    using Creator = GameMeshCreator;
    const ShapePlacement& p = f.place;
    switch (f.setup.object.prefab->meshType) {
        using enum RavuPrefabMeshType;
        case SQUARE:
            return Creator::CreateSquareMesh(color, p, f.Width(), f.Height(), texture, mesh);
        case CIRCLE:
        case SEMICIRCLE:
        case QUARTERCIRCLE:
            // The creator takes half axes: width 4 and height 2 become 2 and 1. Nothing here tells
            // the three types apart; a part of a circle comes from the total angle among its
            // properties.
            return Creator::CreateCircleMesh(
                color, p, f.Width() / 2, f.Height() / 2, f.Resolution(), f.TotalAngle(), texture, mesh);
        case TRIANGLE:
            return Creator::CreateTriangleMesh(color, p, texture, mesh);
        case RIGHT_TRIANGLE:
            return Creator::CreateRightTriangleMesh(color, p, texture, mesh);
        case PENTAGON:
        case HEXAGON:
        case HEPTAGON:
        case OCTAGON:
            // The number of corners comes from the property and not from the type, so a HEXAGON
            // whose CORNERS is 5 is built with five.
            return Creator::CreateRegularPolygonMesh(color, p, f.Corners(), texture, mesh);
        case HEART:
            return Creator::CreateHeartMesh(color, p, f.Resolution(), texture, mesh);
        case MOON:
            return Creator::CreateMoonMesh(
                color, p, f.InnerRadius(), f.Offset(), f.Resolution(), texture, mesh);
        case SQUARE_OUTLINE:
            return Creator::CreateSquareOutlineMesh(
                color, p, f.Width(), f.Height(), f.Thickness(), texture, mesh);
        case CIRCLE_OUTLINE:
        case SEMICIRCLE_OUTLINE:
        case QUARTERCIRCLE_OUTLINE:
            return Creator::CreateCircleOutlineMesh(
                color, p, f.Width() / 2, f.Height() / 2, f.Resolution(), f.TotalAngle(), f.Thickness(),
                texture, mesh);
        case SLOPE:
            return Creator::CreateSlopeMesh(color, p, f.Resolution(), texture, mesh);
        case STAR:
        case STAR_4:
        case STAR_6:
            // As with the polygons, the count of points is that of the property, whichever of the
            // three types it is. The thickness property serves filled shapes here too.
            return Creator::CreateStarMesh(color, p, f.Thickness(), f.Corners(), texture, mesh);
        case CROSS:
            return Creator::CreateCrossMesh(color, p, f.Width(), f.Height(), f.Thickness(), texture, mesh);
        case RHOMBUS:
            return Creator::CreateRhombusMesh(color, p, texture, mesh);
        case DROP:
            return Creator::CreateDropMesh(color, p, f.Resolution(), texture, mesh);
        case TRAPEZOID:
            return Creator::CreateTrapezoidMesh(color, p, f.Thickness(), texture, mesh);
        case ROUNDED_SQUARE:
            return Creator::CreateRoundedSquareMesh(
                color, p, f.Width(), f.Height(), f.Resolution(), f.CornerRadius(), texture, mesh);
        case ROUNDED_SQUARE_OUTLINE:
            return Creator::CreateRoundedSquareOutlineMesh(
                color, p, f.Width(), f.Height(), f.Resolution(), f.Thickness(), f.CornerRadius(), texture,
                mesh);
        case NONE:
        case SLOPE_IN:
        case SLOPE_OUT:
            // These have no mesh of their own. Clearing takes away what an earlier type may have
            // left in the mesh.
            return mesh.Clear();
    }
}

// The closed paths of a figure for its collider: one for most types, two for the square outlines,
// none for types without a mesh.
Paths BuildOutlines(const Figure& f) {
    using Creator = GameMeshCreator;
    const ShapePlacement& p = f.place;
    Paths paths(1);
    // This reference is good only while the vector keeps its storage. The cases that resize it
    // must name paths[0] and paths[1] afresh and not use `path` afterwards.
    Path& path = paths[0];
    switch (f.setup.object.prefab->meshType) {
        using enum RavuPrefabMeshType;
        case SQUARE:
            Creator::CreateSquarePolygon(p, f.Width(), f.Height(), path);
            break;
        case CIRCLE:
        case SEMICIRCLE:
        case QUARTERCIRCLE:
            Creator::CreateCirclePolygon(
                p, f.Width() / 2, f.Height() / 2, f.Resolution(), f.TotalAngle(), path);
            break;
        case TRIANGLE:
            Creator::CreateTrianglePolygon(p, path);
            break;
        case RIGHT_TRIANGLE:
            Creator::CreateRightTrianglePolygon(p, path);
            break;
        case PENTAGON:
        case HEXAGON:
        case HEPTAGON:
        case OCTAGON:
            Creator::CreateRegularPolygonPolygon(p, f.Corners(), path);
            break;
        case HEART:
            Creator::CreateHeartPolygon(p, f.Resolution(), path);
            break;
        case MOON:
            Creator::CreateMoonPolygon(p, f.InnerRadius(), f.Offset(), f.Resolution(), path);
            break;
        case SQUARE_OUTLINE:
            // Resizing may move the first path elsewhere, so both are taken from the vector after
            // it.
            paths.resize(2);
            Creator::CreateSquareOutlinePolygon(p, f.Width(), f.Height(), f.Thickness(), paths[0], paths[1]);
            break;
        case CIRCLE_OUTLINE:
        case SEMICIRCLE_OUTLINE:
        case QUARTERCIRCLE_OUTLINE:
            // Unlike the hollow squares, a hollow round shape is written into a single path.
            Creator::CreateCircleOutlinePolygon(
                p, f.Width() / 2, f.Height() / 2, f.Resolution(), f.TotalAngle(), f.Thickness(), path);
            break;
        case SLOPE:
            Creator::CreateSlopePolygon(p, f.Resolution(), path);
            break;
        case STAR:
        case STAR_4:
        case STAR_6:
            Creator::CreateStarPolygon(p, f.Thickness(), f.Corners(), path);
            break;
        case CROSS:
            Creator::CreateCrossPolygon(p, f.Width(), f.Height(), f.Thickness(), path);
            break;
        case RHOMBUS:
            Creator::CreateRhombusPolygon(p, path);
            break;
        case DROP:
            Creator::CreateDropPolygon(p, f.Resolution(), path);
            break;
        case TRAPEZOID:
            Creator::CreateTrapezoidPolygon(p, f.Thickness(), path);
            break;
        case ROUNDED_SQUARE:
            Creator::CreateRoundedSquarePolygon(
                p, f.Width(), f.Height(), f.Resolution(), f.CornerRadius(), path);
            break;
        case ROUNDED_SQUARE_OUTLINE:
            paths.resize(2);
            Creator::CreateRoundedSquareOutlinePolygon(
                p, f.Width(), f.Height(), f.Resolution(), f.Thickness(), f.CornerRadius(), paths[0],
                paths[1]);
            break;
        case NONE:
        case SLOPE_IN:
        case SLOPE_OUT:
            // Leaves no path at all, rather than one that is empty.
            paths.clear();
            break;
    }
    return paths;
}

}

// Applies only those parts of the figure that the update names. Without a mesh renderer the
// picture is skipped, but body and colliders are still set up.
void SetUpSprite(const ObjectSetup& setup, RavuObjectUpdate update) {
    Figure figure(setup);
    if (MeshRenderer* renderer = MeshRendererAt(setup.object, 0)) {
        if (HasAny(update, RavuObjectUpdate::RENDERER)) setup.SetUpFill(*renderer);
        // Building the mesh puts the colour in as well, so a change of colour alone matters only
        // when the mesh is not built anew.
        if (HasAny(update, RavuObjectUpdate::MESH)) {
            BuildMesh(figure, setup.Color(COLOR), TextureOf(setup), renderer->GetOrMakeMesh());
        } else if (HasAny(update, RavuObjectUpdate::COLOR)) {
            renderer->GetOrMakeMesh().SetColors(setup.Color(COLOR));
        }
    }
    if (!HasAny(update, RavuObjectUpdate::PHYSICS)) return;
    setup.SetUpBody();
    // Tested first, so that no outlines are built for an object without physics, and a circle
    // collider is not given to it either.
    if (setup.Enum<PhysicsType>(PHYSICS_TYPE) == PhysicsType::NONE) {
        setup.SetUpColliders(ColliderType::NONE, 0, {});
    } else if (setup.object.prefab->meshType == RavuPrefabMeshType::CIRCLE && setup.Bool(CIRCLE_COLLIDER)) {
        // The mean of the two half axes: width 4 and height 2 give (4 + 2) / 4 = 1.5, between 2
        // and 1. Only the type CIRCLE comes here; parts of circles get polygons, as a full circle
        // would cover what they leave open.
        setup.SetUpColliders(ColliderType::CIRCLE, (figure.Width() + figure.Height()) / 4, {});
    } else {
        setup.SetUpColliders(
            ColliderType::POLYGON, 0, BuildOutlines(figure), UnseenOf(setup.object.prefab->meshType));
    }
}

// Ground in the colour of the level has its strata and its light too. They cover what lies below, so anything
// else is seen without them: gradients, patterns, glass, and what scripts recolour or fade.
static bool HasRelief(const ObjectSetup& setup) {
    // The difference is taken in all four channels, alpha included, and each is compared by its
    // absolute value below. A channel that is off by 0.0005 still counts as the level's colour,
    // one off by 0.002 does not.
    const Color color = setup.Color(COLOR), off = color - setup.game.levelData->GetTerrainColor();
    // A fade back to the old colour ends beside it by a rounding.
    constexpr float NEAR = 0.001f;
    return setup.object.prefab->info->type == RavuPrefabType::TERRAIN && color.a >= 1 - NEAR &&
           std::max({std::abs(off.r), std::abs(off.g), std::abs(off.b), std::abs(off.a)}) < NEAR &&
           setup.Enum<FillMode>(FILL_MODE) == FillMode::FLAT &&
           setup.Enum<BlendMode>(BLENDING) == BlendMode::ALPHA;
}

// Shows, hides or builds the relief on the object of the border. The renderer is added when ground
// first qualifies and is only disabled later, so it can come back. The outlines should be the
// rounded ones, which the border follows.
static void SetUpRelief(const ObjectSetup& setup, MeshRenderer& border, const Paths& outlines) {
    auto* relief = border.object->Get<GroundReliefRenderer>();
    // This has to come before the return below: it is what hides a relief whose ground no longer
    // qualifies.
    if (relief) relief->SetEnabled(HasRelief(setup));
    if (!HasRelief(setup)) return;
    if (!relief) {
        relief = border.object->Add<GroundReliefRenderer>();
        relief->SetSortingLayer(border.GetSortingLayer());
    }
    std::string_view theme = GroundTheme::NameOf(*setup.game.levelData);
    // A level without a named theme is drawn in its own colours.
    if (theme.empty()) theme = GroundTheme::OWN_COLORS;
    // Ground whose border nobody has changed has the thin edge of the levels that come with the game.
    const float thickness =
        setup.object.objectData->properties.Has(BORDER_THICKNESS) ? setup.Float(BORDER_THICKNESS) : 0;
    // Done for a relief that was there already too, so that new outlines, theme and colours reach
    // it.
    relief->Initialize(outlines, thickness, theme, setup.Color(COLOR), setup.Color(BORDER_COLOR));
}

static Paths RoundedOutlines(const ObjectSetup& setup, const Paths& outlines) {
    const float radius = setup.Float(CORNER_RADIUS);
    // Written as a negation so that NaN also leaves the outlines as they are, just like zero and
    // negative radii.
    if (!(radius > 0)) return outlines;
    return GameMeshCreator::RoundCorners(outlines, radius, CORNER_SEGMENTS, setup.Bool(ROUND_REFLEX_ANGLES));
}

// Renderer 0 is the fill and renderer 1 the border; the picture is touched only if both are there.
// Mesh and colliders share outlines that are fetched once. Physics comes last and does not depend
// on the renderers.
void SetUpShape(const ObjectSetup& setup, RavuObjectUpdate update) {
    MeshRenderer* fill = MeshRendererAt(setup.object, 0);
    MeshRenderer* border = MeshRendererAt(setup.object, 1);
    Paths outlines, rounded;
    // A change of colour alone skips this, as it is frequent in fades and needs no geometry. Both
    // lists then stay empty, and whoever needs outlines in that case has to fetch them.
    if (HasAny(update, RavuObjectUpdate::MESH | RavuObjectUpdate::PHYSICS)) {
        outlines = setup.Outlines();
        rounded = RoundedOutlines(setup, outlines);
    }
    if (fill && border) {
        if (HasAny(update, RavuObjectUpdate::RENDERER)) {
            setup.SetUpFill(*fill);
            setup.SetUpBorder(*border);
        }
        if (HasAny(update, RavuObjectUpdate::MESH)) {
            // Fill and border are made in one call from the same rounded paths, so their edges
            // meet.
            GameMeshCreator::CreateMeshesFromPaths(
                rounded, setup.Color(COLOR), setup.Color(BORDER_COLOR), {}, setup.Float(BORDER_THICKNESS),
                TextureOf(setup), fill->GetOrMakeMesh(), border->GetOrMakeMesh());
            SetUpRelief(setup, *border, rounded);
        } else if (HasAny(update, RavuObjectUpdate::COLOR)) {
            fill->GetOrMakeMesh().SetColors(setup.Color(COLOR));
            border->GetOrMakeMesh().SetColors(setup.Color(BORDER_COLOR));
            auto* relief = border->object->Get<GroundReliefRenderer>();
            // No relief counts as one that is not seen.
            const bool isSeen = relief && relief->IsEnabled();
            // Recolouring can make ground gain or lose its relief. When a script fades ground away
            // from the level's colour, the relief is seen but no longer due, and SetUpRelief hides
            // it. When the colour returns, it is built again.
            if (isSeen != HasRelief(setup)) {
                // The outlines are made here because `rounded` is empty when only the colour has
                // changed.
                SetUpRelief(setup, *border, RoundedOutlines(setup, setup.Outlines()));
            } else if (isSeen) {
                // The fill needs no update: a relief that stays has a fill within 0.001 of the
                // level's colour. Only the border may have changed.
                relief->SetEdge(setup.Color(BORDER_COLOR));
            }
        }
    }
    if (!HasAny(update, RavuObjectUpdate::PHYSICS)) return;
    setup.SetUpBody();
    bool isZone = setup.object.prefab->info->type == RavuPrefabType::FLOATING_ZONE;
    // A floating zone gets a filled polygon, other shapes only their edges. Rounded corners are
    // for the eye unless ROUND_COLLIDER is set; otherwise the collider keeps the sharp outline.
    setup.SetUpColliders(
        isZone ? ColliderType::POLYGON : ColliderType::EDGE, 0,
        setup.Bool(ROUND_COLLIDER) ? rounded : outlines);
}

}
