/*
 * Registers the spinner's component and defines nothing else.
 */
#include "src/client/ui/SpinnerController.h"

namespace Brastel {

REGISTER_COMPONENT(SpinnerController)

}
