// Hands something over to the rest of the device: a web address, a file, a link to share.
#pragma once

#include <string>

namespace Brastel::Desktop {

// In the player's browser. Addresses come from servers and other players, so anything but http and https is
// refused. False, and a line in the log, when it can't be opened.
bool OpenWebAddress(const std::string& address);

// A desktop has no share sheet. A text goes to the clipboard; a file is shown in its folder, from where it
// can be dragged anywhere.
void ShareText(const std::string& text);
void ShareFile(const std::string& path);

}
