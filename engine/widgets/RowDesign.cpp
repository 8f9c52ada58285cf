/*
 * Instantiates its row into the object when that is copied, and only once, as `isPlaced` is set
 * first.
 */
#include "engine/widgets/RowDesign.h"

namespace Brastel {

REGISTER_COMPONENT(RowDesign)

void RowDesign::OnCopied() {
    if (isPlaced || !row) return;
    isPlaced = true;
    row->Instantiate(*object);
}

}
