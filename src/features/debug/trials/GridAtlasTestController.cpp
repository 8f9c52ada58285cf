/*
 * Puts a built-in test picture into an atlas at the start, and then adds whatever the mask covers
 * on the screen under a typed name. After each addition UpdateUI hands the pages to a pool of page
 * items, and each of these hands its sprites to a pool of its own. What is shown is therefore
 * always rebuilt from the atlas, which alone holds the state.
 */
#include "src/features/debug/trials/GridAtlasTestController.h"

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Base64.h"
#include "engine/object/Runtime.h"
#include "engine/opengl/Painter.h"
#include "engine/widgets/Rectangle.h"
#include "src/features/editor/ViewCapture.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(GridAtlasSpriteItem)
REGISTER_COMPONENT(GridAtlasPageItem)
REGISTER_COMPONENT(GridAtlasTestController)

namespace {

// Both the cell size of the atlas and the size to which captures are cut. The two must agree,
// since SetSprite copies a full cell from its source.
constexpr Vector2Int PICTURE_SIZE{Constants::THUMBNAIL_WIDTH, Constants::THUMBNAIL_HEIGHT};

// A PNG of that size.
constexpr std::string_view TEST_THUMBNAIL =
    "iVBORw0KGgoAAAANSUhEUgAAAMkAAACGCAYAAAB3yK68AAADaUlEQVR42u3csZETMRSA4dcCKTN0QEIHxOQkFEAxVEILFEAH1wRV"
    "mBkPTnzY1mIkvSd9wZ/ceDy70vvu1l774u2bjydJtwuLIEEiQSJBIkEiQSJBIkEiQSIJEgkSCRIJEgkSCRLpdadf3+8GieBoDBLB"
    "URALJEqFIyMWSJQWSBYokCg1kAxQIBEkkKg6kNlQIBEkkGgFIDOhQCJIINEqQGZBgUSQQCJIIBEkkAgSSAQJJIIEEkECieRmogQJ"
    "JPIBR0gECSTypStIBAkkAsU/ghAo/qWQ1B9LpnOBRKmwZDwHSJQCS+Zjh0SCRIJEgkSCRIJEgkSCRON7/+7rOWsBie4AAQUSNQAB"
    "BRI1AAEFEjUAAQUSQA5m3SABBJQUewNJYSCgjNkbSIoDAaX/vkCyABBQ+u5JZDo4QGDJuCeR7eAAASXbfkTGAwQElEz7EVkPEBBQ"
    "suxFZD9IQGCZvQ9R4UABAWXmPkSVAwUElFl7EJUOFhBQZuxBVBsWOEAZvQdRdWAAgWXU+kflgQEElBHrH9UHBpC9oYxYm1hhYADZ"
    "E8qodYmVBgaQPaCMXpNYbWAAWRvLjLUIN8wA8cZIRyQ7bvAuQLJAybAG4aYZIFmhZDn/2GFYAKkFJdu5xy7DAojXe0OQ7LjBYIyB"
    "kvl8Y7dhASQXlK7D/fLl3BAkO24yCP2hdP8L8AfJs1jCDTNARmMZdpl0heRfsUSVQTn9/PBUrRts6PtCGfpa4gaSo1hiByCtUAx7"
    "PyhTXnA/QNKKJXYB8giK+kCZ+q5UI5JHWCL7pQYkdaFMf+v2IJJbWCL7pQYkSoEk84m2Dv8F+6OfGx5IDl9uZT/RI0CuQfzt54YH"
    "ksMv3CHRrkianwcS7Ybk8PNA8rof306lAqLzx1IggWR1JE8/zwpI/ve7W5fh+xwvqYMEkmn3SSCBBBJIIIEEEkECCSSQQAIJJJBA"
    "AkmdL11BAkl5JD2/vgsJJMsgGRkkV7+g4tO5LI8fjqTaRzBGVgVJ74+3QAIDJHeQXAa4dZB7P34KkuyDoLmXbZBAojtIrgf40SD3"
    "fjwkggQSVUJya4BvDXLvx0MiSCBRJSSPBvh6kHs/HhJBAokqIWkd4FFBoiVvSq4WJAIBEum5IJEgkSCRIJEgkSCRIJEgkSCRBIkE"
    "iQSJBIkEiVSt39yOqXDItkq/AAAAAElFTkSuQmCC";

std::string DescribeTexture(const Texture& texture) {
    return "width=" + std::to_string(texture.Size().x) + " height=" + std::to_string(texture.Size().y) +
           " format=RGBA32 graphicsFormat=GL_RGBA8";  // all have the same
}

std::string CellText(Vector2Int cell) { return std::to_string(cell.x) + ", " + std::to_string(cell.y); }

}

