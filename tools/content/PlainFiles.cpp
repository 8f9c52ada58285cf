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
constexpr Kind KINDS[] = {{".xml", "template"}, {".json", "text"}, {".txt", "text"},  {".bytes", "bytes"},
                          {".ttf", "bytes"},    {".otf", "bytes"}, {".ogg", "sound"}, {".wav", "sound"}};

constexpr std::string_view BUILT_OTHERWISE[] = {"art", "levels"};

std::string_view KindOf(const fs::path& path) {
    for (const Kind& kind : KINDS) {
        if (path.extension() == kind.ending) return kind.name;
    }
    throw InvalidDataError(path.string() + " is of no kind that content can hold");
}

bool IsUpToDate(const fs::path& source, const fs::path& copy) {
    std::error_code error;
    auto copied = fs::last_write_time(copy, error);
    return !error && copied >= fs::last_write_time(source) && fs::file_size(copy) == fs::file_size(source);
}

void DeleteOthers(const fs::path& folder, const std::set<fs::path>& kept) {
    std::vector<fs::path> old;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file() && !kept.contains(entry.path())) old.push_back(entry.path());
    }
    for (const fs::path& path : old) fs::remove(path);
}

}

void BuildPlainFiles(const std::string& contentFolder, const std::string& outputFolder) {
    std::vector<fs::path> sources;
    for (const auto& top : fs::directory_iterator(contentFolder)) {
        if (std::ranges::find(BUILT_OTHERWISE, top.path().filename()) != std::end(BUILT_OTHERWISE)) continue;
        if (top.is_regular_file()) sources.push_back(top.path());
        if (!top.is_directory()) continue;
        for (const auto& entry : fs::recursive_directory_iterator(top)) {
            if (entry.is_regular_file()) sources.push_back(entry.path());
        }
    }
    std::ranges::sort(sources);

    pugi::xml_document index;
    pugi::xml_node root = index.append_child("Content");
    std::set<fs::path> kept = {outputFolder + "/index.xml"};
    fs::create_directories(outputFolder);
    for (const fs::path& source : sources) {
        fs::path name = source.lexically_relative(contentFolder), copy = outputFolder / name;
        pugi::xml_node file = root.append_child("File");
        file.append_attribute("kind") = std::string(KindOf(source)).c_str();
        file.append_attribute("address") = fs::path(name).replace_extension().c_str();
        file.append_attribute("file") = name.c_str();
        kept.insert(copy);
        if (!IsUpToDate(source, copy)) Files::Copy(source, copy);
    }
    DeleteOthers(outputFolder, kept);
    std::ostringstream text;
    index.save(text, "  ");
    Files::Write(outputFolder + "/index.xml", text.str());
}

}
