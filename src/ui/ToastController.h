// Short messages at the edge of the screen.
#pragma once

#include <exception>
#include <string>

#include "src/core/Singleton.h"

namespace Brastel {

class ToastController : public Singleton<ToastController> {
public:
    // The detail is a second, smaller line; none when it is empty.
    virtual void Show(const std::string& text, const std::string& detail = "") = 0;
    // With the name of the exception's type as the detail.
    void Show(const std::string& text, std::exception_ptr exception);
};

}
