// Lets the author choose a picture: skins that the player owns, and decorations, with the favourites on top.
//
//     Dialogs::Get<SpriteListUI>().Open(
//         [](const std::string& atlasName, const std::string& spriteName) { ... });
//
// Levels store the choice as both names with a "#" between them.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/widgets/Label.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/images/GameSpriteView.h"
#include "src/client/ui/lists/ItemPool.h"

namespace Brastel {

using SpriteNames = std::pair<std::string, std::string>;               // of the atlas and of the sprite
using SpriteGroup = std::pair<std::string, std::vector<std::string>>;  // its name and its sprites

class SpriteItem final : public Component, public IPoolItem<SpriteNames> {
public:
    void Initialize(const SpriteNames& newEntry) override;
    void OnClickSelect();
    void OnClickFavorite();

private:
    DESCRIBED_PRIVATELY(SpriteItem)

    Ref<GameSpriteView> gameSpriteView;
    Ref<Object> favoriteSelectedGo;
    SpriteNames entry;
};
DESCRIBE(SpriteItem, gameSpriteView, favoriteSelectedGo, OnClickSelect, OnClickFavorite)

class SpriteAtlasItem final : public Component, public IPoolItem<SpriteGroup> {
public:
    void Initialize(const SpriteGroup& group) override;

private:
    DESCRIBED_PRIVATELY(SpriteAtlasItem)

    Ref<Label> nameLabel;
    Ref<Object> spriteContainer;
    std::optional<ItemPool<SpriteItem, SpriteNames>> spritePool;
};
DESCRIBE(SpriteAtlasItem, nameLabel, spriteContainer)

class SpriteListUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/sprite_list";
    using Callback = std::function<void(const std::string& atlasName, const std::string& spriteName)>;

    using BaseUI::Open;
    void Open(Callback newCallback);
    void UpdateUI();
    void Select(const std::string& atlasName, const std::string& spriteName);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(SpriteListUI)

    Ref<Object> spriteAtlasContainer;
    std::vector<std::string> spriteAtlasKeys;  // the atlases that are offered

    std::optional<ItemPool<SpriteAtlasItem, SpriteGroup>> spriteAtlasPool;
    Callback callback;
};
DESCRIBE_DERIVED(SpriteListUI, BaseUI, spriteAtlasContainer, spriteAtlasKeys)

}
