#include "src/shared/records/Deployment.h"

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"

namespace Brastel {

const Deployment& GetDeployment() {
    static const Deployment DEPLOYMENT = [] {
        auto text = Content::Current().Get<std::string>("deployment");
        return text ? FromJson<Deployment>(Json::Parse(*text)) : Deployment();
    }();
    return DEPLOYMENT;
}

}
