// The usual letters of maps of tiles, and the tiles that they stand for: in the sources of levels and in
// tests.
#pragma once

#include <map>
#include <string_view>

namespace Brastel {

inline const std::map<char, std::string_view> USUAL_LETTERS = {
    {'#', "Terrain"},
    {'/', "Terrain lower right"},
    {'\\', "Terrain lower left"},
    {'`', "Terrain upper left"},
    {'\'', "Terrain upper right"},
    {'=', "Ice"},
    {'<', "Ice lower left"},
    {'>', "Ice lower right"},
    {'~', "Floating zone"},
    {'C', "Character"},
    {'F', "Finish"},
    {'B', "Bumper"},
    {'b', "Booster"},
    {'D', "Dasher"},
    {'J', "Double jumper"},
    {'S', "Switcher"},
    {'s', "Switcher to the left"},
    {'A', "Fan"},
    {'G', "Grabber"},
    {'g', "Grabber on the right"},
    {'P', "Gravity portal"},
    {'H', "Hook anchor"},
    {'R', "Revive pad"},
    {'c', "Checkpoint"},
    {'^', "Spikes"},
    {'v', "Spikes on the ceiling"},
    {'{', "Spikes on the left"},
    {'}', "Spikes on the right"},
    {'O', "Saw"},
    {'o', "Saw on an arm"},
    {'U', "Unit"},
    {'u', "Button"},
    {'d', "Door"},
    {'T', "Trigger"},
    {'t', "Text"},
    {'I', "Image"},
    {'.', "Point"}};

}
