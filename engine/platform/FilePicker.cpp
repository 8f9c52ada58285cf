/*
 * Lets the player choose a file in a dialog run as a program of its own, and grants permission to
 * read without asking.
 */
#include "engine/platform/FilePicker.h"

#include "engine/base/Log.h"
#include "engine/platform/Program.h"

namespace Brastel::FilePicker {

// On a desktop the player's files are open to all of their programs.
Permission ReadPermission() { return Permission::GRANTED; }

Task<Permission> RequestReadPermission() {
    TaskSource<Permission> source;
    // Completed before it is handed out, so whoever awaits it has the answer already.
    source.Complete(Permission::GRANTED);
    return source.GetTask();
}

void OpenAppSettings() { Log::Info("this system has no settings for the game"); }

Task<std::string> Pick(const std::vector<std::string>& mimeTypes) {
    std::string patterns, types;
    for (const std::string& type : mimeTypes) {
        if (type == "application/octet-stream") {
            // This type stands for any file, so the filters gathered so far go as well.
            patterns = types = "";
            break;
        }
        // "image/png" adds " *.png"; the leading space of the whole list is cut off below.
        patterns += " *." + type.substr(type.find('/') + 1);
        types += (types.empty() ? "" : " ") + type;
    }
    std::vector<std::string> gnome = {"zenity", "--file-selection"},
                             kde = {"kdialog", "--getopenfilename", "."};
    if (!types.empty()) {
        gnome.push_back("--file-filter=" + patterns.substr(1));
        kde.push_back(types);
    }
    return Program::Ask({gnome, kde});
}

}
