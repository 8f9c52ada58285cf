/*
 * Moves progress, runs and levels out of a version 3 document into the records of the local data
 * and writes those to their files. The walkers run each element in its own TryTake, so one that
 * can't be read costs only itself. What counts for the result is writing: a failed save or copy
 * gives false, an unreadable element doesn't. Run files that exist already are passed over, which
 * lets the whole be repeated after a partial success.
 */
#include "src/client/local/LocalDataMigration.h"

#include <algorithm>
#include <functional>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalFile.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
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
    // A list that is missing or of another kind counts as empty, so a document without it passes.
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
    // An element that FromJson refuses throws before it is added, so no half-read record enters
    // the list.
    ForEachElement(
        elements, [&](const Json& element) { list.push_back(std::make_shared<T>(FromJson<T>(element))); });
}

bool IsSaved(const LocalFile& file, const Json& record) {
    std::exception_ptr exception;
    return file.Save(record, exception);
}

bool MigrateProgress(const Json* levels, LocalData& data) {
    bool isWhole = true;
    LocalProgress& progress = data.GetLocalProgress();
    ForEachMember(levels, [&](const std::string& levelId, const Json& versions) {
        ForEachMember(&versions, [&](const std::string& name, const Json& value) {
            const int32_t levelVersion = Parse<int32_t>(name);
            progress.localLevelProgresses[levelId].Add(levelVersion, FromJson<LocalLevelProgress>(value));
            const LocalFile file = LocalRunList::GetFile(levelId, levelVersion);
            // Leaves only this version, not the loop. An earlier try may have written the file,
            // and appending to what it holds would list the runs twice.
            if (Files::Exists(file.GetPath())) return;
            LocalRunList& runs = data.GetLocalRunList(levelId, levelVersion);
            Append(runs.localRuns, value.Find("localRuns"));
            // The getter did this before the runs were appended, so their paths are still those of
            // the document.
            runs.FindReplays(false);
            // The save runs even when isWhole is already false, so one failure doesn't stop the
            // remaining ones.
            isWhole &= IsSaved(file, ToJson(runs));
        });
    });
    return IsSaved(LocalProgress::GetFile(), ToJson(progress)) && isWhole;
}

bool MigrateLevels(const Json* levels, LocalData& data) {
    bool isWhole = true;
    LocalLevelList& list = data.GetLocalLevelList();
    ForEachElement(levels, [&](const Json& level) {
        const std::string id = level["id"].ToText();
        // A level that the list already has keeps its present form; only a missing run file is
        // still made below.
        if (std::ranges::find(list.localLevels, id, [](const auto& own) { return own->id; }) ==
            list.localLevels.end()) {
            list.localLevels.push_back(std::make_shared<LocalLevel>(FromJson<LocalLevel>(level)));
        }
        const LocalFile file = LocalRunList::GetEditorFile(id);
        if (Files::Exists(file.GetPath())) return;
        LocalRunList& runs = data.GetEditorRunList(id);
        runs.levelVersion = level["version"].ToInt32();
        Append(runs.localRuns, level.Find("authorRuns"));
        runs.FindReplays(true);
        isWhole &= IsSaved(file, ToJson(runs));
    });
    return IsSaved(LocalLevelList::GetFile(), ToJson(list)) && isWhole;
}

bool KeepCopy(const std::string& path) {
    try {
        Files::Copy(path, path + ".version3");
        return true;
    } catch (...) {
        Log::Error("can't keep the old local data: " + Log::CurrentException());
        return false;
    }
}

}

bool MigrateDataFromV3(const Json& document, const std::string& path, LocalData& data) {
    // All of them are tried: what doesn't fit on the disk is at least there until the game ends.
    const bool results[] = {
        KeepCopy(path), MigrateProgress(document.Find("localLevelProgresses"), data),
        MigrateLevels(document.Find("localLevels"), data)};
    // With {false, true, true}, say when only the copy failed, the result is false and the caller
    // keeps the old file in place.
    return std::ranges::all_of(results, std::identity());
}

}
