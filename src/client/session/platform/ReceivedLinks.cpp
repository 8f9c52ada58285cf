// Between two programs a link is a file, in a folder that the running one empties.
#include "src/client/session/platform/ReceivedLinks.h"

#include <chrono>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/FolderLock.h"
#include "engine/files/Folders.h"
#include "engine/platform/Application.h"

namespace Brastel::ReceivedLinks {

namespace {

// With a look every 20 ms, 2.5 seconds allow for about 125 looks, during which the start of this
// program is held up.
constexpr std::chrono::milliseconds LONGEST_WAIT{2500}, PAUSE{20};
constexpr size_t LONGEST_LINK = 2000;

// Files that are still being written end otherwise.
constexpr std::string_view ENDING = ".link";

std::string Folder() { return Folders::Data() + "/links"; }

// The link of this program's own start, kept from HandOver until the first Take.
std::string ownLink;

bool IsAnotherRunning() {
    try {
        // The lock is a mere test and is released on return. Errors other than FolderInUseError go
        // on to HandOver, which then keeps the link here.
        const FolderLock lock(Folders::Data());
        return false;
    } catch (const FolderInUseError&) {
        return true;
    }
}

// Waits until it is taken.
bool Pass(const std::string& link) {
    // A new Guid for each link keeps two starts at the same moment from overwriting each other's
    // file.
    const std::string path = Folder() + "/" + Random::Guid() + std::string(ENDING);
    Files::Write(path, link);
    const auto end = std::chrono::steady_clock::now() + LONGEST_WAIT;
    while (std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(PAUSE);
        if (!Files::Exists(path)) return true;
    }
    return false;  // the other one is busy, and finds it later
}

}

bool HandOver() {
    const std::string link = Application::ArgumentAfter("-link");
    if (link.empty()) return false;
    try {
        // On this path ownLink stays empty, because the file carries the link.
        if (IsAnotherRunning()) return Pass(link);
    } catch (...) {
        Log::Error("a link can't be handed over: " + Log::CurrentException());
    }
    ownLink = link;
    return false;
}

std::vector<std::string> Take() {
    std::vector<std::string> links;
    if (!ownLink.empty()) links.push_back(std::exchange(ownLink, ""));
    for (const std::string& name : Files::List(Folder())) {
        if (!name.ends_with(ENDING)) continue;
        const std::string path = Folder() + "/" + name;
        try {
            std::string link = Files::ReadText(path);
            // Deleting is also the sign that Pass waits for. It comes before the length is
            // checked, so an overlong link is removed as well, and if it fails, the link isn't
            // taken this time. Errors are caught per file, so the others still get their turn.
            Files::Delete(path);
            if (link.size() <= LONGEST_LINK) links.push_back(std::move(link));
        } catch (...) {
            Log::Error("can't take a link: " + Log::CurrentException());
        }
    }
    return links;
}

}
