// What is selected in the object editor, and which group is entered.
//
// Only what lies directly in the entered group, or else in a layer that is neither hidden nor locked, can be
// selected: a touch on something deeper selects the group around it.
#pragma once

#include "engine/base/Rect.h"
#include "engine/data/OrderedSet.h"
#include "src/shared/level/objects/RavuPrefabType.h"

namespace Brastel {

class Object;
class RavuEditorScreen;
struct RavuObjectRef;

class ObjectSelection {
public:
    explicit ObjectSelection(RavuEditorScreen& editor) : editor(editor) {}

    OrderedSet<int32_t> Selection;  // ids, in the order in which they were selected
    int32_t SelectionLayerId = 0;   // of the first one; 0: nothing is selected
    int32_t ActiveObjectId = 0;     // the group that is entered; 0: none
    bool SelectAdditive = false;    // taps and boxes add to the selection
    Vector2 selectionPivot;         // the middle of the places of what is selected, where they are stored

    // True when they changed the selection; the caller makes a step of it.
    bool SelectPoint(Vector2 worldPos);
    bool SelectBox(Vector2 startPos, Vector2 endPos);
    bool IsSelectAdditive() const;  // Control does the same

    // These record themselves.
    void SelectAll();
    void ClearSelection();

    // After every change of what stands above: marks what is selected, and drops what no longer exists.
    void UpdateSelection();
    void UpdateSelectionPivot();            // after something selected has moved
    void Reshaped() { isReshaped = true; }  // after something selected has another outline
    void UpdateMarkers();
    bool SelectionContainsRecursive(RavuPrefabType prefabType) const;

    void Reset();
    void ShowTint(bool value);
    void ShowMarks(bool value);  // not on pictures of the level
    // The space of the places that the selected objects store; null while the level has no layer.
    Object* GetActiveTransform() const;

    // As of the last UpdateSelection.
    const OrderedSet<int32_t>& PrevSelection() const { return prevSelection; }
    int32_t PrevActiveObjectId() const { return prevActiveObjectId; }

private:
    RavuEditorScreen& editor;
    void UpdateSelectionBounds();
    void UpdateFrame(const Object& space);

    OrderedSet<int32_t> prevSelection;
    Bounds selectionBounds;   // of what is seen of it, where it is simulated
    bool isReshaped = false;  // the bounds are those from before
    bool areMarksShown = true;
    int32_t prevActiveObjectId = 0;
};

// The rules of taps and boxes, which hold for picked links as well. True when they changed the picks.
bool PickPoint(OrderedSet<int32_t>& picks, int32_t hitObjectId, bool additive);
bool PickBox(OrderedSet<int32_t>& picks, const std::vector<int32_t>& hitObjectIds, bool additive);

// The tint of marked objects, and of no object.
void SetTint(const RavuObjectRef* object, bool marked);

}
