/*
 * Registers the component; its opening and closing come from SingletonUI.
 */
#include "src/client/ui/popups/SpinnerController.h"

namespace Brastel {

REGISTER_COMPONENT(SpinnerController)

}
