/*
 * Registers TemplateUI as a component; the rest of it is in its header.
 */
#include "src/features/debug/TemplateUI.h"

namespace Brastel {

REGISTER_COMPONENT(TemplateUI)

}
