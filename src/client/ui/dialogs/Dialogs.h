// Every dialog by its class. It is made from its view when it is first asked for, and kept.
//
//     Dialogs::Get<GenericPickerUI>().Open(choices, callback, true);
//
// The class names its view: static constexpr std::string_view VIEW = "views/picker". A dialog that others
// open without knowing it derives from a class of theirs that has the VIEW; either class then finds it.
#pragma once

#include <string_view>

#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel::Dialogs {

// Whether the program has that view.
bool Exists(std::string_view view);
// That of the view, hidden if it is new; throws MissingValueError when there is none.
BaseUI& Find(std::string_view view);
BaseUI* FindMade(std::string_view view);  // null before it was first asked for
[[noreturn]] void ReportWrongType(std::string_view view, const std::type_info& type);

template <class T>
T& Get() {
    if (auto* dialog = dynamic_cast<T*>(&Find(T::VIEW))) return *dialog;
    ReportWrongType(T::VIEW, typeid(T));
}

// Null while it isn't open.
template <class T>
T* FindOpen() {
    BaseUI* dialog = FindMade(T::VIEW);
    return dialog && dialog->IsOpen() ? dynamic_cast<T*>(dialog) : nullptr;
}

}
