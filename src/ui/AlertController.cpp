/*
 * Reduces an exception to its type's name, then calls the Open that derived classes implement.
 */
#include "src/ui/AlertController.h"

#include "src/ui/ExceptionName.h"

namespace Brastel {

void AlertController::Open(const std::string& text, std::exception_ptr exception,
                           std::vector<AlertButton> buttons) {
    Open(text, ExceptionName(exception), std::move(buttons));
}

}
