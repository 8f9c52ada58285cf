/*
 * Makes sprites from an atlas entry of the index and arranges when their pictures are read. The
 * constructor makes a page and a texture for each picture without reading pixels. GetSprite and
 * ReadAhead hand pages to a small pool of threads, and the function given to a texture calls
 * Page::Take, which waits for the pool or reads the file itself. Sprites hold the textures, while
 * pages know theirs only weakly.
 */
#include "engine/content/SpriteAtlas.h"

#include <algorithm>
#include <future>
#include <thread>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/content/ContentIndex.h"
#include "engine/draw/TextureStore.h"
#include "engine/files/Files.h"
#include "engine/files/ThreadPool.h"
#include "engine/object/FieldText.h"

namespace Brastel {

namespace {

// After a failure too, the picture has the size from the index, so that the areas of the sprites
// still lie within it.
Picture ReadPicture(const std::string& path, Vector2Int size) {
    try {
        Picture picture = DecodePicture(Files::Read(path));
        if (Vector2Int{picture.width, picture.height} == size) return picture;
        throw InvalidDataError("its size differs from the one in the index");
    } catch (...) {
        Log::Error("can't read the picture " + path + ": " + Log::CurrentException());
    }
    // Bright magenta, which nothing else is.
    Picture missing{size.x, size.y, Bytes(size_t(size.x) * size.y * 4, 255)};
    // A pixel has four bytes, with green at index 1: this leaves 255, 0, 255, 255.
    for (size_t n = 1; n < missing.pixels.size(); n += 4) missing.pixels[n] = 0;
    return missing;
}

// Pictures take most of the time in which a program starts, so they don't stand in line with other files.
ThreadPool& PictureReaders() {
    // Half the threads of the machine, but 1 to 4: 6 give 3, 16 give 4, and 0, which stands for an
    // unknown number, gives 1.
    static ThreadPool readers(std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 4));
    return readers;
}

template <class T>
T Read(pugi::xml_node node, const char* name, T usual) {
    if (pugi::xml_attribute attribute = node.attribute(name)) ParseField(attribute.value(), usual);
    return usual;
}

std::vector<std::vector<Vector2>> ReadOutlines(std::string_view text) {
    std::vector<std::vector<Vector2>> outlines;
    for (std::string_view part : SplitFieldList(text)) {
        std::vector<Vector2>& outline = outlines.emplace_back();
        // Takes two numbers at a time. In "-0.5 -0.5 0.5 -0.5" the spaces are at 4 and 9, so the
        // first point is the text before 9 and the next one starts at 10.
        for (size_t start = 0; start < part.size();) {
            size_t middle = part.find(' ', start);
            size_t end = std::min(part.find(' ', middle + 1), part.size());
            if (!ParseField(part.substr(start, end - start), outline.emplace_back())) outline.pop_back();
            start = end + 1;
        }
    }
    return outlines;
}

}

// A picture that is read in the background, or by whoever needs its pixels earlier.
struct SpriteAtlas::Page {
    std::string path;
    Vector2Int size;
    // Weak, because the function that the texture is given holds this page; a strong pointer could
    // close a circle.
    std::weak_ptr<Texture> texture;
    std::shared_future<std::shared_ptr<Picture>> picture;  // not valid: reading hasn't started

    void ReadAhead() {
        // A valid future means that the page was handed to the pool before, so that happens once
        // at most.
        if (picture.valid() || texture.expired()) return;
        auto promise = std::make_shared<std::promise<std::shared_ptr<Picture>>>();
        picture = promise->get_future().share();
        // A texture that is released before its turn is never read.
        PictureReaders().Add([promise, path = path, size = size, texture = texture] {
            promise->set_value(
                texture.expired() ? nullptr : std::make_shared<Picture>(ReadPicture(path, size)));
        });
    }
    // The pixels are moved out of what the pool has read, so that result serves one call.
    Picture Take() const { return picture.valid() ? std::move(*picture.get()) : ReadPicture(path, size); }
};

SpriteAtlas::SpriteAtlas(const ContentEntry& entry) {
    auto edge =
        Read(entry.node, "edge", std::string()) == "REPEAT" ? TextureEdge::REPEAT : TextureEdge::CLAMP;
    // Keeps the textures alive until the sprites have theirs. ReadAhead passes over a page whose
    // texture is gone.
    std::vector<std::shared_ptr<Texture>> textures;
    for (pugi::xml_node node : entry.node.children("Page")) {
        auto page = pages.emplace_back(std::make_shared<Page>());
        page->path = entry.folder + "/" + node.attribute("file").value();
        page->size = {node.attribute("width").as_int(1), node.attribute("height").as_int(1)};
        page->texture = textures.emplace_back(
            std::make_shared<Texture>(page->size, edge, [page] { return page->Take(); }));
    }
    onDemand = Read(entry.node, "onDemand", false);
    for (pugi::xml_node node : entry.node.children("Sprite")) {
        Sprite& sprite = sprites.emplace_back();
        sprite.name = node.attribute("name").value();
        size_t page = node.attribute("page").as_uint();
        sprite.texture = page < textures.size() ? textures[page] : Texture::Missing();
        sprite.area = Read(node, "area", Rect());
        sprite.pivot = Read(node, "pivot", sprite.pivot);
        sprite.pixelsPerUnit = Read(node, "pixelsPerUnit", sprite.pixelsPerUnit);
        Rect border = Read(node, "border", Rect());
        sprite.border = {border.x, border.y, border.width, border.height};
        sprite.outlines = ReadOutlines(node.attribute("outlines").value());
    }
    // GetSprite searches by halves and needs this order. The list must not change later, since
    // sprites are given out as pointers into it.
    std::ranges::sort(sprites, {}, &Sprite::name);
}

std::shared_ptr<const Sprite> SpriteAtlas::GetSprite(std::string_view name) const {
    auto found = std::ranges::lower_bound(
        sprites, name, {}, [](const Sprite& s) -> std::string_view { return s.name; });
    if (found == sprites.end() || found->name != name) return nullptr;
    if (!onDemand && TextureStore::Current()) {
        for (const auto& page : pages) {
            if (page->texture.lock() == found->texture) page->ReadAhead();
        }
    }
    // Points at the sprite but shares the ownership of the atlas, which therefore has to be held
    // by a shared_ptr itself.
    return {shared_from_this(), &*found};
}

void SpriteAtlas::ReadAhead() const {
    if (!TextureStore::Current()) return;
    for (const auto& page : pages) page->ReadAhead();
}

bool SpriteAtlas::HasPictures() const {
    // A page whose reading hasn't started counts as ready, and waiting for zero seconds asks
    // without blocking.
    return std::ranges::all_of(pages, [](const auto& page) {
        return !page->picture.valid() ||
               page->picture.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
}

}
