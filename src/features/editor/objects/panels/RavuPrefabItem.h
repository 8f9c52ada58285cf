// Templates to choose from, in the palette of the object editor and in pickers: those of the catalogue, and
// those that the author made.
#pragma once

#include <memory>

#include "engine/controls/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/client/ui/lists/ItemPool.h"
#include "src/shared/level/objects/RavuPrefab.h"
#include "src/shared/level/objects/RavuUserPrefab.h"

namespace Brastel {

// The picture of a template.
class RavuPrefabView final : public Component {
public:
    // As a variant of its family, else the picture of the whole family.
    void Initialize(const RavuPrefab& prefab, bool subprefab);
    void Initialize(std::shared_ptr<const Sprite> sprite);

private:
    DESCRIBED_PRIVATELY(RavuPrefabView)
    void ShowObject(const std::string& address);

    Ref<Rectangle> containerTransform;
    Ref<Image> genericImage;
    Ref<Label> genericText;
    float unit = 40;  // of the template's offset
    Ref<Object> shownObject;
};
DESCRIBE(RavuPrefabView, containerTransform, genericImage, genericText, unit)

// One of both.
struct RavuPrefabItemData {
    std::shared_ptr<const RavuPrefab> prefab;
    std::shared_ptr<RavuUserPrefab> userPrefab;
    bool subprefab = false;
    bool selected = false;
};

// Whoever shows templates hears what is chosen.
class RavuPrefabChooser {
public:
    virtual ~RavuPrefabChooser() = default;
    virtual void Choose(const RavuPrefabItemData& item) = 0;
    virtual void UpdateUI() = 0;  // an own template was copied or deleted
};

class RavuPrefabItem final : public Component, public IPoolItem<RavuPrefabItemData> {
public:
    void Initialize(const RavuPrefabItemData& newData) override;
    void OnClickSelect();
    void OnLongPressTooltip();  // of own templates
    void Copy();
    void Delete();

private:
    DESCRIBED_PRIVATELY(RavuPrefabItem)

    Ref<RavuPrefabView> prefabView;
    Ref<Object> selectedGo;
    RavuPrefabItemData data;
};
DESCRIBE(RavuPrefabItem, prefabView, selectedGo, OnClickSelect, OnLongPressTooltip)

// All sprites of the catalogue, as choices.
std::vector<RavuPrefabItemData> SpriteTemplates();
std::vector<RavuPrefabItemData> OwnTemplates();  // of the edited level

}
