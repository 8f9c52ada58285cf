/*
 * Mirrors a content folder into the output folder and writes index.xml, which gives the kind,
 * address and path of each file. BuildPlainFiles walks the source with FindFiles, copies what
 * IsUpToDate finds missing or stale, and remembers each copy in a set. A second walk over the
 * output removes what isn't in that set. Both walks pass over the same top folders, so what other
 * builders have written there stays.
 */
#include "tools/content/PlainFiles.h"

#include <algorithm>
#include <filesystem>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "engine/base/Error.h"
#include "engine/files/Files.h"

namespace Brastel {

namespace {

namespace fs = std::filesystem;

struct Kind {
    std::string_view ending, name;
};
// The first that fits counts.
constexpr Kind KINDS[] = {{"theme.xml", "text"}, {".xml", "template"}, {".json", "text"},
                          {".txt", "text"},      {".bytes", "bytes"},  {".ttf", "bytes"},
                          {".otf", "bytes"},     {".ogg", "sound"},    {".wav", "sound"}};

constexpr std::string_view BUILT_OTHERWISE[] = {"art",     "audio", "countries", "levels",
                                                "_Levels", "music", "sounds"};

std::string_view KindOf(const fs::path& path) {
    for (const Kind& kind : KINDS) {
        if (path.string().ends_with(kind.ending)) return kind.name;
    }
    // Ends the build before the index is written, so a stray file in the source can't go
    // unnoticed.
    throw InvalidDataError(path.string() + " is not a kind of file that content can hold");
}

bool IsUpToDate(const fs::path& source, const fs::path& copy) {
    // A missing copy sets the error instead of throwing, and then counts as out of date. The test
    // of the error comes first because file_size would throw for such a copy.
    std::error_code error;
    auto copied = fs::last_write_time(copy, error);
    return !error && copied >= fs::last_write_time(source) && fs::file_size(copy) == fs::file_size(source);
}

// All files of a folder but those in the folders that are built otherwise, in order.
std::vector<fs::path> FindFiles(const fs::path& folder) {
    std::vector<fs::path> files;
    for (const auto& top : fs::directory_iterator(folder)) {
        // Looks at the top level only: a folder "levels" deeper down is taken like others.
        if (std::ranges::find(BUILT_OTHERWISE, top.path().filename()) != std::end(BUILT_OTHERWISE)) continue;
        if (top.is_regular_file()) files.push_back(top.path());
        if (!top.is_directory()) continue;
        for (const auto& entry : fs::recursive_directory_iterator(top)) {
            if (entry.is_regular_file()) files.push_back(entry.path());
        }
    }
    // Directories are listed in no certain order; sorted, the index comes out the same each time.
    std::ranges::sort(files);
    return files;
}

}

void BuildPlainFiles(const std::string& contentFolder, const std::string& outputFolder) {
    pugi::xml_document index;
    pugi::xml_node root = index.append_child("Content");
    std::set<fs::path> kept = {outputFolder + "/index.xml"};
    fs::create_directories(outputFolder);
    for (const fs::path& source : FindFiles(contentFolder)) {
        fs::path name = source.lexically_relative(contentFolder), copy = outputFolder / name;
        pugi::xml_node file = root.append_child("File");
        file.append_attribute("kind") = std::string(KindOf(source)).c_str();
        file.append_attribute("address") = fs::path(name).replace_extension().c_str();
        file.append_attribute("file") = name.c_str();
        kept.insert(copy);
        if (!IsUpToDate(source, copy)) Files::Copy(source, copy);
    }
    // Removes copies whose source is gone. The index is in the set from the start, or it would be
    // deleted here too.
    for (const fs::path& file : FindFiles(outputFolder)) {
        if (!kept.contains(file)) fs::remove(file);
    }
    std::ostringstream text;
    index.save(text, "  ");
    Files::Write(outputFolder + "/index.xml", text.str());
}

}
