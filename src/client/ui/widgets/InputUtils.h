// Keys that change what others do: either one of the two.
#pragma once

#include "engine/input/Input.h"

namespace Brastel::InputUtils {

inline bool IsControlDown() { return Input::Current().IsControlHeld(); }
inline bool IsShiftDown() { return Input::Current().IsShiftHeld(); }
inline bool IsAltDown() { return Input::Current().IsAltHeld(); }

}
