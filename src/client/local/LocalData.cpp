/*
 * Holds the one LocalData of the program and fetches its larger records when they are first asked
 * for. Load reads the main file, upgrades a document of version 3 and leaves the moving of its
 * progress, levels and runs to MigrateDataFromV3; without a readable file it starts afresh. The
 * getters hand out references into the record. Load, Clear and TakeOver replace it, after which
 * such references dangle.
 */
#include "src/client/local/LocalData.h"

#include "engine/base/Log.h"
#include "src/client/local/LocalAutorunList.h"
#include "src/client/local/LocalDataFile.h"
#include "src/client/local/LocalDataMigration.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalProgress.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/local/PlainLocalData.h"

namespace Brastel {

namespace {

std::unique_ptr<LocalData> instance;

// What the pointer holds, read from its file at the first time.
template <class T>
T& Loaded(std::unique_ptr<T>& record, const LocalFile& file) {
    if (!record) record = file.LoadOrMake<T>();
    return *record;
}

}

LocalData::LocalData() = default;
LocalData::~LocalData() = default;

void LocalData::OnDeserialized() {
    if (lastSentEmotes.empty()) lastSentEmotes = {"gasp", "cool", "crying", "gg"};
}

LocalData& LocalData::Instance() {
    if (!instance) throw MissingValueError("the local data was not loaded");
    return *instance;
}

namespace {

// A document of version 3 is kept for Migrate.
std::unique_ptr<LocalData> Read(std::exception_ptr& exception, Json& version3) {
    return GetLocalDataFile().Load<LocalData>(exception, [&](Json& document) {
        if (document["version"].ToInt32() != 3) return;
        // The copy is taken before the changes below, since Migrate needs the old lists. The old
        // settings are not carried over: defaults take their place.
        version3 = document;
        document.Set("settings", ToJson(LocalSettings()));
        document.Set("version", 4);
    });
}

void Migrate(const Json& version3, LocalData& data) {
    if (version3.IsNone()) return;
    // An incomplete migration blocks the saving of this file, so it stays at version 3 and the
    // next Load migrates again.
    if (!MigrateDataFromV3(version3, GetLocalDataFile().GetPath(), data)) GetLocalDataFile().Keep();
}

}

void LocalData::Load() {
    std::exception_ptr exception;
    Json version3;
    instance = Read(exception, version3);
    if (instance) return Migrate(version3, *instance);
    // LocalFile has logged the reason and remembers an unreadable file, so that the next save
    // doesn't simply write over it.
    instance = std::make_unique<LocalData>();
    instance->OnDeserialized();
}

void LocalData::Save() { GetLocalDataFile().SaveOrTell(ToJson(Instance())); }

void LocalData::Clear(bool keepSettings) {
    auto fresh = std::make_unique<LocalData>();
    if (keepSettings && instance) fresh->settings = instance->settings;
    fresh->OnDeserialized();
    // Made anew instead of through GetLocalProgress, which would read the former player's file
    // back in.
    fresh->localProgress = std::make_unique<LocalProgress>();
    fresh->localProgress->Save();  // first: the other file says whose it is
    instance = std::move(fresh);
    Save();
}

LocalProgress& LocalData::GetLocalProgress() { return Loaded(localProgress, LocalProgress::GetFile()); }
LocalLevelList& LocalData::GetLocalLevelList() { return Loaded(localLevelList, LocalLevelList::GetFile()); }

LocalRunList& LocalData::GetLocalRunList(const std::string& levelId, int32_t levelVersion) {
    std::unique_ptr<LocalRunList>& list = localRunLists[levelId][levelVersion];
    if (!list) {
        list = LocalRunList::GetFile(levelId, levelVersion).LoadOrMake<LocalRunList>();
        // FindReplays builds its paths from these two, so they are set first, whatever the file
        // said.
        list->levelId = levelId;
        list->levelVersion = levelVersion;
        list->FindReplays(false);
    }
    return *list;
}

LocalRunList& LocalData::GetEditorRunList(const std::string& levelId) {
    std::unique_ptr<LocalRunList>& list = editorRunLists[levelId];
    if (!list) {
        list = LocalRunList::GetEditorFile(levelId).LoadOrMake<LocalRunList>();
        list->levelId = levelId;
        list->FindReplays(true);
    }
    return *list;
}

LocalAutorunList& LocalData::GetLocalAutorunList(const std::string& levelId) {
    LocalAutorunList& list = Loaded(localAutorunLists[levelId], LocalAutorunList::GetFile(levelId));
    list.levelId = levelId;
    return list;
}

// --- As a text --------------------------------------------------------------------------------------------

namespace {

// While it lives, files are read and written as plain texts.
struct PlainFiles {
    // LocalFile::GetPath follows this switch too, so the plain text lies in a .json beside the
    // .bin.
    PlainFiles() { LocalFile::Encrypt = false; }
    ~PlainFiles() { LocalFile::Encrypt = true; }
};

}

bool PlainLocalData::Write() {
    const PlainFiles plain;
    std::exception_ptr exception;
    return GetLocalDataFile().Save(ToJson(LocalData::Instance()), exception);
}

bool PlainLocalData::TakeOver() {
    std::exception_ptr exception;
    Json version3;
    std::unique_ptr<LocalData> read;
    {
        // Ends with this block, so that the save below writes the encrypted .bin and not the .json
        // that was just read.
        const PlainFiles plain;
        read = Read(exception, version3);
        if (!read && !exception) Log::Error("there is no " + GetLocalDataFile().GetPath());
    }
    // Nothing is replaced until the new file is written: on failure the running record stays as it
    // was.
    if (!read || !GetLocalDataFile().Save(ToJson(*read), exception)) return false;
    instance = std::move(read);
    Migrate(version3, *instance);
    return true;
}

}
