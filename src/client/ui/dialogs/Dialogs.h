// Every dialog by its class. It is made from its view when it is first asked for, and kept.
//
//     Dialogs::Get<GenericPickerUI>().Open(choices, callback, true);
#pragma once

#include <string_view>
#include <typeinfo>

#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel::Dialogs {

// The instance of that type, hidden if it is new; throws MissingValueError when the view has none.
BaseUI& Find(const std::type_info& type, std::string_view view);

// T names its view: static constexpr std::string_view VIEW = "views/picker";
template <class T>
T& Get() {
    return static_cast<T&>(Find(typeid(T), T::VIEW));
}

}
