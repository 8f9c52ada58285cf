// A named animation: all the tweens on its object, played together. Its name is that of the object.
#pragma once

#include "src/client/animation/Anim.h"

namespace Brastel {

class AnimGroup final : public Component {
public:
    void InitializeIfNecessary();
    const std::vector<Ref<Anim>>& Anims();  // of its own object, in order, found once

    void Begin();
    void Tick(float dt);
    void Animate(float progress);  // all of them, without touching their times
    bool IsFinished();             // the longest has ended

private:
    std::vector<Ref<Anim>> anims;
    bool initialized = false;
};

}
