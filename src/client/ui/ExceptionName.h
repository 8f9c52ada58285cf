// What players are shown of an exception: the name of its type, by which support knows it.
#pragma once

#include <exception>
#include <string>

namespace Brastel {

std::string ExceptionName(std::exception_ptr exception);  // empty for null

}
