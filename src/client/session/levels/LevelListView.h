// One source of levels: a page of the list of levels and of the level picker.
#pragma once

#include <optional>

#include "src/shared/core/Singleton.h"
#include "src/shared/records/economy/Reward.h"

namespace Brastel {

class LevelListView : public DeferredCalls {
public:
    virtual void Initialize() {}  // whenever the dialog around it opens
    virtual void UpdateUI() = 0;  // whenever it is shown
    virtual std::optional<Feature> GetRequiredFeature() const { return {}; }
};
DESCRIBE(LevelListView)

}
