/*
 * Throws a held exception again, so that Log::CurrentException can describe it inside a catch
 * block.
 */
#include "engine/base/ExceptionText.h"

#include "engine/base/Log.h"

namespace Brastel {

std::string ExceptionText(std::exception_ptr exception) {
    try {
        std::rethrow_exception(exception);
    } catch (...) {
        return Log::CurrentException();
    }
}

}
