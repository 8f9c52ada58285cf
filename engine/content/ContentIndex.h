// What the built content holds, by kind and address. Only the content room includes this.
//
// Every folder directly below the content folder that has an index.xml adds its entries:
//     <File kind="text" address="data/levels" file="levels.json"/>
//     <Atlas address="ui/main" ...> (engine/content/AtlasEntry.h) </Atlas>
#pragma once

#include <memory>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Brastel {

struct ContentEntry {
    std::string kind, address;
    std::string folder;  // of the index that names it
    pugi::xml_node node;

    std::string Path(const char* attribute = "file") const {
        return folder + "/" + node.attribute(attribute).value();
    }
};

class ContentIndex {
public:
    explicit ContentIndex(const std::string& contentFolder);

    const ContentEntry* Find(std::string_view kind, std::string_view address) const;
    const std::vector<ContentEntry>& Entries() const { return entries; }

private:
    void Read(const std::string& folder);
    void Add(std::string_view kind, std::string address, const std::string& folder, pugi::xml_node node);

    std::vector<std::unique_ptr<pugi::xml_document>> documents;
    std::vector<ContentEntry> entries;
    std::unordered_map<std::string, size_t> places;  // by kind and address
};

}
