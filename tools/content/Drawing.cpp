/*
 * Reads SVG drawings, prepares them for a fixed size in pixels and has rsvg-convert turn them into
 * PNG files in a cache folder. Drawing::Read puts the size and all drawings it refers to into the
 * SVG text itself. The fingerprint of that text names the cached file, so equal drawings share one
 * picture and a changed one gets a new file. Render must run before Load, which only reads what is
 * there, and KeepOnly clears away what no drawing uses.
 */
#include "tools/content/Drawing.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "engine/base/Error.h"
#include "engine/files/Base64.h"
#include "engine/files/Files.h"
#include "engine/object/FieldText.h"
#include "tools/content/Parallel.h"

extern char** environ;

namespace Brastel {

namespace {

constexpr int SHEET_DRAWINGS = 16, SHEET_HEIGHT = 4096;

// Raw format without a declaration; fingerprints are taken from this text, so another format would
// render every picture anew.
std::string ToText(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return text.str();
}

std::string DataAddress(std::string_view svg) {
    return "data:image/svg+xml;base64," + ToBase64(AsBytes(svg));
}

// The drawings below each other, each in its own document: their ids and styles don't meet.
std::string SheetOf(std::span<const Drawing* const> drawings, Vector2Int& size) {
    // `size` has to come in as zero; its y is the place of the next drawing. With 80 by 120 and
    // then 50 by 40, the second lies at y 120 and the sheet is 80 by 160.
    std::string images;
    for (const Drawing* drawing : drawings) {
        std::string place = " y=\"" + std::to_string(size.y) + "\" width=\"" +
                            std::to_string(drawing->size.x) + "\" height=\"" +
                            std::to_string(drawing->size.y) + "\"";
        images += "<image" + place + " href=\"" + DataAddress(drawing->svg) + "\"/>\n";
        size = {std::max(size.x, drawing->size.x), size.y + drawing->size.y};
    }
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"" + std::to_string(size.x) + "\" height=\"" +
           std::to_string(size.y) + "\">\n" + images + "</svg>\n";
}

bool Convert(const std::string& source, const std::string& target) {
    // The program is searched for in PATH. "--" ends the options, so a source that begins with a
    // dash is still taken as a file.
    const char* arguments[] = {"rsvg-convert", "--unlimited",  "--output", target.c_str(),
                               "--",           source.c_str(), nullptr};
    pid_t process = 0;
    int status = -1;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ) != 0) {
        return false;
    }
    waitpid(process, &status, 0);
    // Zero means that it exited normally with code 0. If waiting fails, status is still -1 and
    // counts as a failure.
    return status == 0;
}

// Drawings lie at the left edge of the sheet, which is as wide as its widest one, so the rest of
// each row is left out.
Picture CutRows(const Picture& sheet, int top, Vector2Int size) {
    Picture picture{size.x, size.y, {}};
    picture.pixels.reserve(size_t(size.x) * size.y * 4);
    for (int y = top; y < top + size.y; ++y) {
        auto row = sheet.pixels.begin() + std::ptrdiff_t(y) * sheet.width * 4;
        picture.pixels.insert(picture.pixels.end(), row, row + size.x * 4);
    }
    return picture;
}

// Puts other drawings into the places where this one shows them: <image href="../skins/cat.svg" .../>.
void TakeInDrawings(pugi::xml_node node, const std::string& folder, float scale) {
    for (pugi::xml_node child : node.children()) {
        std::string_view file = child.attribute("href").value();
        if (std::string_view(child.name()) != "image" || !file.ends_with(".svg")) {
            TakeInDrawings(child, folder, scale);
            continue;
        }
        // It becomes pixels on its way, so it has to come in the size in which it is shown.
        std::string path = folder + std::string(file);
        // The first reading only gives the box. An image 20 wide that shows a box 40 wide has a
        // size of 0.5; at scale 2 it is read again at 1 and becomes 40 pixels, which is 20 units
        // at 2.
        float size = child.attribute("width").as_float() / Drawing::Read(path, "", 1, false)[0].box.width;
        Drawing shown = Drawing::Read(path, "", scale * size, false)[0];
        child.attribute("href") = DataAddress(shown.svg).c_str();
    }
}

// Removes everything but what is shared and the group, and makes that white.
std::string OnlyPart(const pugi::xml_document& document, const std::string& id) {
    pugi::xml_document copy;
    copy.reset(document);
    // Collected first and removed afterwards, because removing a child would break the loop over
    // the children.
    std::vector<pugi::xml_node> others;
    for (pugi::xml_node child : copy.document_element()) {
        std::string_view name = child.name();
        if (child.attribute("id").value() == id) {
            if (child.attribute("color")) child.attribute("color").set_value("#fff");
        } else if (name != "defs" && name != "style") {
            others.push_back(child);
        }
    }
    for (pugi::xml_node other : others) copy.document_element().remove_child(other);
    return ToText(copy);
}

}

// The FNV-1a hash; the product is meant to wrap at 64 bits. Passing an earlier result as seed
// joins several texts into one fingerprint. Another formula would change all cache names and
// stamps.
uint64_t Fingerprint(std::string_view data, uint64_t seed) {
    for (unsigned char byte : data) seed = (seed ^ byte) * 0x100000001b3u;
    return seed;
}

