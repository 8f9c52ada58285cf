// Where the content has what belongs to a built-in level: its data, its author's run, its picture.
#pragma once

#include <string>

namespace Brastel {

// Of its group, such as "easy", one folder for each kind: "LevelData", "Replays", "Runs", "Thumbnails".
inline std::string GetStockFolder(const std::string& group, const char* kind) {
    return "Assets/_Levels/" + group + "/" + kind + "/";
}

}
