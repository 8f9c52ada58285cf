#include "tools/content/Drawing.h"

#include <spawn.h>
#include <sys/wait.h>

#include <atomic>
#include <cmath>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <thread>

#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/object/FieldText.h"

extern char** environ;

namespace Brastel {

namespace {

// Into another file first: an interrupted build leaves no half pictures.
bool Convert(const Drawing& drawing, const std::string& target) {
    std::string source = target + ".svg", half = target + ".half", width = std::to_string(drawing.size.x),
                height = std::to_string(drawing.size.y);
    Files::Write(source, drawing.svg);
    const char* arguments[] = {"rsvg-convert", "--width",    width.c_str(), "--height",     height.c_str(),
                               "--output",     half.c_str(), "--",          source.c_str(), nullptr};
    pid_t process = 0;
    int status = -1;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ) != 0) {
        return false;
    }
    waitpid(process, &status, 0);
    Files::Delete(source);
    if (status != 0) return false;
    Files::Move(half, target);
    return true;
}

std::string ToText(const pugi::xml_document& document) {
    std::ostringstream text;
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return text.str();
}

// Removes everything but what is shared and the group, and makes that white.
std::string OnlyPart(const pugi::xml_document& document, const std::string& id) {
    pugi::xml_document copy;
    copy.reset(document);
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

uint64_t Fingerprint(std::string_view data, uint64_t seed) {
    for (unsigned char byte : data) seed = (seed ^ byte) * 0x100000001b3u;
    return seed;
}

std::string Drawing::Name() const {
    size_t slash = path.rfind('/') + 1;
    std::string name = path.substr(slash, path.rfind('.') - slash);
    return part.empty() ? name : name + "_" + part;
}

std::vector<Drawing> Drawing::Read(const std::string& path, float scale, bool withParts) {
    pugi::xml_document document;
    Drawing whole;
    whole.path = path;
    whole.svg = Files::ReadText(path);
    if (!document.load_buffer(whole.svg.data(), whole.svg.size()) ||
        !ParseField(document.document_element().attribute("viewBox").value(), whole.box) ||
        whole.box.width <= 0 || whole.box.height <= 0) {
        throw InvalidDataError(path + " is no SVG drawing with a viewBox");
    }
    whole.size = {static_cast<int>(std::ceil(whole.box.width * scale)),
                  static_cast<int>(std::ceil(whole.box.height * scale))};
    std::vector<Drawing> drawings = {whole};
    for (pugi::xml_node group : document.document_element().children("g")) {
        if (!withParts || !group.attribute("id")) continue;
        Drawing& part = drawings.emplace_back(whole);
        part.part = group.attribute("id").value();
        part.svg = OnlyPart(document, part.part);
    }
    for (Drawing& drawing : drawings) {
        std::string size = std::to_string(whole.size.x) + "x" + std::to_string(whole.size.y);
        drawing.fingerprint = Fingerprint(size, Fingerprint(drawing.svg));
    }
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
        if (seen.insert(drawing.fingerprint).second && !Files::Exists(FileOf(drawing)))
            missing.push_back(&drawing);
    }
    std::atomic<size_t> next = 0, failed = missing.size();
    auto work = [&] {
        for (size_t n = next++; n < missing.size(); n = next++) {
            if (!Convert(*missing[n], FileOf(*missing[n]))) failed = n;
        }
    };
    {
        std::vector<std::jthread> threads;
        for (size_t n = 0; n < std::min<size_t>(missing.size(), std::thread::hardware_concurrency()); ++n) {
            threads.emplace_back(work);
        }
    }
    if (failed < missing.size()) throw InvalidDataError("rsvg-convert can't draw " + missing[failed]->path);
}

Picture DrawingCache::Load(const Drawing& drawing) const {
    return DecodePicture(Files::Read(FileOf(drawing)));
}

void DrawingCache::KeepOnly(const std::vector<Drawing>& drawings) const {
    std::set<std::string> used;
    for (const Drawing& drawing : drawings) used.insert(FileOf(drawing));
    for (const std::string& name : Files::List(folder)) {
        if (!used.contains(folder + "/" + name)) Files::Delete(folder + "/" + name);
    }
}

}
