// For actions after which an open dialog shows what is no longer so.
#pragma once

#include "src/client/session/FeatureDialogs.h"

namespace Brastel {

template <class T>
void Refresh() {
    if (T* open = Dialogs::FindOpen<T>()) open->UpdateUI();
}
// What it holds in its cache is no longer true.
template <class T>
void Renew() {
    if (auto* dialog = dynamic_cast<T*>(Dialogs::FindMade(T::VIEW))) dialog->ClearCache();
    Refresh<T>();
}
// Moderators go on at the same place of the list.
template <>
inline void Renew<ReportsUIBase>() {
    if (auto* reports = Dialogs::FindOpen<ReportsUIBase>()) reports->Renew();
}

}
