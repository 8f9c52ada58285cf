#include "src/client/local/LocalDataMigration.h"

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/local/LocalSettings.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

namespace {

// What fails is left out; the rest of the player's data is worth more than its completeness.
template <class Take>
void TryTake(Take&& take) {
    try {
        take();
    } catch (...) {
        Log::Error("left out while migrating local data: " + Log::CurrentException());
    }
}

template <class Take>
void ForEachElement(const Json* list, Take&& take) {
    if (!list || list->GetKind() != Json::Kind::LIST) return;
    for (const Json& element : list->GetElements()) {
        if (!element.IsNone()) TryTake([&] { take(element); });
    }
}

template <class Take>
void ForEachMember(const Json* record, Take&& take) {
    if (!record || record->GetKind() != Json::Kind::RECORD) return;
    for (const Json::Member& member : record->GetMembers()) TryTake([&] { take(member.name, member.value); });
}

template <class T>
void Append(RecordList<T>& list, const Json* elements) {
    ForEachElement(elements,
                   [&](const Json& element) { list.push_back(std::make_shared<T>(FromJson<T>(element))); });
}

void MigrateProgress(const Json* levels) {
    LocalProgress progress;
    ForEachMember(levels, [&](const std::string& levelId, const Json& versions) {
        ForEachMember(&versions, [&](const std::string& name, const Json& value) {
            const int32_t levelVersion = Parse<int32_t>(name);
            LocalRunList runs;
            runs.levelId = levelId;
            runs.levelVersion = levelVersion;
            Append(runs.localRuns, value.Find("localRuns"));
            runs.Save(false);
            progress.localLevelProgresses[levelId].Set(levelVersion, FromJson<LocalLevelProgress>(value));
        });
    });
    progress.Save();
}

void MigrateLevels(const Json* levels) {
    LocalLevelList list;
    ForEachElement(levels, [&](const Json& level) {
        LocalRunList runs;
        runs.levelId = level["id"].ToText();
        runs.levelVersion = level["version"].ToInt32();
        list.localLevels.push_back(std::make_shared<LocalLevel>(FromJson<LocalLevel>(level)));
        Append(runs.localRuns, level.Find("authorRuns"));
        runs.Save(true);
    });
    list.Save();
}

}

void MigrateDataFromV3(Json& document, const std::string& path) {
    Files::Copy(path, path + ".version3");
    document.Set("settings", ToJson(LocalSettings()));
    MigrateProgress(document.Find("localLevelProgresses"));
    MigrateLevels(document.Find("localLevels"));
}

}