void GridAtlasSpriteItem::Initialize(const GridAtlasSprite& sprite) {
    image->SetSprite(sprite.sprite);
    nameLabel->SetText(sprite.name);
    gridIndexLabel->SetText(CellText(sprite.gridIndex));
}

void GridAtlasPageItem::Initialize(const GridAtlasPageEntry& entry) {
    const GridAtlasPage& page = *entry.page;
    // Shows the whole texture of the page, with its gaps and unfilled cells.
    rawImage->SetTexture(page.texture);
    // Counted from 1 for the reader: index 0 is "Page 1".
    pageIndexLabel->SetText("Page " + std::to_string(entry.index + 1));
    // This is the next cell to fill, not the last one filled. A full page of three rows reads "0,
    // 3", a row that doesn't exist.
    gridIndexLabel->SetText("Grid index: " + CellText(page.gridIndex));
    spriteCountLabel->SetText("Sprite count: " + std::to_string(page.sprites.size()));
    // Made at the first call and kept, because the same item is initialized again at each update.
    if (!spritePool) spritePool.emplace(*spriteContainer);
    spritePool->Set(page.sprites);
}

void GridAtlasTestController::OnStart() {
    // Only reported, to tell which way of copying a run has tried; the steps below are the same
    // for both.
    const bool canDraw = Runtime::Current().Service<Painter>().CanDraw();
    Log::Info(std::string("textures are copied ") + (canDraw ? "on the graphics side" : "in memory"));
    // Made here and not with the component, since it depends on the fields for page size and
    // paging. A page too small for one picture throws.
    gridAtlas.emplace(PICTURE_SIZE.x, PICTURE_SIZE.y, multipage, textureWidth, textureHeight);
    pagePool.emplace(*pageContainer);

    // Begins without any size. The log lines around Write show what the decoded picture makes of
    // it.
    const auto picture = std::make_shared<Texture>(0, 0);
    Log::Info("before " + DescribeTexture(*picture));
    picture->Write(DecodePicture(FromBase64(TEST_THUMBNAIL)));
    Log::Info("after " + DescribeTexture(*picture));
    testRawImage->SetTexture(picture);
    gridAtlas->SetSprite("test", *picture, 0, 0);
    UpdateUI();
}

// The entries point into the atlas's own list, which may move when a page is added. They are
// therefore gathered anew each time and not kept here.
void GridAtlasTestController::UpdateUI() {
    std::vector<GridAtlasPageEntry> entries;
    for (const GridAtlasPage& page : gridAtlas->Pages()) entries.push_back({int(entries.size()), &page});
    pagePool->Set(entries);
}

void GridAtlasTestController::OnClickCapture() {
    // The name is the key in the atlas, so an empty one is ignored.
    if (!nameInputField->Text().empty()) Run(Capture(nameInputField->Text()));
}

// Takes the name by value: the routine goes on after the click has returned, when a reference to
// the field's text might no longer hold.
Routine GridAtlasTestController::Capture(std::string name) {
    // The screen can be read only when the frame is fully drawn. The mask is measured after the
    // wait as well, so that it fits the picture that is taken.
    co_await EndOfFrame();
    const Rect mask = maskTransform->OnScreen();
    Log::Info("mask " + ToJson(mask).ToString());
    const std::shared_ptr<Texture> screen = Runtime::Current().Service<Painter>().CaptureScreen();
    Log::Info(DescribeTexture(*screen));
    // Whatever size the mask has on the screen, the result has the size of a cell, so it can be
    // copied from its corner at (0, 0).
    const Texture picture(CutOut(*screen, mask, PICTURE_SIZE));
    // A name used before replaces its picture and takes no further cell.
    gridAtlas->SetSprite(name, picture, 0, 0);
    UpdateUI();
    Log::Info("added sprite " + name);
}

}
