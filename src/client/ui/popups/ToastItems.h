// The notes of a list of short messages: elements that are used again, and copied when all are in use.
#pragma once

#include "engine/base/Log.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"

namespace Brastel {

// One note. It comes with "Show", goes with "Hide", and is then free.
class ToastItem : public Component {
public:
    void Show(const std::string& text);

protected:
    DESCRIBED_PRIVATELY(ToastItem)

    Ref<AnimController> animController;
    Ref<Label> label;
};
DESCRIBE(ToastItem, animController, label)

// T is the kind of note.
template <class T>
class ToastItems {
public:
    // Takes those that are in the object, hidden ones included.
    void Find(const Object& toast) {
        if (!items.empty()) return;
        std::vector<T*> found;
        toast.CollectInTree(found, true);
        items.assign(found.begin(), found.end());
    }
    bool IsEmpty() const { return items.empty(); }
    Object& Parent() const { return *items.front()->object->Parent(); }

    T& TakeFree() {
        for (const Ref<T>& item : items) {
            if (!item->object->IsActive()) return *item;
        }
        items.push_back(items.front()->object->Clone(Parent())->template Get<T>());
        return *items.back();
    }
    void HideAll() {
        for (const Ref<T>& item : items) item->object->SetActive(false);
    }

    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

private:
    std::vector<Ref<T>> items;
};

}
