/*
 * Makes a template whose only object shows the missing sprite and carries the address in its name,
 * for finding the gap.
 */
#include "engine/content/Placeholders.h"

#include "engine/renderers/SpriteRenderer.h"

namespace Brastel::Placeholders {

std::shared_ptr<Template> MakeTemplate(const std::string& address) {
    std::unique_ptr<Object> holder = Object::MakeDetached("template");
    Object::Make(*holder, "missing " + address)->Add<SpriteRenderer>()->SetSprite(Sprite::Missing());
    return std::make_shared<Template>(address, std::move(holder));
}

}
