// The interface of the object editor, as far as its screen calls it.
#pragma once

#include "src/features/editor/EditorUIBase.h"

namespace Brastel {

class RavuEditorUIBase : public EditorUIBase {
public:
    static constexpr std::string_view VIEW = "views/ravu_editor";

    virtual void UpdatePattern() = 0;     // the view has changed while a pattern is captured
    virtual void UpdateLayerPanel() = 0;  // if it is open

    bool PatternSelection = false;        // a pattern is being captured
    Ref<Object> viewportCenterTransform;  // where pasted objects land
};
DESCRIBE_DERIVED(RavuEditorUIBase, EditorUIBase, viewportCenterTransform)

}
