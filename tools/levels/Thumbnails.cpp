/*
 * Draws a picture for each level that is added and then describes the pictures in the index as
 * atlases, one for each group. Add notes every level, drawn anew or not, and WriteIndex goes
 * through these notes, so it has to come after the last Add. Both put the file name together from
 * group and id and have to do it alike.
 */
#include "tools/levels/Thumbnails.h"

#include <map>

#include "engine/files/Files.h"
#include "engine/files/Picture.h"
#include "src/shared/level/files/StockFolder.h"
#include "tools/levels/LevelPicture.h"

namespace Brastel {

namespace {

constexpr int SCALE = 2;  // pixels for a unit of the interface
constexpr Vector2Int SIZE{201 * SCALE, 134 * SCALE};
constexpr float HALF_HEIGHT = 6.5f;
constexpr float MOMENT = 0.4f;  // of the run

}

void Thumbnails::Add(
    const std::string& group, const std::shared_ptr<LevelData>& level, const Inputs& run, bool isMade) {
    std::filesystem::path file = output / (group + "-" + level->id + ".png");
    if (!isMade || !std::filesystem::exists(file)) {
        // The picture shows where the run stands after two fifths of its steps: 400 of 1000.
        Inputs beginning(run.begin(), run.begin() + int64_t(float(run.size()) * MOMENT));
        Picture picture = DrawLevel(level, beginning, {.halfHeight = HALF_HEIGHT, .size = SIZE});
        Files::Write(file.string(), EncodePng(picture));
    }
    // Also for a picture that was kept, as the index is written from this list alone.
    drawn.emplace_back(group, level->id);
}

void Thumbnails::WriteIndex(pugi::xml_node index) const {
    struct Atlas {
        pugi::xml_node node;
        int pages = 0;
    };
    std::map<std::string, Atlas> atlases;  // by group
    for (const auto& [group, id] : drawn) {
        auto [atlas, isNew] = atlases.try_emplace(group);
        // References into the map, so that the count of pages lasts until the next level of the
        // group.
        auto& [node, pages] = atlas->second;
        if (isNew) {
            const std::string folder = GetStockFolder(group, "Thumbnails");
            node = index.append_child("Atlas");
            node.append_attribute("address") = (folder + "Thumbnails.spriteatlas").c_str();
            node.append_attribute("sprites") = folder.c_str();
        }
        pugi::xml_node first = node.child("Sprite");
        // Pages stay in front of all sprites: the second level makes it Page, Page, Sprite,
        // Sprite. The order of the pages is what the "page" of a sprite counts, from 0, which is
        // left out.
        pugi::xml_node file = first ? node.insert_child_before("Page", first) : node.append_child("Page");
        file.append_attribute("file") = (group + "-" + id + ".png").c_str();
        file.append_attribute("width") = SIZE.x;
        file.append_attribute("height") = SIZE.y;
        pugi::xml_node sprite = node.append_child("Sprite");
        sprite.append_attribute("name") = id.c_str();
        if (pages > 0) sprite.append_attribute("page") = pages;
        sprite.append_attribute("area") =
            ("0 0 " + std::to_string(SIZE.x) + " " + std::to_string(SIZE.y)).c_str();
        sprite.append_attribute("pixelsPerUnit") = SCALE;
        ++pages;
    }
}

}
