/*
 * Reads the deployment's settings from the content folder at the first call and keeps them for
 * later ones.
 */
#include "src/core/Deployment.h"

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel {

const Deployment& GetDeployment() {
    static const Deployment DEPLOYMENT =
        FromJson<Deployment>(Json::Parse(Files::ReadText(Folders::Content() + "/deployment.json")));
    return DEPLOYMENT;
}

}
