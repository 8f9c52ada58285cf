// Covers the screen while something is awaited. It is shown or not: closing it once ends any number of opens.
// What lies beneath can't be touched from the moment it opens.
#pragma once

#include "src/client/ui/dialogs/SingletonUI.h"

namespace Brastel {

class SpinnerController : public SingletonUI<SpinnerController> {
public:
    void Back() override {}

private:
    DESCRIBED_PRIVATELY(SpinnerController)
};
DESCRIBE(SpinnerController, animController)

}
