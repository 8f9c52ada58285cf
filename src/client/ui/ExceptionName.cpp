/*
 * Rethrows the exception to learn its type, because an exception_ptr can't be inspected directly.
 */
#include "src/client/ui/ExceptionName.h"

#include "engine/base/Error.h"
#include "engine/base/TypeName.h"

namespace Brastel {

std::string ExceptionName(std::exception_ptr exception) {
    if (!exception) return "";
    try {
        std::rethrow_exception(exception);
    } catch (const Error& error) {
        // Handlers are tried in order, so an Error gives its own name before typeid is asked.
        return std::string(error.TypeName());
    } catch (const std::exception& error) {
        return TypeName(typeid(error));
    } catch (...) {
        // Reached by thrown values outside both hierarchies, such as an int.
        return "Exception";
    }
}

}
