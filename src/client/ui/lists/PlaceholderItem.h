// A row that shows an empty slot, whatever the record is.
#pragma once

#include <any>

#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

class PlaceholderItem final : public Component, public IPoolItem<std::any> {
public:
    void Initialize(const std::any&) override {}
};

}
