// Players: what they see when the game starts, how they look and what they set, and what moderators do about
// them.
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/server/Players.h"

namespace Brastel {

namespace {

Json AnswerInitialData(Call& call) {
    return Json::Record({{"initialData", Json::Record({{"user", ToJson(call.GetUser())},
                                                       {"userInventory", ToJson(call.GetInventory())}})}});
}

Json InitializeUser(Call& call) {
    const std::string language = call.Text("language"), appVersion = call.Text("appVersion");
    const bool isNew = !call.store.Find<User>(call.userId);
    if (isNew) MakePlayer(call.server, call.userId, language);
    User& user = call.EditUser();
    if (isNew) user.startAppVersion = appVersion;
    user.appVersion = appVersion;
    user.lastLoginDate = call.now;
    RenewOwnFriendship(call.server, call.userId);
    return AnswerInitialData(call);
}

}

void AddUserCalls(Routes& routes) { routes.Add("user/initializeUser", InitializeUser); }

}
