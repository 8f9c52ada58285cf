// What is shown in place of something that the content lacks. Only the content room includes this.
#pragma once

#include <memory>
#include <string>

#include "engine/content/Template.h"

namespace Brastel::Placeholders {

std::shared_ptr<Template> MakeTemplate(const std::string& address);

}
