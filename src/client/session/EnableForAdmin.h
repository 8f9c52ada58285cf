// Shows something to administrators only, and not even to them while they have chosen the clean interface.
#pragma once

#include "engine/object/Object.h"

namespace Brastel {

class EnableForAdmin final : public Component {
public:
    void Initialize();  // decides anew; nothing else does, also not a new player or setting
    // All whose own object is active.
    static void InitializeAll();

    void OnCreate() override { Initialize(); }

private:
    DESCRIBED_PRIVATELY(EnableForAdmin)

    Ref<Object> targetGo;         // the own object when there is none
    bool needAdminBuild = false;  // for programs made for administrators only, which this one isn't
};
DESCRIBE(EnableForAdmin, targetGo, needAdminBuild)

}
