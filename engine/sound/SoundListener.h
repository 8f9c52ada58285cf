// The ears: sounds with a place are heard from the object of the listener that was enabled last.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class SoundListener : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};
DESCRIBE(SoundListener)

}
