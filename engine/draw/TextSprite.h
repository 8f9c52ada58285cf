// Pictures that texts call by name: `<sprite name="coin">`.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Brastel {

struct Sprite;

struct TextSprite {
    std::shared_ptr<const Sprite> sprite;
    float aspect = 1;  // width by height
};

void SetTextSprite(std::string name, TextSprite sprite);
const TextSprite* FindTextSprite(std::string_view name);  // null: there is no such picture

}
