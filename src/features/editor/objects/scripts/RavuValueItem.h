// A value of a script as a row: its name, what it says, and the way to edit it. Conditions, arguments,
// operands and initial values all look and work like this.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/scripts/RavuValue.h"

namespace Brastel {

struct RavuValueItemData {
    std::string name;
    std::vector<RavuValueCategory> categories = {};   // that it accepts
    RavuValuePtr value = nullptr;                     // null: there is nothing to edit yet
    std::function<void(RavuValuePtr)> set = nullptr;  // gets a value of its own
    std::function<void()> reset = nullptr;            // null: it has no default to go back to
    bool isOperand = false;                           // of the value that the dialog shows

    // In place of a value: what is chosen, and the way to choose something else.
    std::string text = "--";
    std::function<void()> choose = nullptr;
};

class RavuValueItem final : public Component, public IPoolItem<RavuValueItemData> {
public:
    void Initialize(const RavuValueItemData& newData) override;
    void OnClickEdit();
    void OnClickReset();

private:
    DESCRIBED_PRIVATELY(RavuValueItem)

    Ref<Label> nameLabel, valueLabel;
    Ref<Object> resetButton;
    RavuValueItemData data;
};
DESCRIBE(RavuValueItem, nameLabel, valueLabel, resetButton, OnClickEdit, OnClickReset)

// A name with its kind in a second line, as dialogs and rows of values have it.
std::string NameWithKind(const std::string& name, const std::string& kind);
// "Int, float"
std::string CategoryNames(const std::vector<RavuValueCategory>& categories);

}
