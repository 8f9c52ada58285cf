/*
 * Makes object records from the chosen template or from a random part of the brush, and hands them
 * to the tree under the active parent. A click goes through Create, which tells shapes, other
 * templates and the author's own templates apart. A stroke begins with StartBrush, which resets
 * the distance that ProcessBrushMovement then adds up and spends on objects. Both ways share
 * CreateObject, CreateUserPrefabObject and the limit on how often the sound plays. No step of the
 * history is registered here.
 */
#include "src/features/editor/objects/ObjectCreation.h"

#include <cmath>

#include "engine/base/Random.h"
#include "engine/object/Runtime.h"
#include "src/client/audio/Audio.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/features/editor/objects/ShapePainter.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/level/LevelCatalogue.h"

namespace Brastel {

namespace {

// In seconds of real time, so at most about 20 sounds a second however fast a brush places
// objects.
constexpr float MIN_OBJECT_SOUND_TIME = 0.05f;
// In one frame: a brush of a level may ask for any number of objects for each unit.
constexpr int MOST_BRUSH_OBJECTS = 100;

}

// --- Choosing ---------------------------------------------------------------------------------------------

void ObjectCreation::SelectPrefab(std::shared_ptr<const RavuPrefab> prefab, bool subprefab) {
    // A chosen variant is stored under the id of its parent template, which must exist here.
    // Choosing the family later looks up that id and gets the variant back instead of the plain
    // template.
    if (subprefab) {
        preferredSubprefabs.Set(prefab->parentPrefab->id, prefab);
    } else if (const auto* preferred = preferredSubprefabs.Find(prefab->id)) {
        prefab = *preferred;
    }
    ActivePrefab = std::move(prefab);
    ActiveUserPrefab = nullptr;
    editor.ChangeMode(RavuEditorMode::CREATE, false);
}

void ObjectCreation::SelectUserPrefab(std::shared_ptr<RavuUserPrefab> userPrefab) {
    ActivePrefab = nullptr;
    ActiveUserPrefab = std::move(userPrefab);
    editor.ChangeMode(RavuEditorMode::CREATE, false);
}

void ObjectCreation::SetCurrentBrush(const RavuBrush& brush) {
    CurrentBrush = std::make_shared<RavuBrush>(brush);
}

void ObjectCreation::Forget(const RavuUserPrefab& userPrefab, std::shared_ptr<RavuUserPrefab> replacement) {
    // Compared by id and not by pointer, so another record of the same template matches as well.
    // With a null replacement nothing is left to place.
    if (ActiveUserPrefab && ActiveUserPrefab->id == userPrefab.id) ActiveUserPrefab = std::move(replacement);
}

// --- Placing ----------------------------------------------------------------------------------------------

void ObjectCreation::Create(Vector2 localPos) {
    if (ActivePrefab && IsShape(ActivePrefab->info->type)) {
        editor.shapes->CreateShape(ActivePrefab, localPos);
    } else if (ActivePrefab) {
        CreateObject(ActivePrefab, localPos, 1, 1, 0);
    } else if (ActiveUserPrefab) {
        CreateUserPrefabObject(*ActiveUserPrefab, localPos, 1, 1, 0);
    } else {
        return;
    }
    PlaySound();
}

void ObjectCreation::CreateObject(
    const std::shared_ptr<const RavuPrefab>& prefab, Vector2 localPos, float scaleX, float scaleY,
    float rotation) {
    const auto parent = editor.tree->FindActiveParent();
    // Without a parent there is nowhere to put the object, and a NaN or infinite place would end
    // up in the level's data.
    if (!parent || !localPos.IsFinite()) return;
    auto object = std::make_shared<RavuObjectData>();
    object->id = editor.tree->GetNextObjectId();
    object->prefabId = prefab->id;
    object->pos = localPos;
    object->scale = {scaleX, scaleY};
    object->rotation = rotation;
    object->layerId = parent->layer->id;
    object->parentId = parent->GroupId();
    if (IsShape(prefab->info->type)) {  // of a brush; without an outline nobody would ever see it again
        object->properties.Set(
            RavuPrefabPropertyId::PATHS,
            RavuPropertyValue::VectorLists(std::make_shared<Paths>(1, ShapePainter::GetStamp(*prefab, 1))));
    }
    editor.tree->Create(*parent, {object}, {object->id});
}

void ObjectCreation::CreateUserPrefabObject(
    const RavuUserPrefab& userPrefab, Vector2 localPos, float scaleX, float scaleY, float rotation) {
    const auto parent = editor.tree->FindActiveParent();
    if (!parent || !localPos.IsFinite()) return;
    // Checked before copying, because a template can bring groups of its own into a parent that is
    // already deep.
    if (!editor.groups->CheckDepth(*parent, userPrefab.objectDatas)) return;
    IdChanges ids;
    const ObjectDataList objects = editor.tree->CopyUserPrefab(*parent, userPrefab, ids);
    if (objects.empty()) return;
    // The root comes first in the copies. Placing it is enough, since what is below it is relative
    // to it. The template's own look is kept: a root with scale 2 and rotation 30, placed with 0.5
    // and 15, ends with scale 1 and rotation 45.
    RavuObjectData& root = *objects.front();
    root.pos = localPos;
    root.scale = root.scale * Vector2(scaleX, scaleY);
    root.rotation += rotation;
    editor.tree->Create(*parent, objects, {root.id});
}

void ObjectCreation::PlaySound() {
    const double now = GetClock().realTime;
    if (now - lastObjectSoundTime <= MIN_OBJECT_SOUND_TIME) return;
    lastObjectSoundTime = now;
    Audio::PlaySound(editor.createAudioPreset);
}

// --- Brushes ----------------------------------------------------------------------------------------------

void ObjectCreation::StartBrush(Vector2 localPos) {
    // Distance left over from the stroke before must not count for this one. The first object
    // comes at once, so a click without movement also paints.
    brushPaintAccumulatedDistance = 0;
    prevBrushPos = localPos;
    CreateWithBrush(localPos);
}

void ObjectCreation::ProcessBrushMovement(Vector2 localPos) {
    brushPaintAccumulatedDistance += (localPos - prevBrushPos).Length();
    prevBrushPos = localPos;
    const float frequency = CurrentBrush->frequency;
    if (!std::isfinite(frequency) || frequency <= 0) return;
    const float spacing = 1 / frequency;
    // With a frequency of 4 the spacing is 0.25, so a movement of 0.6 places two objects and keeps
    // 0.1 for the next call. They are scattered around the current point, not spread along the
    // way.
    for (int n = 0; brushPaintAccumulatedDistance >= spacing; ++n) {
        // The limit also ends the loop when the spacing is so small that subtracting it no longer
        // changes the float. The remaining distance is dropped, or the next call would go on with
        // the backlog.
        if (n == MOST_BRUSH_OBJECTS) {
            brushPaintAccumulatedDistance = 0;
            return;
        }
        CreateWithBrush(localPos);
        brushPaintAccumulatedDistance -= spacing;
    }
}

// On the brush's ellipse, and at its place in the cell.
Vector2 ObjectCreation::Scattered(Vector2 pos) const {
    const RavuBrush& brush = *CurrentBrush;
    if (brush.spreadX > 0 || brush.spreadY > 0) {
        // A unit vector in a random direction, stretched by the two spreads, lies on the edge of
        // the ellipse and not inside it. With spreads 2 and 1, an angle of 0 moves the place by
        // (2, 0).
        const Vector2 way = Rotated({1, 0}, Random::Float(0, 360));
        pos = pos + way * Vector2(brush.spreadX, brush.spreadY);
    }
    const Vector2 offset = editor.GetGridOffset();
    // The offset is added to find the cell and taken off again to return to the parent's space.
    // With cells of 1 starting at whole numbers, an offset of 0.3 and x = 2.9, the cell of 3.2
    // starts at 3, which is 2.7 here. LEFT, CENTER and RIGHT then give 2.7, 3.2 and 3.7.
    const Vector2 corner = EditorCanvas::GetCellCorner(EditorCanvas::GetGridPos(pos + offset)) - offset;
    const Vector2 size = Game::TILE_SIZE;
    switch (brush.gridX) {
        case HorizontalAlign::NONE:
            break;
        case HorizontalAlign::LEFT:
            pos.x = corner.x;
            break;
        case HorizontalAlign::CENTER:
            pos.x = corner.x + size.x / 2;
            break;
        case HorizontalAlign::RIGHT:
            pos.x = corner.x + size.x;
            break;
    }
    // The axes are independent, so one may snap while the other keeps its scattered value. The
    // corner is the lower left one, hence TOP adds the height and BOTTOM adds nothing.
    switch (brush.gridY) {
        case VerticalAlign::NONE:
            break;
        case VerticalAlign::TOP:
            pos.y = corner.y + size.y;
            break;
        case VerticalAlign::MIDDLE:
            pos.y = corner.y + size.y / 2;
            break;
        case VerticalAlign::BOTTOM:
            pos.y = corner.y;
            break;
    }
    return pos;
}

void ObjectCreation::CreateWithBrush(Vector2 localPos) {
    const Vector2 pos = Scattered(localPos);
    const std::shared_ptr<RavuBrushPart> part = CurrentBrush->GetRandomPart();
    if (!part) return;
    // The part's values are amounts of variation: a scale of 0.2 gives one factor from 0.8 to 1.2
    // for both axes, and a rotation of 0.5 gives -90 to 90 degrees.
    Vector2 scale = Vector2(1, 1) * Random::Float(1 - part->scale, 1 + part->scale);
    const float rotation = Random::Float(-180 * part->rotation, 180 * part->rotation);
    if (part->flipX && Random::Int(0, 2) == 1) scale.x = -scale.x;
    if (part->flipY && Random::Int(0, 2) == 1) scale.y = -scale.y;
    // CreateObject and CreateUserPrefabObject check the place but not these two, so bad numbers
    // from a brush have to stop here.
    if (!scale.IsFinite() || !std::isfinite(rotation)) return;

    // An id of 0 means not set, and a catalogue template goes before one of the level. A part
    // whose template is gone places nothing and makes no sound.
    if (part->prefabId != 0) {
        const auto* prefab = GetLevelCatalogue().ravuPrefabs.Find(part->prefabId);
        if (!prefab) return;
        CreateObject(*prefab, pos, scale.x, scale.y, rotation);
    } else {
        const auto& userPrefabs = editor.LevelData->userPrefabs;
        const auto found = std::ranges::find(userPrefabs, part->userPrefabId, &RavuUserPrefab::id);
        if (part->userPrefabId == 0 || found == userPrefabs.end()) return;
        CreateUserPrefabObject(**found, pos, scale.x, scale.y, rotation);
    }
    PlaySound();
}

}
