// Covers the screen while something is awaited. It is shown or not: closing it once ends any number of opens.
#pragma once

#include "src/core/Singleton.h"

namespace Brastel {

class SpinnerController : public Singleton<SpinnerController> {
public:
    virtual void Open() = 0;
    virtual void Close() = 0;
};

}
