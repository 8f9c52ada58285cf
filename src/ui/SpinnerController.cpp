/*
 * Registers the spinner as a component; Open and Close are left to subclasses.
 */
#include "src/ui/SpinnerController.h"

namespace Brastel {

REGISTER_COMPONENT(SpinnerController)

}
