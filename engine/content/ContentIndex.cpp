/*
 * Reads the index files of the content folder and its direct subfolders into one list of entries,
 * with a map from kind and address to the place in that list. This happens in the constructor
 * alone; the index doesn't change afterwards, so a pointer from Find stays valid as long as the
 * index lives.
 */
#include "engine/content/ContentIndex.h"

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace Brastel {

namespace {

// The kind comes first, then a space: "text data/levels". One address can thus stand for assets of
// different kinds.
std::string KeyOf(std::string_view kind, std::string_view address) {
    std::string key;
    key.reserve(kind.size() + 1 + address.size());
    return key.append(kind).append(1, ' ').append(address);
}

}

ContentIndex::ContentIndex(const std::string& contentFolder) {
    std::vector<std::string> folders = {contentFolder};
    for (const std::string& name : Files::List(contentFolder)) folders.push_back(contentFolder + "/" + name);
    for (const std::string& folder : folders) {
        if (Files::Exists(folder + "/index.xml")) Read(folder);
    }
    if (entries.empty()) Log::Error("there is no content in " + contentFolder);
}

void ContentIndex::Read(const std::string& folder) {
    // The entries keep nodes that point into this document, so it has to live as long as they do.
    auto& document = documents.emplace_back(std::make_unique<pugi::xml_document>());
    std::string path = folder + "/index.xml";
    if (pugi::xml_parse_result result = document->load_file(path.c_str()); !result) {
        Log::Error("can't read " + path + ": " + result.description());
    }
    for (pugi::xml_node node : document->document_element().children()) {
        std::string address = node.attribute("address").value();
        if (std::string_view(node.name()) == "File") {
            Add(node.attribute("kind").value(), address, folder, node);
            continue;
        }
        Add("atlas", address, folder, node);
        std::string prefix = node.attribute("sprites").value();
        for (pugi::xml_node sprite : node.children("Sprite")) {
            std::string name = sprite.attribute("name").value();
            Add("sprite", prefix + name, folder, sprite);
            Add("sprite", address + "[" + name + "]", folder, sprite);
            if (node.attribute("separate")) Add("texture", prefix + name, folder, sprite);
        }
    }
}

void ContentIndex::Add(
    std::string_view kind, std::string address, const std::string& folder, pugi::xml_node node) {
    // The place is the one that push_back fills next. The first asset with a key stays; a later
    // one is reported and left out.
    if (!places.emplace(KeyOf(kind, address), entries.size()).second) {
        return Log::Error("two assets have the address \"" + address + "\"");
    }
    entries.push_back({std::string(kind), std::move(address), folder, node});
}

const ContentEntry* ContentIndex::Find(std::string_view kind, std::string_view address) const {
    auto found = places.find(KeyOf(kind, address));
    return found == places.end() ? nullptr : &entries[found->second];
}

}
