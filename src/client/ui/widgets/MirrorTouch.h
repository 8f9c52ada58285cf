// A second finger for those who have only a mouse: the real pointer reflected through a point beside its
// press.
#pragma once

#include "engine/controls/PointerEvent.h"

namespace Brastel {

struct MirrorTouch {
    static constexpr int ID_OFFSET = 1000;

    explicit MirrorTouch(const PointerEvent& data)
        : pointerId(data.pointer), startPos(data.position + Vector2{75, 75}) {}

    PointerEvent GetMirrorPointerEventData(const PointerEvent& data) const {
        PointerEvent mirrored;
        mirrored.pointer = data.pointer + ID_OFFSET;
        mirrored.position = startPos * 2 - data.position;
        return mirrored;
    }

    int pointerId;
    Vector2 startPos;
};

}
