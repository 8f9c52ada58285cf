/*
 * Registers PlaceholderItem as a component and does nothing else.
 */
#include "src/client/ui/widgets/PlaceholderItem.h"

namespace Brastel {

REGISTER_COMPONENT(PlaceholderItem)

}
