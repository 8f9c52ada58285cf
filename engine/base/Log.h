// The log: plain English lines for developers, kept on the error stream and for whoever listens.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Brastel {

enum class LogLevel { INFO, WARNING, ERROR };

namespace Log {

void Write(LogLevel level, std::string_view message);
inline void Info(std::string_view message) { Write(LogLevel::INFO, message); }
inline void Warning(std::string_view message) { Write(LogLevel::WARNING, message); }
inline void Error(std::string_view message) { Write(LogLevel::ERROR, message); }

// Receives every line from now on (the log console, a test); an empty function ends that.
void SetListener(std::function<void(LogLevel, std::string_view)> listener);

// The text of the exception being handled, for a line about what failed. Call it inside a catch block.
std::string CurrentException();

}
}
