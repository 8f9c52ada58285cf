/*
 * Remembers the version whose notes were opened last, so ShouldShow is true again only when
 * APP_VERSION differs from it.
 */
#include "src/features/menu/PatchNotesUI.h"

#include "src/client/local/LocalData.h"
#include "src/shared/core/VersionUtils.h"

namespace Brastel {

REGISTER_COMPONENT(PatchNotesUI)

bool PatchNotesUI::ShouldShow() { return LocalData::Instance().lastShownPatchNotes != APP_VERSION; }

void PatchNotesUI::Open() {
    BaseUI::Open();
    LocalData::Instance().lastShownPatchNotes = APP_VERSION;
    LocalData::Save();
}

}
