// What a call needs before it can be answered, and takes long. The call throws it: so nothing has changed
// yet, and everybody else goes on meanwhile. Once it is there, the call is made anew.
//
//     if (!upload.comparison->isDone) {
//         throw Postponed{.work = [comparison = upload.comparison] { comparison->Compare(); }};
//     }
#pragma once

#include <functional>
#include <memory>

namespace Brastel {

struct RunToCheck;

struct Postponed {
    std::function<void()> work = nullptr;       // for another thread: it must not touch the store
    std::shared_ptr<RunToCheck> run = nullptr;  // or what the validation service has to say of it
};

}
