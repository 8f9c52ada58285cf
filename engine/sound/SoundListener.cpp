/*
 * Enters the listener in the SoundOutput service while it is enabled and takes it out afterwards.
 */
#include "engine/sound/SoundListener.h"

#include "engine/object/Runtime.h"
#include "engine/sound/SoundOutput.h"

namespace Brastel {

REGISTER_COMPONENT(SoundListener)

void SoundListener::OnEnable() { Runtime::Current().Service<SoundOutput>().AddListener(*this); }
void SoundListener::OnDisable() { Runtime::Current().Service<SoundOutput>().RemoveListener(*this); }

}
