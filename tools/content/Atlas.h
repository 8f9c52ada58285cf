// One folder of drawings that share pictures. Its atlas.xml says how they are drawn:
//
//     <Atlas address="entities" sprites="" unit="64" scale="1.5" pivot="origin" outlines="true">
//         <Sprite name="panel" border="12 12 12 12"/>        what one drawing has different
//     </Atlas>
//
//   address   of the atlas; a sprite has the addresses "entities[saw]" and `sprites` + "saw"
//   drawings  another folder of drawings, which come first: "../skins". <Sprite name="cp" drawing="fr"/>
//             shows a drawing once more by another name
//   unit      units of the drawing for one unit of the world or the interface; 1 when not given
//   scale     pixels for a unit of the drawing; 2 when not given
//   pivot     "origin" where the drawing's (0, 0) lies, else "x y" in fractions from the lower left;
//             the centre when not given
//   border    left, bottom, right and top widths that stay when the sprite is stretched, in the
//             drawing's units
//   outlines  "true": polygons for colliders, from the folder's outlines.xml, else traced from the
//             picture. What the simulation uses must stand in the file, so that every machine has the
//             same: `build-content SOURCE OUTPUT --write-outlines` adds what it lacks
//   parts     "true": the groups of a drawing are sprites too, "bumper_pad" (see Drawing)
//   rims      with parts: the shape of each "body", grown by so many units of the drawing, as "fox_rim"
//   separate  "true": every drawing is a texture of its own, with the sprite's addresses; edge="REPEAT"
//             lets it repeat
//   onDemand  "true": its pictures are read when somebody is about to draw them, not with the atlas
#pragma once

#include <pugixml.hpp>
#include <string>
#include <vector>

#include "tools/content/Drawing.h"

namespace Brastel {

class Atlas {
public:
    Atlas(const std::string& folder, const std::string& contentFolder);

    const std::vector<Drawing>& Drawings() const { return drawings; }
    // Changes whenever the atlas has to be built again.
    const std::string& Stamp() const { return stamp; }

    // Writes the pictures into the folder and the atlas into the index.
    void Build(const DrawingCache& cache, const std::string& outputFolder, pugi::xml_node index) const;

    void WriteOutlines(const DrawingCache& cache) const;

private:
    struct Sprite;
    pugi::xml_node SettingsOf(const std::string& sprite) const;
    Sprite Load(const Drawing& drawing, const DrawingCache& cache) const;
    Sprite RimOf(const Sprite& body, float width) const;
    std::vector<Picture> Pack(std::vector<Sprite>& sprites) const;
    static std::vector<Picture> KeepApart(std::vector<Sprite>& sprites);
    Vector2 PivotOf(const Sprite& sprite) const;
    std::string OutlineOf(const Sprite& sprite) const;
    void Describe(const Sprite& sprite, int pageHeight, pugi::xml_node atlas) const;

    std::string folder, name, stamp;
    pugi::xml_document settings, outlines;
    std::vector<Drawing> drawings;
};

}
