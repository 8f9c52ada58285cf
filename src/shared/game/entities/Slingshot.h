// A zone of an object level in which a press pulls the character towards an anchor.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class LineRenderer;
class SpriteRenderer;

class Slingshot final : public Component {
public:
    Ref<Object> scaleTransform;   // of the zone's size
    Ref<Object> anchorTransform;  // inside it
    Ref<SpriteRenderer> centerSpriteRenderer, center2SpriteRenderer, zoneSpriteRenderer;
    Ref<LineRenderer> rangeLineRenderer;
};
DESCRIBE(
    Slingshot, scaleTransform, anchorTransform, centerSpriteRenderer, center2SpriteRenderer,
    zoneSpriteRenderer, rangeLineRenderer)

}
