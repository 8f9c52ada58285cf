/*
 * Makes PlaceholderItem known as a component and adds no behaviour here.
 */
#include "src/ui/widgets/PlaceholderItem.h"

namespace Brastel {

REGISTER_COMPONENT(PlaceholderItem)

}
