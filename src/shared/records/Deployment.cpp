#include "src/shared/records/Deployment.h"

#include "engine/content/Content.h"
#include "engine/data/JsonBinding.h"

namespace Brastel {

namespace {

struct Settings : Deployment {
    Settings() {
        if (auto text = Content::Current().Get<std::string>("deployment")) {
            FromJson(Json::Parse(*text), static_cast<Deployment&>(*this));
        }
        hasStorage = !storageUrl.empty();
    }

    bool hasStorage;
};

Settings& GetSettings() {
    static Settings settings;
    return settings;
}

}

const Deployment& GetDeployment() { return GetSettings(); }

void SetStorageUrl(std::string url) {
    if (!GetSettings().hasStorage) GetSettings().storageUrl = std::move(url);
}

}
