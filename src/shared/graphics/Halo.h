// The light around a pad, a saw or spikes, for the sprite on the same object. It takes the main colour of
// what it surrounds, whoever chose that: the author of the level, or a script that makes the object vanish.
#pragma once

#include "engine/base/Color.h"
#include "engine/object/Component.h"

namespace Brastel {

class Halo final : public Component {
public:
    static void SetColors(const Object& root, Color main);  // of all halos in it

private:
    DESCRIBED_PRIVATELY(Halo)

    float strength = 0;  // the alpha that its template gives it; 0: not read yet
};
DESCRIBE(Halo, strength)

}
