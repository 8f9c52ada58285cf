/*
 * Keeps one size for the whole program, each side at least 1.
 */
#include "engine/draw/Display.h"

#include <algorithm>

namespace Brastel::Display {

namespace {
Vector2Int size{1280, 720};
}

Vector2Int Size() { return size; }
void SetSize(Vector2Int value) { size = {std::max(value.x, 1), std::max(value.y, 1)}; }

}
