// What the log says of an exception that is held: "FileError: …".
#pragma once

#include <exception>
#include <string>

namespace Brastel {

std::string ExceptionText(std::exception_ptr exception);  // not for null

}
