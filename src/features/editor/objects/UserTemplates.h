// Templates that authors make from objects of the level. What is placed from one stays linked to it: when the
// template is made anew, all of these objects follow.
//
// The list of templates isn't part of the history, the objects and their links are.
#pragma once

#include <memory>
#include <vector>

#include "src/client/ui/images/SpriteCache.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/shared/level/LevelData.h"

namespace Brastel {

class RavuEditorScreen;

class UserTemplates {
public:
    static constexpr int USER_PREFAB_SPRITE_WIDTH = 100, USER_PREFAB_SPRITE_HEIGHT = 100;

    explicit UserTemplates(RavuEditorScreen& editor) : editor(editor) {}

    // Its picture, or a placeholder when that can't be read.
    std::shared_ptr<const Sprite> GetUserPrefabSprite(const RavuUserPrefab& userPrefab);

    // From the one object that is selected; with another selection nothing happens.
    void CreateUserPrefab();
    void CreateAndReplaceUserPrefab(std::shared_ptr<RavuUserPrefab> userPrefabToReplace);
    void UnlinkUserPrefab();                                 // the selected objects
    void ApplyUserPrefab(const RavuUserPrefab& userPrefab);  // in place of each selected object
    void DeleteUserPrefab(const RavuUserPrefab& userPrefab);

    // `newNumbers`: of what has another one in the template than in the one from which the objects come.
    void ReplaceUserPrefab(
        const std::vector<int32_t>& objectIds, const RavuUserPrefab& userPrefab,
        const IdChanges& newNumbers = {});

    void ForgetPictures() { UserPrefabSpriteCache.Clear(); }

private:
    std::shared_ptr<RavuUserPrefab> CreateUserPrefabInternal(
        const RavuObjectData& root, const RavuUserPrefab* former);
    ObjectDataList CollectInstance(int32_t rootId) const;
    IdChanges FindOwnObjects(int32_t rootId) const;
    const std::shared_ptr<RavuUserPrefab>* FindUserPrefab(int32_t id) const;
    std::shared_ptr<RavuObjectData> FindSource() const;
    Bytes TakePicture() const;
    void SetLink(RavuObjectData& object, int32_t userPrefabId, int32_t userPrefabObjectId);
    void Link(const RavuObjectData& root, const RavuUserPrefab& userPrefab);
    void Finish();

    RavuEditorScreen& editor;
    SpriteCache UserPrefabSpriteCache;  // by id
};

}
