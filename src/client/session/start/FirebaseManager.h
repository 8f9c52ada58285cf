// Sets up all that speaks to the servers, and takes the links that players send each other.
//
// Auth, LiveDatabase and CloudStorage are reached by themselves; this one is about the start and the end of a
// session with them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "src/client/backend/RemoteConfig.h"
#include "src/client/session/platform/LinkWithParams.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class FirebaseManager : public Singleton<FirebaseManager> {
public:
    // How long a request may take, in seconds; the last one where a player does something meanwhile.
    static constexpr float TIMEOUT = 15, LONG_TIMEOUT = 60, VERY_LONG_TIMEOUT = 300;

    // Ends once it is known whether somebody is signed in.
    RoutineHandle Initialize();
    bool IsInitialized() const { return initialized; }
    void Logout();

    int GetProviderCount() const;  // of the signed-in user
    void PrintProviderData() const;

    RemoteConfig remoteConfig;

    // The address that opens the game with these parameters; LinkWithParams.h names them.
    std::string GenerateLink(const OrderedMap<std::string, std::string>& parameters) const;
    // One that has come from outside. It waits in the list until LinkController opens it.
    void ProcessDynamicLink(const std::string& link);
    std::vector<LinkWithParams> links;  // oldest first

    void Update() override;

private:
    Routine SetUp();

    bool initialized = false;
    double nextLinkTime = 0;  // when to look for links again
    std::string lastDynamicLink;
};

}
