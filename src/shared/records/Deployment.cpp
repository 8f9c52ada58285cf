/*
 * Reads the deployment's addresses from its JSON file when first asked and keeps that one copy for
 * the whole program. Without the file the fields stay empty. An address for storage that the file
 * gives wins over SetStorageUrl.
 */
#include "src/shared/records/Deployment.h"

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel {

namespace {

struct Settings : Deployment {
    Settings() {
        // From its file: it is asked before the program has anything else.
        const std::string path = Folders::Content() + "/deployment.json";
        if (Files::Exists(path))
            FromJson(Json::Parse(Files::ReadText(path)), static_cast<Deployment&>(*this));
        // Noted before SetStorageUrl can fill the field, so a later call may still replace the
        // address that an earlier one set.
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
