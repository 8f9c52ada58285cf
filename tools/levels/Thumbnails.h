// The pictures of the built-in levels that lists show.
#pragma once

#include <filesystem>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <vector>

#include "src/shared/level/LevelData.h"
#include "tools/levels/LevelPlayer.h"

namespace Brastel {

class Thumbnails {
public:
    explicit Thumbnails(std::filesystem::path output) : output(std::move(output)) {}

    // Draws a moment of the run, unless its picture is there and still right.
    void Add(
        const std::string& group, const std::shared_ptr<LevelData>& level, const Inputs& run, bool isMade);

    // An atlas for each group, whose levels stand one after another.
    void WriteIndex(pugi::xml_node index) const;

private:
    std::filesystem::path output;
    std::vector<std::pair<std::string, std::string>> drawn;  // group and id
};

}
