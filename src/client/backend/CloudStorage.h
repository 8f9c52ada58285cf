// The hosted files of the game: levels, replays, pictures. Whoever speaks to the service derives from this.
#pragma once

#include <exception>
#include <string>

#include "engine/base/Error.h"
#include "engine/base/Task.h"
#include "engine/data/Describe.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

// The codes of the service, under the names that players report.
enum class StorageError {
    None = 0,
    ErrorUnknown = -13000,
    ErrorObjectNotFound = -13010,
    ErrorBucketNotFound = -13011,
    ErrorProjectNotFound = -13012,
    ErrorQuotaExceeded = -13013,
    ErrorNotAuthenticated = -13020,
    ErrorNotAuthorized = -13021,
    ErrorRetryLimitExceeded = -13030,
    ErrorInvalidChecksum = -13031,
    ErrorCanceled = -13040
};
DESCRIBE_ENUM(
    StorageError, None, ErrorUnknown, ErrorObjectNotFound, ErrorBucketNotFound, ErrorProjectNotFound,
    ErrorQuotaExceeded, ErrorNotAuthenticated, ErrorNotAuthorized, ErrorRetryLimitExceeded,
    ErrorInvalidChecksum, ErrorCanceled)

class StorageException : public Error {
public:
    StorageException(StorageError code, const std::string& message) : Error(message), code(code) {}
    std::string_view TypeName() const override { return "StorageException"; }

    const StorageError code;
};

class CloudStorage : public Singleton<CloudStorage> {
public:
    // Writes an object, such as "levels/5f0c-1.level", to a file whose folder exists. Fails with a
    // StorageException.
    virtual Task<> Download(const std::string& objectPath, const std::string& filePath) = 0;
};

// Whether the exception, or one nested in it, comes from the storage; `code` is None when not.
bool TryGetStorageError(std::exception_ptr exception, StorageError& code);

}
