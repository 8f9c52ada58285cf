// What the back key reaches: screens, dialogs and overlays. Each is a component.
#pragma once

namespace Brastel {

class INavigatable {
public:
    virtual ~INavigatable() = default;
    virtual void Back() = 0;
};

}
