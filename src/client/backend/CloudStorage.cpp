/*
 * Rethrows the exception to learn its type and follows nested ones inwards until a
 * StorageException turns up; a null pointer or another innermost exception ends the search.
 */
#include "src/client/backend/CloudStorage.h"

namespace Brastel {

bool TryGetStorageError(std::exception_ptr exception, StorageError& code) {
    code = StorageError::None;
    if (!exception) return false;
    try {
        std::rethrow_exception(exception);
    } catch (const StorageException& error) {
        code = error.code;
        return true;
    } catch (const std::nested_exception& outer) {
        return TryGetStorageError(outer.nested_ptr(), code);
    } catch (...) {
        return false;
    }
}

}
