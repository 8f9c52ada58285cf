// build-content SOURCE OUTPUT [--write-outlines]
//
// Turns content/ into the folder that the game reads (engine/content/ContentIndex.h tells its form): drawings
// into atlases, other files as they are. Only what has changed is built. Other builders write into folders of
// their own beside these, each with its index.xml; they are called in cmake/Content.cmake.
#include <cstdio>
#include <filesystem>
#include <set>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "tools/content/Atlas.h"
#include "tools/content/CountryNames.h"
#include "tools/content/Parallel.h"
#include "tools/content/PlainFiles.h"

namespace Brastel {

namespace {

std::vector<std::string> AtlasFolders(const std::string& artFolder) {
    std::vector<std::string> folders;
    for (const std::string& path : Files::Find(artFolder, "atlas.xml")) {
        folders.push_back(path.substr(0, path.rfind('/')));
    }
    return folders;
}

// Builds the atlases whose stamp isn't in the index of the last build, and takes the entries of
// the others over from that index. With writeOutlines all count as changed.
void BuildArt(
    const std::string& artFolder, const std::string& outputFolder, const std::string& cacheFolder,
    bool writeOutlines) {
    std::vector<std::unique_ptr<Atlas>> atlases;
    std::vector<Drawing> drawings;
    for (const std::string& folder : AtlasFolders(artFolder)) {
        atlases.push_back(std::make_unique<Atlas>(folder, artFolder));
        drawings.insert(drawings.end(), atlases.back()->Drawings().begin(), atlases.back()->Drawings().end());
    }
    DrawingCache cache(cacheFolder);

    pugi::xml_document old, index;
    // Without an index from before, the document stays empty, no stamp is found and each atlas is
    // built.
    old.load_file((outputFolder + "/index.xml").c_str());
    // Gives the old entry itself, not just a yes or no: an empty node counts as false, a found one
    // is copied into the new index further down.
    auto builtBefore = [&](const Atlas& atlas) {
        return old.document_element().find_child_by_attribute("Atlas", "stamp", atlas.Stamp().c_str());
    };
    std::vector<const Atlas*> changed;
    std::vector<Drawing> changedDrawings;
    for (const auto& atlas : atlases) {
        if (!writeOutlines && builtBefore(*atlas)) continue;
        changed.push_back(atlas.get());
        changedDrawings.insert(changedDrawings.end(), atlas->Drawings().begin(), atlas->Drawings().end());
    }
    // Unchanged atlases alone aren't enough to stop here. If one of five folders was removed, four
    // are unchanged but the old index has five entries, so the index is written anew and the pages
    // of the fifth are deleted.
    if (changed.empty() && std::ranges::distance(old.document_element()) == std::ssize(atlases)) return;

    // One call for all changed atlases, before any is built, so that their drawings can share
    // sheets.
    cache.Render(changedDrawings);
    // A document for each task: the threads never write to the same one, and the results keep the
    // order of `changed` whichever ends first.
    std::vector<pugi::xml_document> built(changed.size());
    InParallel(changed.size(), [&](size_t n) {
        if (writeOutlines) changed[n]->WriteOutlines(cache);
        changed[n]->Build(cache, outputFolder, built[n]);
    });
    pugi::xml_node root = index.append_child("Content");
    // Goes through all atlases, not only the changed ones, so the order in the index doesn't
    // depend on what was rebuilt.
    for (const auto& atlas : atlases) {
        auto found = std::ranges::find(changed, atlas.get());
        root.append_copy(
            found == changed.end() ? builtBefore(*atlas)
                                   : built[size_t(found - changed.begin())].first_child());
    }

    std::ostringstream text;
    index.save(text, "  ");
    Files::Write(outputFolder + "/index.xml", text.str());
    // Needs the drawings of all atlases: with the changed ones alone, the pictures of the others
    // would be lost from the cache.
    cache.KeepOnly(drawings);
    // Deletes pages that no entry names any longer. As the new index is already written, stopping
    // halfway leaves spare files, not entries without their page.
    std::set<std::string> pages = {"index.xml"};
    for (pugi::xml_node atlas : root) {
        for (pugi::xml_node page : atlas.children("Page")) pages.insert(page.attribute("file").value());
    }
    for (const std::string& name : Files::List(outputFolder)) {
        if (!pages.contains(name)) Files::Delete(outputFolder + "/" + name);
    }
}

}

}

// "en" for en.json.
static std::vector<std::string> LanguagesIn(const std::string& folder) {
    constexpr std::string_view ENDING = ".json";
    std::vector<std::string> languages;
    for (const std::string& name : Brastel::Files::List(folder)) {
        if (name.ends_with(ENDING)) languages.push_back(name.substr(0, name.size() - ENDING.size()));
    }
    return languages;
}

// Returns 2 for wrong arguments, 1 when a builder throws and 0 otherwise. The first exception
// keeps the builders after it from running.
int main(int count, char** arguments) {
    using namespace Brastel;
    bool writeOutlines = count == 4 && std::string_view(arguments[3]) == "--write-outlines";
    if (count != 3 && !writeOutlines) {
        std::fputs("build-content SOURCE OUTPUT [--write-outlines]\n", stderr);
        return 2;
    }
    std::string source = arguments[1], output = arguments[2];
    try {
        // The cache lies beside the output, as "out-cache" for "out", where the cleaning in
        // BuildPlainFiles doesn't reach it.
        BuildArt(source + "/art", output + "/art", output + "-cache", writeOutlines);
        BuildCountryNames(LanguagesIn(source + "/localization"), output + "/countries");
        BuildPlainFiles(source, output);
    } catch (...) {
        std::fprintf(stderr, "error: content: %s\n", Log::CurrentException().c_str());
        return 1;
    }
}
