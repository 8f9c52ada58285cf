/*
 * Gives all halos under an object its main colour, scaling the alpha by each halo's own strength.
 */
#include "src/shared/graphics/Halo.h"

#include <vector>

#include "engine/renderers/SpriteRenderer.h"

namespace Brastel {

REGISTER_COMPONENT(Halo)

void Halo::SetColors(const Object& root, Color main) {
    std::vector<Halo*> halos;
    root.CollectInTree(halos, true);
    for (Halo* halo : halos) {
        auto* light = halo->Get<SpriteRenderer>();
        if (!light) continue;
        // Read once, since the next line overwrites this alpha: 0.5 under a main alpha of 0.5
        // leaves 0.25.
        if (halo->strength == 0) halo->strength = light->GetColor().a;
        light->SetColor(Color(main.r, main.g, main.b, main.a * halo->strength));
    }
}

}
