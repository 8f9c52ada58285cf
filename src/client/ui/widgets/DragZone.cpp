/*
 * Registers DragZone as a component; its behaviour is in the header.
 */
#include "src/client/ui/widgets/DragZone.h"

namespace Brastel {

REGISTER_COMPONENT(DragZone)

}
