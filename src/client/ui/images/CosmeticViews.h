// Pictures of what players own and wear, named by its id alone.
//
//     <SkinView id="skinView" autoload="cat"/>
//     skinView->Initialize(user.skin);
#pragma once

#include <string_view>

#include "src/client/ui/images/ImageLoader.h"

namespace Brastel {

struct StockLevel;

// A derived view gives only its folder. Ids are resolved here, before ImageLoader sees them, so
// that the base deals with whole addresses alone.
class CosmeticView : public ImageLoader {
public:
    // Hides the base's Initialize, so callers of this type pass an id, not an address: "cat" in a
    // SkinView asks for "textures/ui/skins/cat".
    void Initialize(std::string_view id, ImageCallback callback = nullptr) {
        ImageLoader::Initialize(AddressOf(id), std::move(callback));
    }
    void OnEnable() override {
        // The exchange empties autoload, so it counts only the first time the object becomes
        // active; later activations load the address that is set by then.
        if (!autoload.empty()) address = AddressOf(std::exchange(autoload, ""));
        ImageLoader::OnEnable();
    }

protected:
    explicit CosmeticView(std::string folder) : folder(std::move(folder)) {}

private:
    DESCRIBED_PRIVATELY(CosmeticView)
    std::string AddressOf(std::string_view id) const;

    // Has to end in a slash, since the id is appended as it is.
    std::string folder;
    std::string autoload;  // the id that is shown first
};
DESCRIBE_DERIVED(CosmeticView, ImageLoader, autoload)

#define BRASTEL_COSMETIC_VIEW(View, folder)                 \
    class View final : public CosmeticView {                \
    public:                                                 \
        View() : CosmeticView("textures/ui/" folder "/") {} \
    };                                                      \
    DESCRIBE_DERIVED(View, CosmeticView)

BRASTEL_COSMETIC_VIEW(SkinView, "skins")
BRASTEL_COSMETIC_VIEW(TrailView, "trails")
BRASTEL_COSMETIC_VIEW(GliderSkinView, "gliderSkins")
BRASTEL_COSMETIC_VIEW(HookSkinView, "hookSkins")
BRASTEL_COSMETIC_VIEW(BackgroundView, "backgrounds")
BRASTEL_COSMETIC_VIEW(PlayerIconView, "playerIcons")
BRASTEL_COSMETIC_VIEW(ClubIconView, "clubIcons")
BRASTEL_COSMETIC_VIEW(EmoteView, "emotes")

#undef BRASTEL_COSMETIC_VIEW

// The picture of a built-in level.
class ThumbnailView final : public ImageLoader {
public:
    void Initialize(const StockLevel& level, ImageCallback callback = nullptr);
    // Static, so that the address of a thumbnail can be had without a view.
    static std::string AddressOf(const StockLevel& level);
};
DESCRIBE_DERIVED(ThumbnailView, ImageLoader)

}
