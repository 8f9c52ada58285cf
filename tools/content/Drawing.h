// SVG drawings and their pictures.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Rect.h"
#include "engine/files/Picture.h"

namespace Brastel {

// A whole drawing, or one of its parts: a group with an id at the top of the file. A part is drawn alone in
// the same frame, and white where the drawing says currentColor, so that the game can give it any colour.
// A drawing may show others: <image href="../skins/cat.svg" width="64" height="64"/>.
struct Drawing {
    std::string name;        // "bumper", of a part "bumper_pad"
    std::string path, part;  // no part: the whole
    std::string svg;
    Rect box;                  // its width and height, else its viewBox: y grows downwards
    Vector2Int size;           // of the picture, in pixels
    uint64_t fingerprint = 0;  // another one for other contents or another size

    // The whole, followed by its parts if they are wanted. `scale` is pixels for a unit of the drawing.
    // Throws InvalidDataError for what isn't an SVG or has no size.
    static std::vector<Drawing> Read(
        const std::string& path, const std::string& name, float scale, bool withParts);
};

// Renders drawings with rsvg-convert, many on one sheet and all processors at once: starting that program
// costs more than a drawing. Pictures are kept in a folder, so that only what has changed is rendered.
class DrawingCache {
public:
    explicit DrawingCache(std::string folder) : folder(std::move(folder)) {}

    void Render(const std::vector<Drawing>& drawings) const;
    Picture Load(const Drawing& drawing) const;
    // Forgets the pictures of all others.
    void KeepOnly(const std::vector<Drawing>& drawings) const;

private:
    std::string FileOf(const Drawing& drawing) const;
    void RenderSheet(std::span<const Drawing* const> drawings) const;

    std::string folder;
};

// Tells different data apart; not safe against malice.
uint64_t Fingerprint(std::string_view data, uint64_t seed = 0xcbf29ce484222325u);

}
