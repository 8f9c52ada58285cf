/*
 * Reduces an exception to a name and passes it to the virtual Show, the one that subclasses
 * implement.
 */
#include "src/ui/ToastController.h"

#include "src/ui/ExceptionName.h"

namespace Brastel {

void ToastController::Show(const std::string& text, std::exception_ptr exception) {
    Show(text, ExceptionName(exception));
}

}
