/*
 * Sets an image to the content sprite whose key holds the lower-case name of the event type, so
 * each type shown needs a sprite under such a key.
 */
#include "src/features/events/EventScene.h"

#include "engine/content/Content.h"
#include "engine/widgets/Image.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

void ShowEventScene(Image& image, EventType type) {
    image.SetSprite(Content::Current().Get<Sprite>("eventScenes[" + ToLower(EnumName(type)) + "]"));
}

}
