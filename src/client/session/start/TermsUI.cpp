/*
 * Stores and saves the acceptance before the screen closes, since Back does nothing here.
 */
#include "src/client/session/start/TermsUI.h"

#include "src/client/local/LocalData.h"

namespace Brastel {

REGISTER_COMPONENT(TermsUI)

void TermsUI::OnClickAccept() {
    LocalData::Instance().termsAccepted = true;
    LocalData::Save();
    Close();
}

}
