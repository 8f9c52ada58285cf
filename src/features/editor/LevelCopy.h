// What was copied in one level and can be pasted there or into others, where the objects that it names are
// strangers: a clipboard for scripts, actions and templates.
#pragma once

#include "src/shared/level/ObjectLinks.h"

namespace Brastel {

template <class T>
class LevelCopy {
public:
    LevelCopy() = default;
    LevelCopy(const T& source, const LevelData& level)
        : copy(std::make_shared<const T>(source)), levelId(level.id) {}

    explicit operator bool() const { return bool(copy); }
    T For(const LevelData& level) const {
        T pasted = *copy;
        if (level.id != levelId) ForgetLinks(pasted);
        return pasted;
    }

private:
    std::shared_ptr<const T> copy;  // null before the first one
    std::string levelId;
};

}
