// The dots that lead to something new, by key: "skins_" and an id for one thing, "skins" for all of them,
// "collection" for the tab where they are. Whoever shows the things clears their keys.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class LocalData;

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
    void Load();
    void LoadFromUserData();
    Routine Check();  // what changes with time
    void CheckRefresh(const char* key, DateTime next, bool hasOffers, DateTime LocalData::* known);
    void CheckEvents();
    void ShowOnly(const std::string& prefix, const std::vector<std::string>& ids);

    OrderedMap<std::string, int> alerts;  // those that were cleared stay, with 0
};

}
