/*
 * Turns an id or a built-in level into the content address that ImageLoader then loads. Both ways
 * only build the address; loading, hiding and failures stay with the base class.
 */
#include "src/client/ui/images/CosmeticViews.h"

#include "src/shared/level/files/StockFolder.h"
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

// Players with a newer game wear what this one doesn't have. Here they wear what everybody has, as in a race.
std::string CosmeticView::AddressOf(std::string_view id) const {
    const std::string address = folder + std::string(id), standard = folder + "default";
    const Content& content = Content::Current();
    // In "textures/ui/skins/" an unknown "cat" becomes "textures/ui/skins/default". Where there is
    // no default either, the address stays as asked.
    return content.Has<Sprite>(address) || !content.Has<Sprite>(standard) ? address : standard;
}

void ThumbnailView::Initialize(const StockLevel& level, ImageCallback callback) {
    ImageLoader::Initialize(AddressOf(level), std::move(callback));
}

std::string ThumbnailView::AddressOf(const StockLevel& level) {
    // The id picks one picture out of the group's atlas: "a1" ends the address in
    // "Thumbnails.spriteatlas[a1]".
    return GetStockFolder(level.group, "Thumbnails") + "Thumbnails.spriteatlas[" + level.id + "]";
}

}
