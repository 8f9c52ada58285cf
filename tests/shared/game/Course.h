// A tile level drawn with letters, and a character that runs on it.
//
//     Course course({"      ",
//                    "C  B F",
//                    "######"});
//     course.Run(60, PRESS);
//
//   #   ground        / \   slopes     =   ice    < >   slopes of ice    ~   floating zone
//   C   character     F     finish     other letters: see MapLetters.h; their ids count up from 1 in reading
//   order
#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Runtime.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

class Course {
public:
    using Properties = std::map<char, std::vector<std::pair<std::string, std::string>>>;

    // The lower left cell is (0, 0). `properties` are given to the tiles of a letter.
    explicit Course(
        std::initializer_list<std::string_view> rows, const Properties& properties = {},
        const std::function<void(LevelData&)>& change = {});
    explicit Course(std::shared_ptr<LevelData> level);

    void Restart();  // until the first step in which the character may move
    void Run(int steps, bool press = false);
    // True when it held within that many steps.
    bool RunUntil(const std::function<bool()>& condition, int steps = 600, bool press = false);
    template <class T>
    T& Get() const {
        return *game->GetEntityWithType<T>();
    }

    Runtime runtime;
    std::shared_ptr<LevelData> level;
    Game* game = nullptr;
    CharacterEntity* character = nullptr;

private:
    void Start();
};

}
