// Cut, copy, paste and duplicate. What was copied stays for as long as the program runs, also for other
// levels.
#pragma once

#include <memory>
#include <vector>

#include "src/features/editor/LevelCopy.h"

namespace Brastel {

class Object;
class RavuEditorScreen;

using TransformData = RavuTransform;

struct EditorClipboard {
    std::string levelId;
    Vector2 gridOffset;  // from the middle of the objects to the corner of its cell
    std::vector<int32_t> rootObjectIds;
    std::vector<TransformData> rootTransforms;  // in the level, from the middle of the objects
    RecordList<RavuObjectData> objectDatas;     // the selected ones, then all below them
};

class ObjectClipboard {
public:
    explicit ObjectClipboard(RavuEditorScreen& editor) : editor(editor) {}

    // These do nothing with an empty selection, and record themselves.
    void Cut();
    void Copy();
    void Paste();      // in the middle of the view
    void Duplicate();  // in place

    std::shared_ptr<EditorClipboard> CreateClipboard() const;

    std::shared_ptr<EditorClipboard> Clipboard;  // null before the first copy
    // What the panels copy.
    LevelCopy<RavuScript> ScriptClipboard;
    LevelCopy<RavuUserPrefab> UserPrefabClipboard;
    std::shared_ptr<RavuPattern> PatternClipboard;

private:
    Vector2 GetPastePlace(const Object& layer) const;
    void Finish(const std::vector<int32_t>& created, const std::string& key);

    RavuEditorScreen& editor;
};

}
