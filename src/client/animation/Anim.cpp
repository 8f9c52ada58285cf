/*
 * Advances a tween, cut to its duration so that progress ends at exactly 1.
 */
#include "src/client/animation/Anim.h"

#include <algorithm>

namespace Brastel {

void Anim::Tick(float dt) {
    time = std::min(time + dt, duration);
    Animate(duration > 0 ? time / duration : 1);
}

}
