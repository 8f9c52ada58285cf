// Addresses and keys that differ from one deployment of the game to the next: content/deployment.json.
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

struct Deployment {
    std::string storageUrl;  // of the hosted pictures, with a slash at its end
    std::string storeUrl;    // where players get the newest version
    std::string
        localFileKey;  // 16 bytes as Base64; files on a device are read only with the key that wrote them
};
DESCRIBE(Deployment, storageUrl, storeUrl, localFileKey)

const Deployment& GetDeployment();

}
