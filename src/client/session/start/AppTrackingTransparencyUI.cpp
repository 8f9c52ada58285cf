/*
 * Registers the dialog shown ahead of the system's tracking question.
 */
#include "src/client/session/start/AppTrackingTransparencyUI.h"

namespace Brastel {

REGISTER_COMPONENT(AppTrackingTransparencyUI)

}
