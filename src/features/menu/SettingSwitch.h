// Binds a switch to one of the settings of this device, by group and name as LocalSettings.h describes them:
//
//     <Switch setting="game.showSpeedMeter"/>
//
// Whoever wants to know it at once also gives the switch an `onChange`.
#pragma once

#include "engine/controls/Toggle.h"

namespace Brastel {

class SettingSwitch final : public Component {
public:
    void OnCreate() override;
    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(SettingSwitch)

    std::string setting;  // empty: an ordinary switch
};
DESCRIBE(SettingSwitch, setting)

}
