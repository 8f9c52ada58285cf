// The dots themselves: what they show stands in the BadgeController under their key.
#pragma once

#include <string>

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"

namespace Brastel {

// Comes and goes with its key, and says how many things there are when it has a label.
class Badge final : public Component {
public:
    bool IsOpen() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(Badge)
    void Refresh();

    std::string key;
    Ref<AnimController> animController;  // on the dot
    Ref<Label> label;
};
DESCRIBE(Badge, key, animController, label)

// Looks only when it is shown or gets another key: for rows of lists, which are filled anew.
class StaticBadge final : public Component {
public:
    void SetKey(const std::string& newKey);

    void OnEnable() override { Refresh(); }

private:
    DESCRIBED_PRIVATELY(StaticBadge)
    void Refresh();

    std::string key;
    Ref<Object> dot;
};
DESCRIBE(StaticBadge, key, dot)

}
