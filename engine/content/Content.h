// Everything that came with the program, by exact address: templates, pictures, sounds, texts, levels.
//
//     ContentLoadHandle<Template> skin = Content::Current().Load<Template>("prefabs/skins/robot");
//     std::shared_ptr<Template> row = Content::Current().Get<Template>("rows/friend");
//
// Addresses are keys of an index that is made when content is built, never paths: whatever an id from outside
// holds, it finds an entry or nothing. An asset is loaded once for all who ask and freed after the last of
// them. The types that can be asked for: Template, Sprite, SpriteAtlas, Texture,
// SoundClip, std::string (a text), Bytes.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/content/ContentLoadHandle.h"

namespace Brastel {

class Scene;

class Content {
public:
    Content();  // reads the index; use Current()
    ~Content();

    static Content& Current();  // that of the current runtime

    // Completes in a later frame, without an asset when there is none.
    template <class T>
    ContentLoadHandle<T> Load(std::string_view address) {
        return ContentLoadHandle<T>(LoadAsset(typeid(std::shared_ptr<T>), address));
    }

    // The asset at once, read on the spot if need be. For what must be there before the next step; a missing
    // picture, sound or template gives a placeholder that can be seen, anything else null.
    template <class T>
    std::shared_ptr<T> Get(std::string_view address) {
        return std::static_pointer_cast<T>(GetAsset(typeid(std::shared_ptr<T>), address));
    }

    template <class T>
    bool Has(std::string_view address) const {
        return HasAsset(typeid(std::shared_ptr<T>), address);
    }

    // Adds a scene with a copy of the template at the address, all of it made before any hook runs. Releasing
    // the handle removes the scene.
    ContentLoadHandle<Scene> LoadScene(std::string_view address);

    // By the type of the pointer that holds the asset; for templates, which know fields by their type.
    std::shared_ptr<ContentLoadState> LoadAsset(const std::type_info& pointerType, std::string_view address);
    std::shared_ptr<void> GetAsset(const std::type_info& pointerType, std::string_view address);
    bool HasAsset(const std::type_info& pointerType, std::string_view address) const;

    // All addresses of a type, in the order of the index.
    template <class T>
    std::vector<std::string> Addresses() const {
        return AssetAddresses(typeid(std::shared_ptr<T>));
    }
    std::vector<std::string> AssetAddresses(const std::type_info& pointerType) const;

    // Templates name what shows things beside what simulates them. A program that has no such components sets
    // this at its start, and they are left out without a word.
    static inline bool SkipsUnknownParts = false;

    // What was loaded last is kept for a while, so that a picture that is scrolled away and back isn't read
    // twice. This lets go of it.
    void ReleaseUnused();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}
