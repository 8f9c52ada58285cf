// Objects and places that a property, or an action of a script, asks the author to point at.
#pragma once

#include <functional>
#include <vector>

#include "src/features/editor/tiles/EditorLevelData.h"

namespace Brastel {

class EditorScreen;

class TilePicking {
public:
    explicit TilePicking(EditorScreen& editor) : editor(editor) {}

    bool SelectLink = false;  // objects are being picked
    bool SelectLinkAdditive = false;
    bool SelectPos = false;  // a place is being picked
    bool IsOn() const { return SelectLink || SelectPos; }

    // `entityIds` are picked at first; `maxLinks` of 0 or less: any number. The callbacks come only when the
    // picks are saved, `cancelled` when the author has given up.
    void StartLinkSelection(
        const std::vector<int32_t>& entityIds, int32_t maxLinks,
        std::function<void(const std::vector<int32_t>&)> callback, std::function<void()> cancelled = nullptr);
    // These tell whether other objects are picked now.
    bool LinkSelectPoint(Vector2Int cell);
    bool LinkSelectBox(Vector2Int start, Vector2Int end, bool additive);
    bool IsSelectLinkAdditive() const;
    void UpdateLinkSelection();
    void SaveLinkSelection();
    void StopLinkSelection();

    void StartPosSelection(
        Vector2 worldPos, std::function<void(Vector2)> callback, std::function<void()> cancelled = nullptr);
    void MovePosSelection(Vector2 worldPos);
    void SavePosSelection();
    void StopPosSelection();

    void Cancel();  // by the author
    void Reset();   // without an answer

private:
    void UpdateSelectPosMarker();

    EditorScreen& editor;
    CellSet selectLinkSelection;  // the first one was picked first
    int32_t selectLinkMaxLinks = 0;
    std::function<void(const std::vector<int32_t>&)> selectLinkCallback;
    Vector2 selectPosPosition;
    std::function<void(Vector2)> selectPosCallback;
    std::function<void()> cancelCallback;
};

}
