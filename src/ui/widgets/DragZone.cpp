/*
 * Makes DragZone known as a component and adds no behaviour here.
 */
#include "src/ui/widgets/DragZone.h"

namespace Brastel {

REGISTER_COMPONENT(DragZone)

}
