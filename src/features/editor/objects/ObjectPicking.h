// Objects and places that a property, or a value of a script, asks the author to point at.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/Vector.h"
#include "engine/data/OrderedSet.h"

namespace Brastel {

class RavuEditorScreen;

class ObjectPicking {
public:
    explicit ObjectPicking(RavuEditorScreen& editor) : editor(editor) {}

    bool SelectLink = false;               // objects are being picked
    int32_t SelectLinkActiveObjectId = 0;  // the group in which they are looked for
    bool SelectLinkAdditive = false;
    bool SelectPos = false;  // a place is being picked
    bool IsOn() const { return SelectLink || SelectPos; }

    // `objectIds` are picked at first; `maxLinks` of 0 or less: any number. The callback comes only when the
    // picks are saved, `cancelled` when the author has given up.
    void StartLinkSelection(
        const std::vector<int32_t>& objectIds, int32_t maxLinks,
        std::function<void(const std::vector<int32_t>&)> callback, std::function<void()> cancelled = nullptr);
    bool LinkSelectPoint(Vector2 worldPos);
    bool LinkSelectBox(Vector2 startPos, Vector2 endPos);
    bool IsSelectLinkAdditive() const;
    void UpdateLinkSelection();
    void ClearLinkSelection();
    void SaveLinkSelection();
    void StopLinkSelection();

    void StartPosSelection(
        Vector2 worldPos, std::function<void(Vector2)> callback, std::function<void()> cancelled = nullptr);
    void MovePosSelection(Vector2 worldPos);
    void SavePosSelection();
    void StopPosSelection();

    void Cancel();       // by the author
    void Reset();        // without an answer
    void DropMissing();  // what is no longer in the level

private:
    void ClampLinkSelection();
    void HideLinkTint();

    RavuEditorScreen& editor;
    OrderedSet<int32_t> selectLinkSelection, selectLinkPrevSelection;
    int32_t selectLinkMaxLinks = 0;
    std::function<void(const std::vector<int32_t>&)> selectLinkCallback;
    Vector2 selectPosPosition;
    std::function<void(Vector2)> selectPosCallback;
    std::function<void()> cancelCallback;
};

}
