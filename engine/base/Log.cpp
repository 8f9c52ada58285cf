/*
 * Writes each line to the error stream and then hands it to one listener, which is shared by all
 * threads behind a mutex. It also turns the exception being handled into text.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <exception>
#include <mutex>

#include "engine/base/Error.h"

namespace Brastel::Log {

namespace {
std::mutex mutex;
std::function<void(LogLevel, std::string_view)> listener;
}

void Write(LogLevel level, std::string_view message) {
    static constexpr const char* NAMES[] = {"info", "warning", "error"};
    std::function<void(LogLevel, std::string_view)> called;
    {
        std::scoped_lock lock(mutex);
        std::fprintf(
            stderr, "%s: %.*s\n", NAMES[static_cast<int>(level)], static_cast<int>(message.size()),
            message.data());
        // Copied under the lock and called after it is released. A listener that logs or replaces
        // itself would otherwise wait for a mutex its own thread holds.
        called = listener;
    }
    if (called) called(level, message);
}

void SetListener(std::function<void(LogLevel, std::string_view)> newListener) {
    std::scoped_lock lock(mutex);
    listener = std::move(newListener);
}

std::string CurrentException() {
    try {
        // Throws the current exception again to learn its type. With none in flight this ends the
        // program.
        throw;
    } catch (const Brastel::Error& error) {
        return std::string(error.TypeName()) + ": " + error.what();
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown exception";
    }
}

}
