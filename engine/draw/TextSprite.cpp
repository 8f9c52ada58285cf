/*
 * Keeps the pictures for texts by name, in one map for the whole program.
 */
#include "engine/draw/TextSprite.h"

#include <map>

namespace Brastel {

namespace {

std::map<std::string, TextSprite, std::less<>>& Table() {
    static std::map<std::string, TextSprite, std::less<>> table;
    return table;
}

}

// A name set again is overwritten in place, so pointers from FindTextSprite stay valid and show
// the new picture.
void SetTextSprite(std::string name, TextSprite sprite) { Table()[std::move(name)] = std::move(sprite); }

const TextSprite* FindTextSprite(std::string_view name) {
    auto found = Table().find(name);
    return found == Table().end() ? nullptr : &found->second;
}

}
