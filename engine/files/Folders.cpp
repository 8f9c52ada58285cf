/*
 * Works out the program's folders once, at the first call of any function here, from the
 * environment and the place of the executable. The getters return references into that one shared
 * object, and the setters change it without a lock, so a reference obtained earlier sees the new
 * value.
 */
#include "engine/files/Folders.h"

#include <cstdlib>
#include <filesystem>

namespace Brastel::Folders {

namespace {

// A relative path in the variable is ignored, as if it were unset; then the usual place below HOME
// is taken, or below /tmp without a HOME.
std::string HomeFolder(const char* variable, const char* usual) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/') return std::string(folder) + "/brastel";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : "/tmp") + usual + "/brastel";
}

// Beside the program or above it, which serves a build folder as well as a package.
std::string FindContent() {
    std::error_code error;
    std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    // The root is its own parent, which ends the search. From /a/build/bin it tries
    // /a/build/bin/content, /a/build/content, /a/content and /content; the last is returned even
    // when none exists.
    while (!std::filesystem::is_directory(folder / "content", error) && folder != folder.parent_path()) {
        folder = folder.parent_path();
    }
    return folder / "content";
}

struct All {
    std::string data = HomeFolder("XDG_DATA_HOME", "/.local/share");
    std::string cache = HomeFolder("XDG_CACHE_HOME", "/.cache");
    std::string content = FindContent();
    // Members are initialised in the order of their declaration, so `data` must stay above this
    // one.
    std::string dumps = data + "/dumps";
};

All& Get() {
    static All all;
    return all;
}

}

const std::string& Data() { return Get().data; }
const std::string& Cache() { return Get().cache; }
const std::string& Content() { return Get().content; }
const std::string& Dumps() { return Get().dumps; }

void SetData(std::string folder) {
    // Comes first because the next line moves `folder` away.
    Get().dumps = folder + "/dumps";
    Get().data = std::move(folder);
}
void SetCache(std::string folder) { Get().cache = std::move(folder); }
void SetContent(std::string folder) { Get().content = std::move(folder); }

}
