// Tells the developers of crashes and errors on players' devices. It takes the library of its maker; without
// it nobody is told.
#pragma once

#include <exception>
#include <string>

#include "src/client/backend/platform/OutsideService.h"

namespace Brastel {

class CrashReporter : public OutsideService<CrashReporter> {
public:
    virtual void SetUserId(const std::string&) {}
    // An error after which the program goes on. Answers whether it is told.
    virtual bool Report(std::exception_ptr) { return false; }
};

}
