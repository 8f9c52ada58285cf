// A button that opens a web address. Without one it does nothing.
#pragma once

#include <string>

#include "engine/object/Component.h"

namespace Brastel {

class OpenLinkButton final : public Component {
public:
    void OnCreate() override;

    std::string url;
};
DESCRIBE(OpenLinkButton, url)

}
