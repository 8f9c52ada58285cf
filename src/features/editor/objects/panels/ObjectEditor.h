// The object editor that is open, for the panels that serve it alone.
#pragma once

#include "src/features/editor/objects/RavuEditorScreen.h"

namespace Brastel {

// Throws a MissingValueError while it isn't open.
inline RavuEditorScreen& ObjectEditor() {
    if (auto* editor = dynamic_cast<RavuEditorScreen*>(LevelEditorScreen::FindOpen())) return *editor;
    throw MissingValueError("the object editor isn't open");
}

}
