// What players read when an account can't be reached, proved or linked.
#pragma once

#include <exception>
#include <string>

namespace Brastel {

std::string GetAuthProblem(std::exception_ptr error);

}
