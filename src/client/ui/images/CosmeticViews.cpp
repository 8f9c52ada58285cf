#include "src/client/ui/images/CosmeticViews.h"

#include "src/shared/records/levels/StockLevels.h"

namespace Brastel {

REGISTER_COMPONENT(SkinView)
REGISTER_COMPONENT(TrailView)
REGISTER_COMPONENT(GliderSkinView)
REGISTER_COMPONENT(HookSkinView)
REGISTER_COMPONENT(BackgroundView)
REGISTER_COMPONENT(PlayerIconView)
REGISTER_COMPONENT(ClubIconView)
REGISTER_COMPONENT(EmoteView)
REGISTER_COMPONENT(ThumbnailView)

void ThumbnailView::Initialize(const StockLevel& level, ImageCallback callback) {
    ImageLoader::Initialize(AddressOf(level), std::move(callback));
}

std::string ThumbnailView::AddressOf(const StockLevel& level) {
    return "Assets/_Levels/" + level.group + "/Thumbnails/Thumbnails.spriteatlas[" + level.id + "]";
}

}
