// Links that the device hands to the program: "-link ADDRESS" at its start. When the program is running
// already, it takes the link over, and the second start ends.
#pragma once

#include <string>
#include <vector>

namespace Brastel::ReceivedLinks {

// For the start of the program: whether another one, with the same data folder, has taken the link. Else it
// is the first that Take gives here.
bool HandOver();

// What has come since the last time.
std::vector<std::string> Take();

}
