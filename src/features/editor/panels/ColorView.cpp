/*
 * Registers the colour field as a component; its behaviour is in the header.
 */
#include "src/features/editor/panels/ColorView.h"

namespace Brastel {

REGISTER_COMPONENT(ColorView)

}
