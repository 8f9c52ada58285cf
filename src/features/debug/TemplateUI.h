// The smallest page there is, with nothing but a button that closes it: copy it and its view to begin a new
// one.
#pragma once

#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class TemplateUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/template";
};
DESCRIBE_DERIVED(TemplateUI, BaseUI)

}
