// What restructures the selection: groups, deletion, the order of drawing, and pivots. Each operation that
// changes something is one step of the history.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace Brastel {

class RavuEditorScreen;
struct RavuObjectData;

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

    // Moves the pivots of groups and shapes to the middle of what they show, which stays where it is.
    void CenterPivot();

private:
    using Selected = std::function<bool(int32_t)>;
    void Reorder(const std::function<void(std::vector<int32_t>&, const Selected&)>& move);
    void CenterGroup(RavuObjectData& group);
    void CenterShape(RavuObjectData& shape);

    RavuEditorScreen& editor;
};

}
