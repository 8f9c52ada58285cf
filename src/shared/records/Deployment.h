// Addresses that differ from one deployment of the game to the next: content/deployment.json.
#pragma once

#include <string>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"

namespace Brastel {

struct Deployment {
    std::string serverUrl;     // empty: the program starts a server of its own
    std::string storageUrl;    // of the hosted files, with a slash at its end; empty: those of the server
    std::string storeUrl;      // where players get the newest version
    std::string linkUrl;       // what links that open the game begin with
    std::string communityUrl;  // where players talk; empty: nowhere
    OrderedMap<std::string, std::string> channelUrls;  // where the game is shown, by FREE_STUFF_CODES
    // Of outside services. Without a key the service is off.
    std::string adAppKey, attributionToken;
    OrderedMap<std::string, std::string> attributionEvents;  // tokens by event
};
DESCRIBE(
    Deployment, serverUrl, storageUrl, storeUrl, linkUrl, communityUrl, channelUrls, adAppKey,
    attributionToken, attributionEvents)

const Deployment& GetDeployment();

// Where files are when the deployment names no place: with the server that was found at the start.
void SetStorageUrl(std::string url);

}
