/*
 * Passes both calls on to the EditorUploadedLevelListView of the same object, which has to be
 * there.
 */
#include "src/features/editor/panels/OwnLevelListView.h"

#include "src/features/editor/panels/EditorUploadedLevelListView.h"

namespace Brastel {

REGISTER_COMPONENT(OwnLevelListView)

void OwnLevelListView::Initialize() { Get<EditorUploadedLevelListView>()->Initialize(); }
void OwnLevelListView::UpdateUI() { Get<EditorUploadedLevelListView>()->UpdateUI(); }

}
