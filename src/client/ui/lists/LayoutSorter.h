// Moves the rows of a standings list to a new order before everybody's eyes.
//
// It stands on the list's object, beside the layout group, which rests meanwhile.
#pragma once

#include <vector>

#include "engine/data/Curve.h"
#include "engine/widgets/LayoutGroup.h"

namespace Brastel {

class LayoutSorter final : public Component {
public:
    // Whether the numbers from 0 on are all there.
    static bool IsValid(const std::vector<int32_t>& order);
    // Row n moves to the place of row order[n]. The first children may be none of the rows. An order that is
    // none is an ArgumentError.
    RoutineHandle Sort(std::vector<int32_t> order, int32_t siblingIndexOffset = 0);
    void Finish();  // at once

    void OnCreate() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(LayoutSorter)
    struct Row {
        Ref<Object> transform;
        Vector3 startPosition, endPosition;
        int32_t endIndex = 0;
    };
    Routine Move();
    void Start(const std::vector<int32_t>& order, int32_t offset);
    void SwitchLayout(bool value);

    Curve curve;
    float duration = 0.5f;

    Ref<LayoutGroup> layout;
    Ref<SizeFitter> contentSizeFitter;
    std::vector<Row> rows;  // that are moving
};
DESCRIBE(LayoutSorter, curve, duration)

}
