#include "src/features/debug/trials/GridAtlasTestController.h"

#include "engine/base/Log.h"
#include "engine/draw/Painter.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/Rectangle.h"
#include "src/features/editor/ViewCapture.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(GridAtlasSpriteItem)
REGISTER_COMPONENT(GridAtlasPageItem)
REGISTER_COMPONENT(GridAtlasTestController)

namespace {

constexpr Vector2Int PICTURE_SIZE{Constants::THUMBNAIL_WIDTH, Constants::THUMBNAIL_HEIGHT};

std::string CellText(Vector2Int cell) { return std::to_string(cell.x) + ", " + std::to_string(cell.y); }

}

void GridAtlasSpriteItem::Initialize(const GridAtlasSprite& sprite) {
    image->SetSprite(sprite.sprite);
    nameLabel->SetText(sprite.name);
    gridIndexLabel->SetText(CellText(sprite.gridIndex));
}

void GridAtlasPageItem::Initialize(const GridAtlasPageEntry& entry) {
    const GridAtlasPage& page = *entry.page;
    rawImage->SetTexture(page.texture);
    pageIndexLabel->SetText("Page " + std::to_string(entry.index + 1));
    gridIndexLabel->SetText("Grid index: " + CellText(page.gridIndex));
    spriteCountLabel->SetText("Sprite count: " + std::to_string(page.sprites.size()));
    if (!spritePool) spritePool.emplace(*spriteContainer);
    spritePool->Set(page.sprites);
}

void GridAtlasTestController::OnStart() {
    gridAtlas.emplace(PICTURE_SIZE.x, PICTURE_SIZE.y, multipage, textureWidth, textureHeight);
    pagePool.emplace(*pageContainer);
    const Texture picture(CutOut(*testPicture->texture, testPicture->area, PICTURE_SIZE));
    testRawImage->SetSprite(gridAtlas->SetSprite("test", picture, 0, 0));
    UpdateUI();
}

void GridAtlasTestController::UpdateUI() {
    std::vector<GridAtlasPageEntry> entries;
    for (const GridAtlasPage& page : gridAtlas->Pages()) entries.push_back({int(entries.size()), &page});
    pagePool->Set(entries);
}

void GridAtlasTestController::OnClickCapture() {
    if (!nameInputField->Text().empty()) Run(Capture(nameInputField->Text()));
}

Routine GridAtlasTestController::Capture(std::string name) {
    co_await EndOfFrame();
    const std::shared_ptr<Texture> screen = Runtime::Current().Service<Painter>().CaptureScreen();
    const Texture picture(CutOut(*screen, maskTransform->OnScreen(), PICTURE_SIZE));
    gridAtlas->SetSprite(name, picture, 0, 0);
    UpdateUI();
    Log::Info("added sprite " + name);
}

}
