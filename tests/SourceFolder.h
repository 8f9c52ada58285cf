// Where the checkout lies, for tests that read fixtures and content.
#pragma once

#include <string>

namespace Brastel {

std::string SourceFolder();

}
