// What the built content holds, by kind and address. Only the content room includes this.
//
// The content folder and each folder directly below it may have an index.xml that adds entries:
//     <File kind="text" address="data/levels" file="levels.json"/>
//     <Atlas address="entities" sprites="">             a sprite has the addresses "entities[saw]" and "saw"
//         <Page file="entities-0.png" width="512" height="300"/>
//         <Sprite name="saw" page="0" area="2 2 64 64" pivot="0.5 0.5" pixelsPerUnit="64" border="0 0 0 0"
//             outlines="-0.5 -0.5 0.5 -0.5 0 0.5"/>     in pixels, but for the outlines (see Sprite)
//     </Atlas>
// An atlas with separate="true" has one page for each sprite, which is a texture at the sprite's address too.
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
