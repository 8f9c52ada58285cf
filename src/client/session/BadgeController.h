// The dots that lead to something new, by key: "skins_" and an id for one thing, "skins" for all of them,
// "collection" for the tab where they are. Whoever shows the things clears their keys.
#pragma once

#include <string>
#include <string_view>

#include "engine/data/OrderedMap.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class BadgeController final : public Singleton<BadgeController> {
public:
    Event<> OnAlertsChanged;

    int GetAlert(std::string_view key) const;  // 0 when nothing is new
    // A persistent one outlives the program.
    void SetAlert(const std::string& key, int value, bool persistent);
    void IncreaseAlert(const std::string& key, int increase, bool persistent);
    void ClearAlert(const std::string& key);
    void ClearAlerts(std::string_view keyPrefix);
    void UpdateAlerts();  // the keys that sum up others

    void OnStart() override;

private:
    void LoadFromLocalData();
    void LoadFromUserData();
    Routine Check();  // what changes with time

    OrderedMap<std::string, int> alerts;
};

}
