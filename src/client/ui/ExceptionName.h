// What is told of an exception that is held: players see the name of its type, by which support knows it, and
// the log has all of it.
#pragma once

#include <exception>
#include <string>

namespace Brastel {

std::string ExceptionName(std::exception_ptr exception);  // empty for none
std::string ExceptionText(std::exception_ptr exception);

}
