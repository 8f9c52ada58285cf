/*
 * Makes templates out of selected objects and puts them in the place of others. A template is a
 * tree of records, root first, with numbers of its own instead of level ids; in the level the root
 * of an instance carries userPrefabId, and the objects that came from the template carry their
 * number in userPrefabObjectId. CreateUserPrefabInternal hands out the numbers, Link writes them
 * to the source, and FindOwnObjects reads them back so that ReplaceUserPrefab can pass the former
 * ids on to the new copies. Changes to objects are gathered for the history first and closed by
 * one RegisterChange.
 */
#include "src/features/editor/objects/UserTemplates.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "src/features/editor/CaptureController.h"
#include "src/features/editor/objects/EditorHistory.h"
#include "src/features/editor/objects/ObjectCreation.h"
#include "src/features/editor/objects/ObjectGroups.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/level/ObjectLinks.h"

namespace Brastel {

// --- Pictures ---------------------------------------------------------------------------------------------

std::shared_ptr<const Sprite> UserTemplates::GetUserPrefabSprite(const RavuUserPrefab& userPrefab) {
    // The key is the id alone, so whoever replaces or deletes a template has to remove its sprite,
    // or the old picture goes on being found.
    const std::string name = std::to_string(userPrefab.id);
    if (auto known = UserPrefabSpriteCache.Find(name)) return known;
    try {
        // Levels come from strangers: nothing larger is unpacked.
        const Picture picture = DecodePicture(
            userPrefab.thumbnail, std::max(USER_PREFAB_SPRITE_WIDTH, USER_PREFAB_SPRITE_HEIGHT));
        return UserPrefabSpriteCache.SetSprite(name, std::make_shared<Texture>(picture));
    } catch (...) {
        Log::Warning("the picture of template " + name + " can't be read: " + Log::CurrentException());
        // The substitute is stored too, so a broken picture isn't decoded and reported anew at
        // each call while it is there.
        return UserPrefabSpriteCache.SetSprite(name, Texture::Missing());
    }
}

Bytes UserTemplates::TakePicture() const {
    // Shows the selection, not a given object: CreateUserPrefabInternal counts on FindSource
    // having checked that its root is all that is selected.
    std::vector<Object*> shown;
    for (int32_t id : editor.selection->Selection) {
        if (const RavuObjectRef* running = editor.tree->FindRunning(id)) {
            shown.push_back(running->transform.Get());
        }
    }
    // The tint of the selection would otherwise be in the picture.
    editor.selection->ShowTint(false);
    Bytes picture =
        CaptureController::Instance().Capture(shown, USER_PREFAB_SPRITE_WIDTH, USER_PREFAB_SPRITE_HEIGHT, 0);
    editor.selection->ShowTint(true);
    return picture;
}

// --- Making them ------------------------------------------------------------------------------------------

// An instance without the other ones that were put into it.
ObjectDataList UserTemplates::CollectInstance(int32_t rootId) const {
    ObjectDataList instance;
    OrderedSet<int32_t> strangers;
    for (const auto& object : editor.tree->Collect(rootId)) {
        // Works only if parents come before their children, as a child is recognised by its
        // parent. With root 5, an instance 6 in it, 7 in 6 and a plain 8 in 5, the result is 5 and
        // 8. The root has a userPrefabId itself and is exempt.
        const bool isStranger = object->userPrefabId != 0 || strangers.Has(object->parentId);
        if (isStranger && object->id != rootId) {
            strangers.Add(object->id);
        } else {
            instance.push_back(object);
        }
    }
    return instance;
}

// What an instance has of its template, by the numbers there: the object that came from it, whose id is lower
// than those of its copies.
IdChanges UserTemplates::FindOwnObjects(int32_t rootId) const {
    IdChanges own;
    for (const auto& object : CollectInstance(rootId)) {
        const int32_t number = object->userPrefabObjectId;
        // 0 marks an object that didn't come from the template. If 12 and 20 both carry number 3,
        // the entry is 3 to 12.
        if (number != 0) own.Set(number, std::min(own.GetOr(number, object->id), object->id));
    }
    return own;
}

// The root gets the number 1, what is below it those that follow. Numbers that lead out of the template are
// left out, so that its links say whom they mean. What was in the former template keeps its number, by which
// the other instances know it, and nobody takes that of another.
std::shared_ptr<RavuUserPrefab> UserTemplates::CreateUserPrefabInternal(
    const RavuObjectData& root, const RavuUserPrefab* former) {
    auto userPrefab = std::make_shared<RavuUserPrefab>();
    // A record brings its id along when it is made, so another is made until the id is usable: 0
    // means no template in userPrefabId, and one in use would mix up two templates.
    while (userPrefab->id == 0 || FindUserPrefab(userPrefab->id))
        userPrefab = std::make_shared<RavuUserPrefab>();
    userPrefab->thumbnail = TakePicture();
    const ObjectDataList sources = editor.tree->Collect(root.id);
    userPrefab->objectDatas = sources;  // copies

    OrderedSet<int32_t> taken;
    // Changes nothing, as each id is returned as it came; it only marks the linked ids as taken.
    // If something links to an object 3 outside, the numbers run 1, 2, 4, and the link can't be
    // mistaken for one to a part of the template.
    ChangeLinks(userPrefab->objectDatas, [&](int32_t id) { return taken.Add(id), id; });
    IdChanges numbers;
    const auto keep = [&](int32_t objectId, int32_t number) {
        // An object keeps the first number it gets, and a number goes to one object only; a
        // refused call leaves the object without one.
        if (!numbers.Has(objectId) && taken.Add(number)) numbers.Set(objectId, number);
    };
    // The roots correspond even if the source was never an instance of the former template.
    if (former && !former->objectDatas.empty()) keep(root.id, former->objectDatas.front()->id);
    // Numbers of another template would be meaningless here.
    if (former && root.userPrefabId == former->id) {
        for (const auto& [number, objectId] : FindOwnObjects(root.id)) keep(objectId, number);
    }
    // Has to follow the calls above, which would find their numbers taken. It also blocks those of
    // objects that are gone: if the former had 1, 2, 3 and 3 was deleted, a new object gets 4.
    if (former) {
        for (const auto& object : former->objectDatas) taken.Add(object->id);
    }
    int32_t next = 1;
    for (const auto& object : userPrefab->objectDatas) {
        while (!numbers.Has(object->id)) keep(object->id, next++);
        object->id = numbers.At(object->id);
        // Layer and template link are matters of the level; instances inside become plain parts of
        // this template.
        object->layerId = object->userPrefabId = 0;
    }
    // A second pass, because childrenIds and links may point to objects further on, and all
    // numbers must be known first. The parent of the root lies outside and becomes 0; other ids
    // from outside stay as they are.
    for (const auto& object : userPrefab->objectDatas) {
        object->parentId = numbers.GetOr(object->parentId, 0);
        for (int32_t& id : object->childrenIds) id = numbers.GetOr(id, id);
        ObjectTree::ReplaceIdsInProperties(*object, numbers);
    }
    return userPrefab;
}

const std::shared_ptr<RavuUserPrefab>* UserTemplates::FindUserPrefab(int32_t id) const {
    // The result points into the level's list and holds only until that list changes.
    const auto& userPrefabs = editor.LevelData->userPrefabs;
    const auto found = std::ranges::find(userPrefabs, id, &RavuUserPrefab::id);
    return found == userPrefabs.end() ? nullptr : &*found;
}

// The one object that is selected.
std::shared_ptr<RavuObjectData> UserTemplates::FindSource() const {
    const OrderedSet<int32_t>& selection = editor.selection->Selection;
    return selection.Count() == 1 ? editor.tree->Find(*selection.begin()) : nullptr;
}

void UserTemplates::CreateUserPrefab() {
    const auto source = FindSource();
    if (!source || !editor.MayEdit()) return;
    const auto userPrefab = CreateUserPrefabInternal(*source, nullptr);
    editor.LevelData->userPrefabs.push_back(userPrefab);
    // Makes the source the first instance of its own template.
    Link(*source, *userPrefab);
    editor.RegisterChange("editor_change_edit_object_properties", true);
}

void UserTemplates::CreateAndReplaceUserPrefab(std::shared_ptr<RavuUserPrefab> userPrefabToReplace) {
    const auto source = FindSource();
    if (!source || !editor.MayEdit()) return;
    const int32_t id = userPrefabToReplace->id;
    auto& userPrefabs = editor.LevelData->userPrefabs;
    const auto old = std::ranges::find(userPrefabs, id, &RavuUserPrefab::id);
    if (old == userPrefabs.end()) return;  // deleted meanwhile
    const auto userPrefab = CreateUserPrefabInternal(*source, old->get());
    // The id that was just made gives way to the old one, by which the instances refer to their
    // template.
    userPrefab->id = id;
    *old = userPrefab;
    UserPrefabSpriteCache.RemoveSprite(std::to_string(id));
    editor.creation->Forget(*userPrefab, userPrefab);
    // Read before Link overwrites the old numbers.
    const IdChanges own = source->userPrefabId == id ? FindOwnObjects(source->id) : IdChanges();
    Link(*source, *userPrefab);
    IdChanges newNumbers;  // of those whose own one now leads out of the template
    for (const auto& [number, objectId] : own) {
        // From old number to new: if the object with number 4 is now 6, the 4 in the other
        // instances is treated as 6 below.
        newNumbers.Set(number, editor.tree->Find(objectId)->userPrefabObjectId);
    }

    // Listed first, since replacing deletes and creates objects in the map that this loop walks
    // through. The source is among them since Link.
    std::vector<int32_t> instances;
    for (const auto& [objectId, object] : editor.LevelData->objects) {
        if (object->userPrefabId == id) instances.push_back(objectId);
    }
    ReplaceUserPrefab(instances, *userPrefab, newNumbers);
    Finish();
}

void UserTemplates::DeleteUserPrefab(const RavuUserPrefab& userPrefab) {
    // Copied because the reference may belong to the entry that is erased below.
    const int32_t id = userPrefab.id;
    editor.creation->Forget(userPrefab, nullptr);
    std::erase_if(editor.LevelData->userPrefabs, [&](const auto& other) { return other->id == id; });
    UserPrefabSpriteCache.RemoveSprite(std::to_string(id));
    editor.SaveLevel(true);
    editor.UpdateUI();
}

// --- Links ------------------------------------------------------------------------------------------------

void UserTemplates::SetLink(RavuObjectData& object, int32_t userPrefabId, int32_t userPrefabObjectId) {
    // Both states are copies, so later edits of the object don't reach into the history.
    const auto before = std::make_shared<RavuObjectData>(object);
    object.userPrefabId = userPrefabId;
    object.userPrefabObjectId = userPrefabObjectId;
    editor.AddChange(
        EditObjectEditorHistoryChange{object.id, before, std::make_shared<RavuObjectData>(object)});
}

// To the template that was just made from it.
void UserTemplates::Link(const RavuObjectData& root, const RavuUserPrefab& userPrefab) {
    // Pairs by position: nothing may be added, removed or moved in the tree since the template was
    // made from it.
    const ObjectDataList objects = editor.tree->Collect(root.id);
    for (size_t n = 0; n < objects.size(); ++n) {
        // Only the root names the template. An id left on an object inside would make
        // CollectInstance treat it as a foreign instance and skip it.
        SetLink(*objects[n], n == 0 ? userPrefab.id : 0, userPrefab.objectDatas[n]->id);
    }
}

void UserTemplates::UnlinkUserPrefab() {
    if (!editor.MayEdit()) return;
    for (int32_t id : editor.selection->Selection) {
        const auto root = editor.tree->Find(id);
        if (!root || root->userPrefabId == 0) continue;
        // Instances inside this one keep their own links.
        for (const auto& object : CollectInstance(id)) SetLink(*object, 0, 0);
    }
    if (editor.HistoryHasChanges()) editor.RegisterChange("editor_change_edit_object_properties", true);
}

// --- Instances --------------------------------------------------------------------------------------------

void UserTemplates::ApplyUserPrefab(const RavuUserPrefab& userPrefab) {
    const OrderedSet<int32_t>& selection = editor.selection->Selection;
    if (selection.IsEmpty() || !editor.MayEdit()) return;
    // Handed over as a copy, because the selection changes while the objects are replaced.
    ReplaceUserPrefab({selection.begin(), selection.end()}, userPrefab);
    Finish();
}

void UserTemplates::Finish() {
    // Goes in before the check for changes, so that it is registered together with them.
    if (!(editor.selection->Selection == editor.selection->PrevSelection())) editor.AddSelectionChange();
    if (editor.HistoryHasChanges()) editor.RegisterChange("editor_change_edit_object_properties", true);
    editor.selection->UpdateSelection();
}

void UserTemplates::ReplaceUserPrefab(
    const std::vector<int32_t>& objectIds, const RavuUserPrefab& userPrefab, const IdChanges& newNumbers) {
    if (!ObjectTree::IsTree(userPrefab.objectDatas)) return;
    for (int32_t id : objectIds) {
        const auto target = editor.tree->Find(id);  // gone with the one around it
        const auto parent = target ? editor.tree->ParentOf(*target) : std::nullopt;
        // An object whose parent isn't found, or where the template would nest too deep, is left
        // as it is.
        if (!parent || !editor.groups->CheckDepth(*parent, userPrefab.objectDatas)) continue;
        // By the numbers in the template. Those of another one say nothing here.
        IdChanges formerIds, ids;
        // The new root takes over the id of the old one even if that came from another template;
        // an object without a template gets no entry.
        if (target->userPrefabId != 0) formerIds.Set(userPrefab.objectDatas.front()->id, id);
        if (target->userPrefabId == userPrefab.id) {
            for (const auto& [number, objectId] : FindOwnObjects(id)) {
                // A number without an entry in newNumbers still means the same object, so it
                // stands for itself.
                formerIds.Add(newNumbers.GetOr(number, number), objectId);
            }
        }
        // Deleted before the copy is made, so that the former ids are free again. The record
        // itself lives on in target, from which place, scale and rotation are read below.
        editor.tree->Delete({id});
        const ObjectDataList objects = editor.tree->CopyUserPrefab(*parent, userPrefab, ids, formerIds);
        RavuObjectData& root = *objects.front();
        root.pos = target->pos;
        root.scale = target->scale;
        root.rotation = target->rotation;
        editor.tree->Create(*parent, objects, {root.id});
        OrderedSet<int32_t>& selection = editor.selection->Selection;
        // The new root is selected only if the old one was.
        if (selection.Remove(id)) selection.Add(root.id);
    }
}

}
