/*
 * Holds the program's one look-up for texts and counts how often it was replaced.
 */
#include "engine/data/TextSource.h"

namespace Brastel::TextSource {

static Translate current;
static int number = 1;

void Set(Translate translate) {
    current = std::move(translate);
    ++number;
}

std::string Find(std::string_view key) { return current ? current(key) : std::string(key); }

int Number() { return number; }

}
