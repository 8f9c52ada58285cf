#include "engine/content/AssetKind.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/ContentIndex.h"
#include "engine/content/Placeholders.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/TemplateBuilder.h"
#include "engine/files/Files.h"
#include "engine/sound/SoundClip.h"

namespace Brastel {

namespace {

template <class T>
std::vector<const std::type_info*> PointersTo() {
    return {&typeid(std::shared_ptr<T>), &typeid(std::shared_ptr<const T>)};
}

FinishAsset ReadBytes(const ContentEntry& entry) {
    auto bytes = std::make_shared<Bytes>(Files::Read(entry.Path()));
    return [bytes](Content&) { return bytes; };
}

FinishAsset ReadText(const ContentEntry& entry) {
    auto text = std::make_shared<std::string>(Files::ReadText(entry.Path()));
    return [text](Content&) { return text; };
}

FinishAsset ReadSound(const ContentEntry& entry) {
    std::shared_ptr<SoundClip> clip = SoundClip::Read(Files::Read(entry.Path()), entry.address);
    return [clip](Content&) { return clip; };
}

std::shared_ptr<TemplateFile> ReadXml(const ContentEntry& entry) {
    return std::make_shared<TemplateFile>(entry.node.attribute("file").value(), Files::Read(entry.Path()));
}

FinishAsset ReadTemplateFile(const ContentEntry& entry) {
    return [file = ReadXml(entry)](Content&) { return file; };
}

FinishAsset ReadTemplate(const ContentEntry& entry) {
    return [file = ReadXml(entry), address = entry.address](Content& content) {
        TemplateBuilder builder(content);
        auto made = std::make_shared<Template>(address, builder.Build(file));
        for (const std::string& problem : builder.problems) Log::Error(problem);
        return made;
    };
}

FinishAsset ReadAtlas(const ContentEntry& entry) {
    return [entry](Content&) { return std::make_shared<SpriteAtlas>(entry); };
}

FinishAsset ReadSprite(const ContentEntry& entry) {
    return [atlas = std::string(entry.node.parent().attribute("address").value()),
            name = std::string(entry.node.attribute("name").value())](Content& content) {
        return std::const_pointer_cast<Sprite>(content.Get<SpriteAtlas>(atlas)->GetSprite(name));
    };
}

FinishAsset ReadTexture(const ContentEntry& entry) {
    return [address = entry.address](Content& content) { return content.Get<Sprite>(address)->texture; };
}

// Of an atlas, or of the atlas that a sprite or texture belongs to.
bool HasPictures(const ContentEntry& entry, Content& content) {
    pugi::xml_node atlas = entry.kind == "atlas" ? entry.node : entry.node.parent();
    return content.Get<SpriteAtlas>(atlas.attribute("address").value())->HasPictures();
}

const AssetKind KINDS[] = {
    {"template", PointersTo<Template>(), ReadTemplate,
     [](const std::string& address) -> std::shared_ptr<void> { return Placeholders::MakeTemplate(address); }},
    {"template", PointersTo<TemplateFile>(), ReadTemplateFile, nullptr},
    {"atlas", PointersTo<SpriteAtlas>(), ReadAtlas, nullptr, HasPictures},
    {"sprite", PointersTo<Sprite>(), ReadSprite,
     [](const std::string&) -> std::shared_ptr<void> {
         return std::const_pointer_cast<Sprite>(Sprite::Missing());
     },
     HasPictures},
    {"texture", PointersTo<Texture>(), ReadTexture,
     [](const std::string&) -> std::shared_ptr<void> { return Texture::Missing(); }, HasPictures},
    {"sound", PointersTo<SoundClip>(), ReadSound,
     [](const std::string&) -> std::shared_ptr<void> { return SoundClip::Missing(); }},
    {"text", PointersTo<std::string>(), ReadText, nullptr},
    {"bytes", PointersTo<Bytes>(), ReadBytes, nullptr},
};

}

const AssetKind& AssetKind::Find(const std::type_info& pointerType) {
    for (const AssetKind& kind : KINDS) {
        for (const std::type_info* pointer : kind.pointers) {
            if (*pointer == pointerType) return kind;
        }
    }
    throw ArgumentError(std::string("no content is kept as ") + pointerType.name());
}

}
