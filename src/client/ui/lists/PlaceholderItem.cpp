/*
 * Registers a row component that ignores whatever record it is given.
 */
#include "src/client/ui/lists/PlaceholderItem.h"

namespace Brastel {

REGISTER_COMPONENT(PlaceholderItem)

}
