// What restructures the selection: groups, deletion, the order of drawing, and pivots. Each operation that
// changes something is one step of the history.
#pragma once

#include <functional>

#include "src/features/editor/objects/ObjectTree.h"

namespace Brastel {

class ObjectGroups {
public:
    explicit ObjectGroups(RavuEditorScreen& editor) : editor(editor) {}

    void GroupSelection();
    void UngroupSelection();
    void DeleteSelection();

    void OrderBottom();
    void OrderDown();
    void OrderUp();
    void OrderTop();

    // Whether the game builds the objects in that parent, with so many groups more around them. A toast tells
    // when they would lie too deep.
    bool CheckDepth(const ObjectParent& parent, const ObjectDataList& objects, int around = 0) const;

    // Moves the pivots of groups and shapes to the middle of what they show, which stays where it is.
    void CenterPivot();

private:
    using Selected = std::function<bool(int32_t)>;

    std::optional<ObjectParent> RequireParent() const;
    int DepthOf(int32_t objectId) const;
    void Finish(
        bool group, const ObjectParent& parent, const std::vector<int32_t>& before,
        std::vector<GroupEditorHistoryChange::Change> changes);
    void Reorder(const std::function<void(std::vector<int32_t>&, const Selected&)>& move);
    void MoveBy(RavuObjectData& object, Vector2 way);
    void CenterGroup(RavuObjectData& group);
    void CenterShape(RavuObjectData& shape);

    RavuEditorScreen& editor;
};

}
