/*
 * Lends out the stored text, or one lasting empty text for all that have none.
 */
#include "src/shared/level/SharedText.h"

namespace Brastel {

const std::string& SharedText::Get() const {
    static const std::string EMPTY;
    return text ? *text : EMPTY;
}

}
