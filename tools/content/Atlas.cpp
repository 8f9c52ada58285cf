/*
 * Turns a folder of drawings into texture pages and an index entry that tells where each sprite
 * lies on them. The constructor reads the settings and drawings and derives the stamp, so a caller
 * can compare stamps before any picture is loaded. Build takes the pictures from the cache, adds
 * rims, places everything on pages and describes the sprites last, because a description needs the
 * page's number and height. WriteOutlines loads pictures the same way but keeps just their
 * polygons. Both need a DrawingCache whose Render has already run for these drawings. Pictures are
 * stored from the top row down, while the index counts from the lower left.
 */
#include "tools/content/Atlas.h"

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <sstream>

#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/object/FieldText.h"
#include "tools/content/Outline.h"

namespace Brastel {

namespace {

constexpr int PAGE_SIDE = 2048;  // what every device can draw from
constexpr int GAP = 2;           // between pictures, so that none shows at the edge of another
// Of the polygons for colliders, in units of the world.
constexpr float OUTLINE_TOLERANCE = 0.025f;

// Part of the stamp: raise it when the same drawings shall give another result.
constexpr const char* VERSION = "2";

// Six significant digits keep the binary tail of a float out of the index: 0.1f becomes "0.1" and
// 96 stays "96".
std::string ToText(float value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", value);
    return text;
}

// Looks at the sprite's own attribute first, then at the one for the whole atlas, and leaves
// `usual` as it came when neither exists. An attribute that is present but can't be parsed throws
// and doesn't fall back. Pass {} as `common` for what may stand in one place only.
template <class T>
T Setting(pugi::xml_node own, pugi::xml_node common, const char* name, T usual) {
    pugi::xml_attribute attribute = own.attribute(name) ? own.attribute(name) : common.attribute(name);
    if (attribute && !ParseField(attribute.value(), usual)) {
        throw InvalidDataError(
            std::string(name) + "=\"" + attribute.value() + "\" in an atlas.xml doesn't fit");
    }
    return usual;
}

// The files by the names of their sprites. What begins with "_" is only there for others to take.
std::map<std::string, std::string> FilesOf(const std::string& folder, pugi::xml_node settings) {
    // Without a "drawings" attribute this is the folder itself with a slash at its end. It is then
    // listed twice, which gives the same names again.
    std::string drawn = settings.attribute("drawings").value();
    if (!drawn.starts_with('/')) drawn = folder + "/" + drawn;
    std::map<std::string, std::string> files;
    // The atlas's own folder comes second, so its file replaces one of the same name from the
    // shared folder.
    for (const std::string& place : {drawn, folder}) {
        for (const std::string& file : Files::List(place)) {
            if (file.ends_with(".svg")) files[file.substr(0, file.size() - 4)] = place + "/" + file;
        }
    }
    // Second names are resolved while the files with "_" are still in the map, so drawing="_base"
    // works. Erasing those files has to stay the last step.
    for (pugi::xml_node sprite : settings.children("Sprite")) {
        const char* drawing = sprite.attribute("drawing").value();
        if (*drawing == 0) continue;
        if (!files.contains(drawing)) throw InvalidDataError(drawn + " has no " + drawing + ".svg");
        files[sprite.attribute("name").value()] = files[drawing];
    }
    std::erase_if(files, [](const auto& file) { return file.first.starts_with('_'); });
    return files;
}

// The box around everything that can be seen, a pixel wider.
void Trim(Picture& picture, Vector2Int& corner) {
    // The limits start crossed over. If no pixel has any alpha they stay so, and the function
    // returns with picture and corner untouched.
    int left = picture.width, right = 0, top = picture.height, bottom = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.pixels[(size_t(y) * picture.width + x) * 4 + 3] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    if (left >= right) return;
    // The extra pixel stops at the picture's edge. If columns 10 to 19 of 100 are visible, left
    // goes from 10 to 9 and right from 20 to 21, which makes 12 columns.
    left = std::max(left - 1, 0);
    top = std::max(top - 1, 0);
    right = std::min(right + 1, picture.width);
    bottom = std::min(bottom + 1, picture.height);
    Picture trimmed{right - left, bottom - top, {}};
    for (int y = top; y < bottom; ++y) {
        auto row = picture.pixels.begin() + (std::ptrdiff_t(y) * picture.width + left) * 4;
        trimmed.pixels.insert(trimmed.pixels.end(), row, row + trimmed.width * 4);
    }
    // Measured from the upper left of the untrimmed picture. Load needs it to find the drawing's
    // origin again.
    corner = {left, top};
    picture = std::move(trimmed);
}

// The shape in white, grown by a radius on all sides; `margin` pixels are added there.
Picture Grown(const Picture& shape, float radius, int margin) {
    Picture grown{shape.width + 2 * margin, shape.height + 2 * margin, {}};
    // Clear pixels are white too, so that blending between neighbouring pixels doesn't darken the
    // edge.
    grown.pixels.assign(size_t(grown.width) * size_t(grown.height) * 4, 255);
    for (size_t n = 3; n < grown.pixels.size(); n += 4) grown.pixels[n] = 0;
    // Everything outside the shape counts as clear, so pixels at the border of the picture are
    // treated as an edge and spread as well.
    auto alphaAt = [&](int x, int y) -> int {
        if (x < 0 || y < 0 || x >= shape.width || y >= shape.height) return 0;
        return shape.pixels[(size_t(y) * size_t(shape.width) + size_t(x)) * 4 + 3];
    };
    // Takes the greater alpha and doesn't add, so overlapping discs don't build up and the order
    // of the pixels doesn't matter.
    auto raise = [&](int x, int y, float alpha) {
        uint8_t& pixel = grown.pixels[(size_t(y) * size_t(grown.width) + size_t(x)) * 4 + 3];
        pixel = std::max(pixel, uint8_t(alpha));
    };
    for (int y = 0; y < shape.height; ++y) {
        for (int x = 0; x < shape.width; ++x) {
            const int alpha = alphaAt(x, y);
            if (alpha == 0) continue;
            raise(x + margin, y + margin, float(alpha));
            // Only pixels beside one that isn't fully opaque spread a disc. Each disc costs (2 *
            // margin + 1) squared steps, 225 for a margin of 7, which would be wasted inside large
            // shapes.
            const bool isInside = alphaAt(x - 1, y) == 255 && alphaAt(x + 1, y) == 255 &&
                                  alphaAt(x, y - 1) == 255 && alphaAt(x, y + 1) == 255;
            if (isInside) continue;
            for (int dy = -margin; dy <= margin; ++dy) {
                for (int dx = -margin; dx <= margin; ++dx) {
                    // The disc fades over one pixel around the radius. With a radius of 3, a pixel
                    // 2 away gets the full alpha, one 3 away gets half and one 4 away gets none.
                    // The margin must therefore reach at least half a pixel beyond the radius.
                    const float beyond = std::sqrt(float(dx * dx + dy * dy)) - radius;
                    raise(
                        x + margin + dx, y + margin + dy,
                        float(alpha) * std::clamp(0.5f - beyond, 0.0f, 1.0f));
                }
            }
        }
    }
    return grown;
}

// Overwrites and doesn't blend. The source has to fit at this place; Pack ensures that by sizing
// the page from the same rectangles.
void Copy(const Picture& source, Picture& target, int left, int top) {
    for (int y = 0; y < source.height; ++y) {
        std::memcpy(
            &target.pixels[(size_t(top + y) * target.width + left) * 4],
            &source.pixels[size_t(y) * source.width * 4], size_t(source.width) * 4);
    }
}

}

// What an atlas says of one drawing, and its picture.
struct Atlas::Sprite {
    std::string name;
    Picture picture;
    Vector2 origin;  // of the drawing, in pixels of the picture from its lower left corner
    // Points into the atlas's settings document. It is a null node when atlas.xml has no entry for
    // the sprite, and Setting then falls back to the common values.
    pugi::xml_node settings;
    // Pixels for a unit of the drawing, after the size was rounded up to whole pixels.
    float scale;
    // In pixels from the upper left corner of the page; Describe turns them over.
    int page = 0, left = 0, top = 0;
};

// The folder must lie below contentFolder, because the name is what follows it and one separator:
// "content/ui/menu" in "content" is called "ui/menu".
Atlas::Atlas(const std::string& folder, const std::string& contentFolder)
    : folder(folder), name(folder.substr(contentFolder.size() + 1)) {
    std::string text = Files::ReadText(folder + "/atlas.xml"), outlineText;
    if (!settings.load_buffer(text.data(), text.size()))
        throw InvalidDataError(folder + "/atlas.xml is not valid XML");
    if (Files::Exists(folder + "/outlines.xml")) {
        outlineText = Files::ReadText(folder + "/outlines.xml");
        if (!outlines.load_buffer(outlineText.data(), outlineText.size())) {
            throw InvalidDataError(folder + "/outlines.xml is not valid XML");
        }
    }
    // Each result is the seed of the next, so the version, both XML texts and all drawings end up
    // in one number. A folder without outlines.xml counts as one with an empty text.
    uint64_t fingerprint = Fingerprint(VERSION, Fingerprint(text, Fingerprint(outlineText)));
    bool withParts = Setting(settings.document_element(), {}, "parts", false);
    // The map is sorted by name, so neither the stamp nor the order of the sprites depends on the
    // order in which the files were listed.
    for (const auto& [spriteName, path] : FilesOf(folder, settings.document_element())) {
        // The scale is looked up by the name of the whole drawing, and its parts are drawn with
        // the same one.
        float scale = Setting(SettingsOf(spriteName), settings.document_element(), "scale", 2.0f);
        for (Drawing& drawing : Drawing::Read(path, spriteName, scale, withParts)) {
            // The name is mixed in too, so renaming a drawing changes the stamp. This has to come
            // before the move below, which empties the name.
            fingerprint = Fingerprint(drawing.name + std::to_string(drawing.fingerprint), fingerprint);
            drawings.push_back(std::move(drawing));
        }
    }
    stamp = std::to_string(fingerprint);
}

// Gives a null node for a sprite without an entry. All its attributes are missing, which Setting
// takes as "use the common value".
pugi::xml_node Atlas::SettingsOf(const std::string& sprite) const {
    return settings.document_element().find_child_by_attribute("Sprite", "name", sprite.c_str());
}

void Atlas::Build(const DrawingCache& cache, const std::string& outputFolder, pugi::xml_node index) const {
    pugi::xml_node common = settings.document_element();
    pugi::xml_node atlas = index.append_child("Atlas");
    // Handed on unread; the build itself doesn't depend on them.
    for (const char* attribute : {"address", "sprites", "edge", "onDemand"}) {
        if (common.attribute(attribute)) atlas.append_copy(common.attribute(attribute));
    }
    bool separate = Setting(common, {}, "separate", false);
    if (separate) atlas.append_attribute("separate") = true;
    atlas.append_attribute("stamp") = stamp.c_str();

    std::vector<Sprite> sprites;
    const float rim = Setting(common, {}, "rims", 0.0f);
    for (const Drawing& drawing : drawings) {
        sprites.push_back(Load(drawing, cache));
        // RimOf returns a finished sprite before push_back may move the vector's contents, so the
        // reference to back() is still good while it is used.
        if (rim > 0 && drawing.part == "body") sprites.push_back(RimOf(sprites.back(), rim));
    }
    // Both ways set the page of each sprite; Pack also sets its place there.
    std::vector<Picture> pages = separate ? KeepApart(sprites) : Pack(sprites);
    for (size_t n = 0; n < pages.size(); ++n) {
        std::string file = name + "-" + std::to_string(n) + ".png";
        // A name may contain folders, but the pages lie side by side: page 0 of "ui/menu" becomes
        // "ui-menu-0.png".
        std::ranges::replace(file, '/', '-');
        Files::Write(outputFolder + "/" + file, EncodePng(pages[n]));
        pugi::xml_node page = atlas.append_child("Page");
        page.append_attribute("file") = file.c_str();
        page.append_attribute("width") = pages[n].width;
        page.append_attribute("height") = pages[n].height;
    }
    for (const Sprite& sprite : sprites) Describe(sprite, pages[size_t(sprite.page)].height, atlas);
}

Atlas::Sprite Atlas::Load(const Drawing& drawing, const DrawingCache& cache) const {
    Sprite sprite;
    sprite.name = drawing.name;
    sprite.settings = SettingsOf(sprite.name);
    sprite.picture = cache.Load(drawing);
    // Not the scale that was asked for, but the one that came out. A box 33 wide at 1.5 needs 49.5
    // pixels, is drawn 50 wide and so has a scale of 1.515.
    sprite.scale = static_cast<float>(drawing.size.x) / drawing.box.width;
    Vector2Int corner;
    // A part is drawn in the full size of its drawing and is mostly empty around the group. Whole
    // drawings keep their box, so that space left in them on purpose stays.
    if (!drawing.part.empty()) Trim(sprite.picture, corner);
    float top = static_cast<float>(corner.y + sprite.picture.height);
    // The drawing's y points down and the origin's y points up, hence the different signs. An
    // untrimmed box of -20 -30 40 60 at scale 2 is 80 by 120 pixels: x is 40 and y is 120 - 60 =
    // 60.
    sprite.origin = {
        -drawing.box.x * sprite.scale - static_cast<float>(corner.x), top + drawing.box.y * sprite.scale};
    return sprite;
}

// The rim is a copy of the body, so it also takes over the settings found under the body's name,
// such as pivot and unit.
Atlas::Sprite Atlas::RimOf(const Sprite& body, float width) const {
    Sprite rim = body;
    const float radius = width * body.scale;
    // One pixel more than the radius leaves room for the soft edge in Grown. A width of 3 at scale
    // 2 gives a radius of 6 and a margin of 7.
    const int margin = static_cast<int>(std::ceil(radius)) + 1;
    rim.name = body.name.substr(0, body.name.rfind('_')) + "_rim";
    rim.picture = Grown(body.picture, radius, margin);
    // The picture grew by the margin on the left and below as well, so the same point of the
    // drawing now lies that much further in.
    rim.origin = body.origin + Vector2(float(margin), float(margin));
    return rim;
}

std::vector<Picture> Atlas::KeepApart(std::vector<Sprite>& sprites) {
    std::vector<Picture> pages;
    for (Sprite& sprite : sprites) {
        sprite.page = static_cast<int>(pages.size());
        // Copied and not moved, because Describe still needs the sprite's picture for its size and
        // outline.
        pages.push_back(sprite.picture);
    }
    return pages;
}

std::vector<Picture> Atlas::Pack(std::vector<Sprite>& sprites) const {
    std::vector<stbrp_rect> left;
    for (size_t n = 0; n < sprites.size(); ++n) {
        const Picture& picture = sprites[n].picture;
        // Whatever passes here fits on an empty full page, so each round below places at least one
        // picture and the loop ends.
        if (std::max(picture.width, picture.height) + 2 * GAP > PAGE_SIDE) {
            throw InvalidDataError(folder + "/" + sprites[n].name + ".svg is too large for an atlas");
        }
        // The gap is added once to each rectangle, and the picture is later shifted by one gap
        // inside it. A picture 60 wide gets a rectangle of 62 and lies at 2 to 61, and the next
        // one starts at 64. The index is kept as id, because positions in `left` change once
        // placed rectangles are erased.
        left.push_back({static_cast<int>(n), picture.width + GAP, picture.height + GAP, 0, 0, 0});
    }
    std::vector<Picture> pages;
    while (!left.empty()) {
        // The smallest square that holds all that is left, else a full page of it.
        std::vector<stbrp_node> nodes(PAGE_SIDE);
        // Each try packs all rectangles anew and overwrites the result of the one before. If even
        // the largest side can't hold them all, that last result stays and was_packed tells which
        // ones found a place.
        for (int side = 128; side <= PAGE_SIDE; side += 128) {
            stbrp_context context;
            stbrp_init_target(&context, side - GAP, side - GAP, nodes.data(), static_cast<int>(nodes.size()));
            if (stbrp_pack_rects(&context, left.data(), static_cast<int>(left.size()))) break;
        }
        // The page is cut to what is used, so it need be neither square nor a multiple of 128.
        int width = 0, height = 0;
        for (const stbrp_rect& rect : left) {
            if (!rect.was_packed) continue;
            width = std::max(width, rect.x + rect.w + GAP);
            height = std::max(height, rect.y + rect.h + GAP);
        }
        Picture& page = pages.emplace_back(Picture{width, height, Bytes(size_t(width) * height * 4)});
        for (const stbrp_rect& rect : left) {
            if (!rect.was_packed) continue;
            Sprite& sprite = sprites[size_t(rect.id)];
            sprite.page = static_cast<int>(pages.size()) - 1;
            sprite.left = rect.x + GAP;
            sprite.top = rect.y + GAP;
            Copy(sprite.picture, page, sprite.left, sprite.top);
        }
        std::erase_if(left, [](const stbrp_rect& rect) { return rect.was_packed; });
    }
    return pages;
}

void Atlas::Describe(const Sprite& sprite, int pageHeight, pugi::xml_node atlas) const {
    pugi::xml_node common = settings.document_element(), node = atlas.append_child("Sprite");
    const Picture& picture = sprite.picture;
    node.append_attribute("name") = sprite.name.c_str();
    // Left out for the first page, so a missing attribute means page 0.
    if (sprite.page > 0) node.append_attribute("page") = sprite.page;
    std::ostringstream area;
    // The y is turned over to count from the bottom: on a page 256 high, a picture 60 high with
    // its top at 2 gets 256 - 2 - 60 = 194.
    area << sprite.left << ' ' << pageHeight - sprite.top - picture.height << ' ' << picture.width << ' '
         << picture.height;
    node.append_attribute("area") = area.str().c_str();

    if (Vector2 pivot = PivotOf(sprite); pivot != Vector2(0.5f, 0.5f)) {
        node.append_attribute("pivot") = (ToText(pivot.x) + " " + ToText(pivot.y)).c_str();
    }
    float unit = Setting(sprite.settings, common, "unit", 1.0f);
    node.append_attribute("pixelsPerUnit") = ToText(unit * sprite.scale).c_str();
    // Read from the sprite's own entry only; a border on the whole atlas has no effect. The four
    // fields of the Rect hold left, bottom, right and top, and 12 units at scale 2 become 24
    // pixels.
    if (sprite.settings.attribute("border")) {
        Rect border = Setting(sprite.settings, {}, "border", Rect());
        node.append_attribute("border") =
            (ToText(border.x * sprite.scale) + " " + ToText(border.y * sprite.scale) + " " +
             ToText(border.width * sprite.scale) + " " + ToText(border.height * sprite.scale))
                .c_str();
    }
    if (std::string outline = OutlineOf(sprite); !outline.empty()) {
        node.append_attribute("outlines") = outline.c_str();
    }
}

// Polygons parted by commas, in units around the pivot.
std::string Atlas::OutlineOf(const Sprite& sprite) const {
    pugi::xml_node common = settings.document_element();
    if (!Setting(sprite.settings, common, "outlines", false)) return "";
    pugi::xml_node written =
        outlines.document_element().find_child_by_attribute("Sprite", "name", sprite.name.c_str());
    // What stands in outlines.xml goes before tracing and is handed on as it is.
    if (written) return written.attribute("outlines").value();

    float pixelsPerUnit = Setting(sprite.settings, common, "unit", 1.0f) * sprite.scale;
    Vector2 pivot = PivotOf(sprite) * Vector2(sprite.picture.width, sprite.picture.height);
    auto round = [](float value) { return ToText(std::round(value * 1000) / 1000); };
    std::string text;
    // The tolerance has to be in pixels here: with 96 pixels for a unit it is 0.025 * 96 = 2.4.
    for (const auto& outline : TraceOutlines(sprite.picture, OUTLINE_TOLERANCE * pixelsPerUnit)) {
        if (!text.empty()) text += ",";
        for (Vector2 point : outline) {
            Vector2 place = (point - pivot) / pixelsPerUnit;
            // Only the very first point goes without a space in front, so a new polygon starts
            // with ", ".
            text += (text.empty() ? "" : " ") + round(place.x) + " " + round(place.y);
        }
    }
    return text;
}

Vector2 Atlas::PivotOf(const Sprite& sprite) const {
    pugi::xml_node common = settings.document_element();
    // Asked for as text first, because "origin" isn't a pair of numbers and the last line would
    // throw on it.
    if (Setting(sprite.settings, common, "pivot", std::string()) == "origin") {
        return sprite.origin * Vector2(1.0f / sprite.picture.width, 1.0f / sprite.picture.height);
    }
    return Setting(sprite.settings, common, "pivot", Vector2(0.5f, 0.5f));
}

// OutlineOf returns existing entries unchanged, so writing the file anew keeps them and adds
// traced ones for sprites without an entry. This object still holds the outlines and the stamp
// from its construction; only a new Atlas sees the written file.
void Atlas::WriteOutlines(const DrawingCache& cache) const {
    pugi::xml_document written;
    pugi::xml_node root = written.append_child("Outlines");
    for (const Drawing& drawing : drawings) {
        Sprite sprite = Load(drawing, cache);
        std::string outline = OutlineOf(sprite);
        if (outline.empty()) continue;
        pugi::xml_node node = root.append_child("Sprite");
        node.append_attribute("name") = sprite.name.c_str();
        node.append_attribute("outlines") = outline.c_str();
    }
    // With nothing to write, an existing file is left alone.
    if (!root.first_child()) return;
    std::ostringstream text;
    written.save(text, "    ", pugi::format_indent | pugi::format_no_declaration);
    Files::Write(folder + "/outlines.xml", text.str());
}

}
