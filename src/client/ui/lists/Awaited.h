// Tells answers that are still wanted from those that come too late: after their owner has gone, or after
// what they belong to was thrown away.
//
//     LevelService::GetLevels(..., awaited.Answer([this](auto result, auto levels) { ... }));
//     awaited.Drop();  // whoever has been asked before is not heard any more
#pragma once

#include <memory>
#include <utility>

namespace Brastel {

class Awaited {
public:
    // The callback, which does nothing once its answer isn't wanted any more.
    template <class Callback>
    auto Answer(Callback callback) const {
        return [generation = std::weak_ptr(generation), callback = std::move(callback)](auto... answers) {
            if (!generation.expired()) callback(std::move(answers)...);
        };
    }
    void Drop() { generation = std::make_shared<int>(); }

private:
    std::shared_ptr<int> generation = std::make_shared<int>();
};

}