std::vector<Drawing> Drawing::Read(
    const std::string& path, const std::string& name, float scale, bool withParts) {
    std::string text = Files::ReadText(path);
    pugi::xml_document document;
    Drawing whole;
    whole.path = path;
    whole.name = name;
    // Text that can't be parsed leaves a null node without attributes, so it ends at the same
    // exception as a drawing without a size.
    pugi::xml_node root =
        document.load_buffer(text.data(), text.size()) ? document.document_element() : pugi::xml_node();
    std::string size =
        std::string("0 0 ") + root.attribute("width").value() + " " + root.attribute("height").value();
    std::string box = root.attribute("viewBox").as_string(size.c_str());
    std::ranges::replace(box, ',', ' ');
    if (!ParseField(size, whole.box) && !ParseField(box, whole.box)) whole.box = {};
    if (whole.box.width <= 0 || whole.box.height <= 0) {
        throw InvalidDataError(path + " is not an SVG drawing with a viewBox");
    }
    // Rounded up, so that no part of the drawing is cut off at the right or lower edge.
    whole.size = {
        static_cast<int>(std::ceil(whole.box.width * scale)),
        static_cast<int>(std::ceil(whole.box.height * scale))};
    root.remove_attribute("viewBox");
    root.append_attribute("viewBox") = box.c_str();
    // Removed before they are appended, since appending would add a second attribute of the same
    // name.
    for (const char* side : {"width", "height"}) root.remove_attribute(side);
    root.append_attribute("width") = whole.size.x;
    root.append_attribute("height") = whole.size.y;
    // Has to come before the text is saved, so that a change in a drawing shown here changes this
    // fingerprint too. The folder keeps its slash.
    TakeInDrawings(root, path.substr(0, path.rfind('/') + 1), scale);
    whole.svg = ToText(document);

    // The whole drawing is always first, and TakeInDrawings relies on that. Each part is a copy of
    // it with the same size and box; only its name, group and text differ.
    std::vector<Drawing> drawings = {whole};
    for (pugi::xml_node group : root.children("g")) {
        if (!withParts || !group.attribute("id")) continue;
        Drawing& part = drawings.emplace_back(whole);
        part.part = group.attribute("id").value();
        part.name += "_" + part.part;
        part.svg = OnlyPart(document, part.part);
    }
    for (Drawing& drawing : drawings) drawing.fingerprint = Fingerprint(drawing.svg);
    return drawings;
}

std::string DrawingCache::FileOf(const Drawing& drawing) const {
    return folder + "/" + std::to_string(drawing.fingerprint) + ".png";
}

void DrawingCache::Render(const std::vector<Drawing>& drawings) const {
    Files::MakeFolder(folder);
    std::vector<const Drawing*> missing;
    std::set<uint64_t> seen;
    for (const Drawing& drawing : drawings) {
        // Drawings with the same text are rendered once, which also keeps two sheets from writing
        // the same file at the same time.
        if (seen.insert(drawing.fingerprint).second && !Files::Exists(FileOf(drawing)))
            missing.push_back(&drawing);
    }
    std::vector<std::span<const Drawing*>> sheets;
    for (size_t first = 0, next = 0; first < missing.size(); first = next) {
        // A drawing higher than the limit gets a sheet of its own, since the first is taken in any
        // case. Heights of 3000, 1000 and 500 give one sheet of 4000 and one of 500.
        for (int height = 0; next < missing.size() && next - first < SHEET_DRAWINGS; ++next) {
            height += missing[next]->size.y;
            if (next > first && height > SHEET_HEIGHT) break;
        }
        sheets.emplace_back(&missing[first], next - first);
    }
    // The spans point into `missing`, which must stay unchanged until all sheets are done.
    InParallel(sheets.size(), [&](size_t sheet) { RenderSheet(sheets[sheet]); });
}

void DrawingCache::RenderSheet(std::span<const Drawing* const> drawings) const {
    // Named after the first drawing, which is on no other sheet, so sheets rendered in parallel
    // don't share these files.
    std::string source = FileOf(*drawings[0]) + ".svg", target = FileOf(*drawings[0]) + ".sheet";
    Vector2Int size;
    Files::Write(source, SheetOf(drawings, size));
    bool done = Convert(source, target);
    Files::Delete(source);
    if (!done)
        throw InvalidDataError("rsvg-convert can't draw " + drawings[0]->path + " and what follows it");
    Picture sheet = DecodePicture(Files::Read(target));
    Files::Delete(target);
    int top = 0;
    for (const Drawing* drawing : drawings) {
        Picture picture = CutRows(sheet, top, drawing->size);
        // Must advance just as SheetOf placed the drawings, in the same order and by the same
        // heights.
        top += drawing->size.y;
        // What rsvg-convert can't read on a sheet stays empty without a word.
        if (std::ranges::all_of(picture.pixels, [](uint8_t value) { return value == 0; })) {
            throw InvalidDataError(drawing->path + " " + drawing->part + " shows nothing");
        }
        Files::Write(FileOf(*drawing), EncodePng(picture));
    }
}

Picture DrawingCache::Load(const Drawing& drawing) const {
    return DecodePicture(Files::Read(FileOf(drawing)));
}

// Deletes everything else in the folder, so the list has to contain the drawings of all atlases
// that use this cache.
void DrawingCache::KeepOnly(const std::vector<Drawing>& drawings) const {
    std::set<std::string> used;
    for (const Drawing& drawing : drawings) used.insert(FileOf(drawing));
    for (const std::string& name : Files::List(folder)) {
        if (!used.contains(folder + "/" + name)) Files::Delete(folder + "/" + name);
    }
}

}
