/*
 * Finds a bool among the local settings by its name, shows it on the toggle, and writes and saves
 * each change of the toggle.
 */
#include "src/features/menu/SettingSwitch.h"

#include "src/client/local/LocalData.h"

namespace Brastel {

REGISTER_COMPONENT(SettingSwitch)

namespace {

bool& Find(std::string_view setting) {
    bool* found = nullptr;
    VisitFields(LocalData::Instance().settings, [&](std::string_view group, auto& fields) {
        VisitFields(fields, [&](std::string_view name, auto& field) {
            // A field of another type is passed over, so naming one ends in the error below.
            if constexpr (std::is_same_v<decltype(field), bool&>) {
                if (setting == std::string(group) + "." + std::string(name)) found = &field;
            }
        });
    });
    if (!found) {
        throw MissingValueError("no DESCRIBE in LocalSettings.h names a bool " + std::string(setting));
    }
    return *found;
}

}

void SettingSwitch::OnCreate() {
    Find(setting);
    object->Get<Toggle>()->onChange.Add(this, [this](bool isOn) {
        Find(setting) = isOn;
        LocalData::Save();
    });
}

// Without notifying, as the handler from OnCreate would save what was only read.
void SettingSwitch::OnEnable() { object->Get<Toggle>()->SetOnWithoutNotify(Find(setting)); }

}
