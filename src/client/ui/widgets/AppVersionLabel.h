// Shows the version of the program in the label on its object.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class AppVersionLabel final : public Component {
public:
    void OnStart() override;
};

}
