/*
 * Fills a list of sprites in two levels of pooled rows: UpdateUI hands the groups to one pool, and
 * each SpriteAtlasItem hands the entries of its group to a pool of its own. Clicks travel back up
 * through GetInParents: a favourite is toggled, saved and followed by a new UpdateUI, while a
 * choice closes the list and goes to the callback of the last Open.
 */
#include "src/features/editor/panels/SpriteListUI.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/SpriteAtlas.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/players/UserInventory.h"
#include "src/shared/texts/StringUtils.h"

namespace Brastel {

REGISTER_COMPONENT(GameSpriteView)
REGISTER_COMPONENT(SpriteItem)
REGISTER_COMPONENT(SpriteAtlasItem)
REGISTER_COMPONENT(SpriteListUI)

namespace {

// Both the heading of the group and the mark by which SpriteAtlasItem recognises it, so no offered
// atlas may have this name.
constexpr std::string_view FAVORITES = "favorites";

std::vector<std::string> SkinNames() {
    std::vector<std::string> names{"default", "generic"};
    const std::vector<std::string>& owned = Session().UserInventory->skins;
    names.insert(names.end(), owned.begin(), owned.end());
    return names;
}

std::vector<std::string> SpriteNamesOf(const std::string& atlasName) {
    std::vector<std::string> names;
    // An atlas that isn't found gives an empty list, and UpdateUI then leaves out its group.
    if (const auto atlas = Content::Current().Get<SpriteAtlas>(atlasName)) {
        for (const Sprite& sprite : atlas->Sprites()) {
            if (!GameSprite::IsDeprecated(atlasName, sprite.name)) names.push_back(sprite.name);
        }
    }
    return names;
}

std::vector<std::string>& Favorites() { return LocalData::Instance().favoriteSprites; }

std::string StoredText(const SpriteNames& entry) { return entry.first + "#" + entry.second; }

}

void SpriteItem::Initialize(const SpriteNames& newEntry) {
    entry = newEntry;
    gameSpriteView->Initialize(entry.first, entry.second);
    favoriteSelectedGo->SetActive(std::ranges::count(Favorites(), StoredText(entry)) > 0);
}

void SpriteItem::OnClickSelect() { object->GetInParents<SpriteListUI>()->Select(entry.first, entry.second); }

void SpriteItem::OnClickFavorite() {
    // Nothing erased means that it wasn't a favourite yet, so it becomes one, at the end of the
    // list.
    if (std::erase(Favorites(), StoredText(entry)) == 0) Favorites().push_back(StoredText(entry));
    LocalData::Save();
    // The whole list is rebuilt because a sprite can stand both among the favourites and in its
    // own group.
    object->GetInParents<SpriteListUI>()->UpdateUI();
}

void SpriteAtlasItem::Initialize(const SpriteGroup& group) {
    if (!spritePool) spritePool.emplace(*spriteContainer);
    const auto& [name, sprites] = group;
    nameLabel->SetText(StringUtils::NicifySlug(name));
    std::vector<SpriteNames> entries;
    for (const std::string& sprite : sprites) {
        // Favourites come from several atlases, so they hold both names: "decor#tree" is split
        // into "decor" and "tree". In the group "decor" the sprite is just "tree" and takes the
        // group's name.
        entries.push_back(name == FAVORITES ? GameSprite::Split(sprite) : SpriteNames(name, sprite));
    }
    spritePool->Set(entries);
}

void SpriteListUI::OnCreate() { spriteAtlasPool.emplace(*spriteAtlasContainer); }

void SpriteListUI::Open(Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    UpdateUI();
}

void SpriteListUI::UpdateUI() {
    std::vector<SpriteGroup> groups;
    if (!Favorites().empty()) groups.emplace_back(FAVORITES, Favorites());
    groups.emplace_back("skins", SkinNames());
    for (const std::string& atlas : spriteAtlasKeys) {
        if (auto names = SpriteNamesOf(atlas); !names.empty()) groups.emplace_back(atlas, std::move(names));
    }
    spriteAtlasPool->Set(groups);
}

void SpriteListUI::Select(const std::string& atlasName, const std::string& spriteName) {
    if (!IsOpen()) return;
    // Closing may rebind the row that these names belong to.
    const SpriteNames chosen(atlasName, spriteName);
    Close();
    callback(chosen.first, chosen.second);
}

}
