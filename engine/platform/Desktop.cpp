/*
 * Opens web addresses and folders by starting xdg-open, and shares text through the clipboard.
 */
#include "engine/platform/Desktop.h"

#include "engine/base/Log.h"
#include "engine/data/Text.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/Program.h"

namespace Brastel::Desktop {

namespace {

bool Open(const std::string& place) {
    if (Program::Start({"xdg-open", place})) return true;
    Log::Warning("the device has no xdg-open, which opens web pages and folders");
    return false;
}

}

bool OpenWebAddress(const std::string& address) {
    const std::string start = ToLower(address.substr(0, 8));
    if (start.starts_with("http://") || start == "https://") return Open(address);
    Log::Warning("this is not a web address: " + address);
    return false;
}

void ShareText(const std::string& text) { Clipboard::Set(text); }
// "/home/a/b.png" becomes "/home/a/".
void ShareFile(const std::string& path) { Open(path.substr(0, path.rfind('/') + 1)); }

}
