/*
 * Downloads a file over HTTP into a local path. Download returns a task at once, and Fetch ends it
 * when the call has ended, with a StorageException on failure.
 */
#include "src/client/backend/ServerStorage.h"

#include "engine/net/HttpCall.h"
#include "src/client/backend/ServerAddress.h"

namespace Brastel {

REGISTER_COMPONENT(ServerStorage)

constexpr int HTTP_NOT_FOUND = 404;

Task<> ServerStorage::Download(const std::string& objectPath, const std::string& filePath) {
    TaskSource<> source;
    Run(Fetch(objectPath, filePath, source));
    return source.GetTask();
}

// The texts are taken by value, as this routine goes on after Download has returned.
Routine ServerStorage::Fetch(std::string objectPath, std::string filePath, TaskSource<> source) {
    const HttpCall call({.url = GetServerUrl() + "/files/" + objectPath, .file = filePath});
    Until ended([&] { return call.HasEnded(); });
    co_await std::move(ended);
    if (call.State() == HttpState::SUCCESS) {
        source.Complete();
    } else {
        const StorageError code =
            call.Status() == HTTP_NOT_FOUND ? StorageError::ErrorObjectNotFound : StorageError::ErrorUnknown;
        source.Fail(std::make_exception_ptr(StorageException(code, call.Problem())));
    }
}

}
