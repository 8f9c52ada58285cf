/*
 * Decides from local data, game settings, deployment and account age whether the invitation is
 * due, and opens the community's address when the player accepts.
 */
#include "src/features/menu/JoinDiscordUI.h"

#include "engine/platform/Desktop.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/DataController.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"

namespace Brastel {

REGISTER_COMPONENT(JoinDiscordUI)

void JoinDiscordUI::Open() {
    JoinDiscordUIBase::Open();
    // Noted on opening, not on joining, so an invitation that is closed without an answer counts
    // as shown too.
    LocalData::Instance().shownJoinDiscord = true;
    LocalData::Save();
}

bool JoinDiscordUI::ShouldShow() {
    const DataController& data = Session();
    return !LocalData::Instance().shownJoinDiscord && data.GameSettings->showJoinDiscord &&
           !GetDeployment().communityUrl.empty() &&
           ServerTime::Now() - data.User->creationDate >= TimeSpan::FromDays(1);
}

void JoinDiscordUI::OnClickJoin() {
    Desktop::OpenWebAddress(GetDeployment().communityUrl);
    Close();
}

}
