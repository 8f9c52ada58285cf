// The moments of a film side by side in one picture, six in a row: the middle of each, where the runner is.
#pragma once

#include <string>
#include <vector>

#include "engine/files/Picture.h"

namespace Brastel {

class Strip {
public:
    void Add(const Picture& moment);
    void Save(const std::string& file);  // and begins anew

private:
    std::vector<Picture> moments;
};

}
