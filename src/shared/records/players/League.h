// Leagues: those of the trophies, and the numbered ones of clubs and rated queues. Constants.h lists them.
//
// An id is a tier and a number joined by "_"; 3 is the lowest of a tier. The trophy leagues begin with
// "training" and end with "professional".
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

struct League {
    std::string id;
    int trophies = 0;  // from which it starts

    std::string GetSprite() const;  // empty for training
    int GetNumber() const;
    std::string GetNumberString() const;  // "II"; "P" for professional
    std::string GetName() const;
    std::string GetNameWithoutNumber() const;
};
DESCRIBE(League, id, trophies)

struct GenericLeague {
    std::string id;
    int num = 0;

    std::string GetSprite() const;
    int GetNumber() const;
    std::string GetNumberString() const;
    std::string GetName() const;
    std::string GetNameWithoutNumber() const;
};
DESCRIBE(GenericLeague, id, num)

}
