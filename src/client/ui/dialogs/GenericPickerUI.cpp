/*
 * Shows choices as rows or as a grid and hands the chosen value to a callback. Open fills the pool
 * of the container that is shown, and each item keeps a copy of its data. A click goes from the
 * item up to the picker around it, which closes and then calls back.
 */
#include "src/client/ui/dialogs/GenericPickerUI.h"

namespace Brastel {

REGISTER_COMPONENT(GenericPickerUI)
REGISTER_COMPONENT(GenericItem)

void GenericItem::Initialize(const GenericItemData& newData) {
    data = newData;
    label->SetText(data.text);
    label->object->SetActive(!data.text.empty());
    detailLabel->SetText(data.detail);
    detailLabel->object->SetActive(!data.detail.empty());
    image->SetSprite(data.sprite);
    image->object->SetActive(bool(data.sprite));
}

void GenericItem::OnClickSelect() {
    std::any value = data.value;  // the callback may fill this row anew
    object->GetInParents<GenericPickerUI>()->Select(value);
}

// Open uses these pools unchecked, so they have to exist before it is first called.
void GenericPickerUI::OnCreate() {
    listItemPool.emplace(*listContainer->Content()->object);
    gridItemPool.emplace(*gridContainer->Content()->object);
}

void GenericPickerUI::Open(const std::vector<GenericItemData>& datas, Callback newCallback, bool list) {
    BaseUI::Open();
    callback = std::move(newCallback);
    listContainer->object->SetActive(list);
    gridContainer->object->SetActive(!list);
    (list ? listItemPool : gridItemPool)->Set(datas);
}

void GenericPickerUI::Select(const std::any& value) {
    Close();
    // The callback may open this picker again, which replaces the member; the copy keeps the
    // running function alive.
    auto chosen = callback;
    chosen(value);
}

}
