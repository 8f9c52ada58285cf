// Addresses that differ from one deployment of the game to the next: content/deployment.json.
#pragma once

#include <string>

#include "engine/data/Describe.h"

namespace Brastel {

struct Deployment {
    std::string storageUrl;  // of the hosted pictures, with a slash at its end
    std::string storeUrl;    // where players get the newest version
};
DESCRIBE(Deployment, storageUrl, storeUrl)

const Deployment& GetDeployment();

}
