// What places new objects: templates of the catalogue, the author's own ones, and brushes, which scatter
// objects along a stroke.
//
// Places are those of the active parent: the entered group, else the active layer. Each object becomes a
// record of the step that is under way; whoever ends the stroke registers it.
#pragma once

#include <memory>

#include "engine/base/Vector.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/level/objects/RavuBrush.h"
#include "src/shared/level/objects/RavuUserPrefab.h"

namespace Brastel {

class RavuEditorScreen;
struct RavuPrefab;

class ObjectCreation {
public:
    explicit ObjectCreation(RavuEditorScreen& editor) : editor(editor) {}

    // What CREATE mode places: one of them or neither.
    std::shared_ptr<const RavuPrefab> ActivePrefab;
    std::shared_ptr<RavuUserPrefab> ActiveUserPrefab;
    // That of BRUSH mode. The panel changes it directly; the level's own brushes are copies.
    std::shared_ptr<RavuBrush> CurrentBrush = std::make_shared<RavuBrush>();

    // `subprefab`: the author has chosen a variant, which stands for its family from then on.
    void SelectPrefab(std::shared_ptr<const RavuPrefab> prefab, bool subprefab);
    void SelectUserPrefab(std::shared_ptr<RavuUserPrefab> userPrefab);
    void SetCurrentBrush(const RavuBrush& brush);  // a copy of it
    void Forget(const RavuUserPrefab& userPrefab, std::shared_ptr<RavuUserPrefab> replacement);

    void Create(Vector2 localPos);
    void CreateObject(
        const std::shared_ptr<const RavuPrefab>& prefab, Vector2 localPos, float scaleX, float scaleY,
        float rotation);
    void CreateUserPrefabObject(
        const RavuUserPrefab& userPrefab, Vector2 localPos, float scaleX, float scaleY, float rotation);

    void StartBrush(Vector2 localPos);
    void ProcessBrushMovement(Vector2 localPos);
    void CreateWithBrush(Vector2 localPos);

    void PlaySound();  // a few a second at most

private:
    Vector2 Scattered(Vector2 localPos) const;

    RavuEditorScreen& editor;
    OrderedMap<int32_t, std::shared_ptr<const RavuPrefab>> preferredSubprefabs;  // by the id of the family
    float brushPaintAccumulatedDistance = 0;
    Vector2 prevBrushPos;
    double lastObjectSoundTime = -1;
};

}
