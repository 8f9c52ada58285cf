/*
 * Holds the table of asset kinds and the functions that load them. Loading has two halves: a read
 * function works from the index entry and returns a closure, which later gets the Content and
 * hands over the asset. Sprites and textures read no file in the first half; their closures ask
 * Content for the atlas or sprite they come from. A kind is found by the type of the pointer asked
 * for, not by its name, as two kinds share the name "template".
 */
#include "engine/content/AssetKind.h"

#include <deque>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/ContentIndex.h"
#include "engine/content/Placeholders.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/TemplateBuilder.h"
#include "engine/files/Files.h"

namespace Brastel {

namespace {

FinishAsset ReadBytes(const ContentEntry& entry) {
    // The file is read here, in the first half; the closure only hands over the result.
    auto bytes = std::make_shared<Bytes>(Files::Read(entry.Path()));
    return [bytes](Content&) { return bytes; };
}

FinishAsset ReadText(const ContentEntry& entry) {
    auto text = std::make_shared<std::string>(Files::ReadText(entry.Path()));
    return [text](Content&) { return text; };
}

std::shared_ptr<TemplateFile> ReadXml(const ContentEntry& entry) {
    return std::make_shared<TemplateFile>(entry.node.attribute("file").value(), Files::Read(entry.Path()));
}

FinishAsset ReadTemplateFile(const ContentEntry& entry) {
    return [file = ReadXml(entry)](Content&) { return file; };
}

FinishAsset ReadTemplate(const ContentEntry& entry) {
    // The capture runs ReadXml at once, in the first half. Building waits for the closure, because
    // the builder needs the Content.
    return [file = ReadXml(entry), address = entry.address](Content& content) {
        TemplateBuilder builder(content);
        auto made = std::make_shared<Template>(address, builder.Build(file));
        // Problems are logged, not thrown: the template is still handed out.
        for (const std::string& problem : builder.problems) Log::Error(problem);
        return made;
    };
}

FinishAsset ReadAtlas(const ContentEntry& entry) {
    return [entry](Content&) { return std::make_shared<SpriteAtlas>(entry); };
}

FinishAsset ReadSprite(const ContentEntry& entry) {
    // The closure keeps its own copies of the strings and so doesn't depend on the entry's
    // lifetime.
    return [atlas = std::string(entry.node.parent().attribute("address").value()),
            name = std::string(entry.node.attribute("name").value())](Content& content) {
        return std::const_pointer_cast<Sprite>(content.Get<SpriteAtlas>(atlas)->GetSprite(name));
    };
}

FinishAsset ReadTexture(const ContentEntry& entry) {
    // A texture goes by the address of its sprite.
    return [address = entry.address](Content& content) { return content.Get<Sprite>(address)->texture; };
}

// Of an atlas, or of the atlas that a sprite or texture belongs to.
bool HasPictures(const ContentEntry& entry, Content& content) {
    pugi::xml_node atlas = entry.kind == "atlas" ? entry.node : entry.node.parent();
    return content.Get<SpriteAtlas>(atlas.attribute("address").value())->HasPictures();
}

// A deque, as whoever has found one keeps its address.
std::deque<AssetKind>& Kinds() {
    // Made on first use, so that Add works from static initialisers of other files, whatever their
    // order.
    static std::deque<AssetKind> kinds{
        {"template", AssetKind::PointersTo<Template>(), ReadTemplate,
         [](const std::string& address) -> std::shared_ptr<void> {
             return Placeholders::MakeTemplate(address);
         }},
        {"template", AssetKind::PointersTo<TemplateFile>(), ReadTemplateFile, nullptr},
        {"atlas", AssetKind::PointersTo<SpriteAtlas>(), ReadAtlas, nullptr, HasPictures},
        {"sprite", AssetKind::PointersTo<Sprite>(), ReadSprite,
         [](const std::string&) -> std::shared_ptr<void> {
             return std::const_pointer_cast<Sprite>(Sprite::Missing());
         },
         HasPictures},
        {"texture", AssetKind::PointersTo<Texture>(), ReadTexture,
         [](const std::string&) -> std::shared_ptr<void> { return Texture::Missing(); }, HasPictures},
        {"text", AssetKind::PointersTo<std::string>(), ReadText, nullptr},
        {"bytes", AssetKind::PointersTo<Bytes>(), ReadBytes, nullptr},
    };
    return kinds;
}

}

bool AssetKind::Add(AssetKind kind) {
    // Appending to a deque leaves references to its elements valid. The constant result lets a
    // call initialise a static variable.
    Kinds().push_back(std::move(kind));
    return true;
}

const AssetKind& AssetKind::Find(const std::type_info& pointerType) {
    for (const AssetKind& kind : Kinds()) {
        for (const std::type_info* pointer : kind.pointers) {
            // Compares the types rather than the addresses of their type_info, which may differ
            // for one type. The first match wins, so an added kind can't replace an earlier one
            // for the same pointer.
            if (*pointer == pointerType) return kind;
        }
    }
    throw ArgumentError(std::string("no content is kept as ") + pointerType.name());
}

}
