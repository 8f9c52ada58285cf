/*
 * Rewrites old replay files in place. MigrateReplay builds the new file in memory, the header
 * first and then frame after frame, and writes it over the old one only when the whole input has
 * been read. Migrate searches the local folder and then the editor's, where MigrateFolder follows
 * each run list to its replay files. Both share migratedCount, which is reset at the start and
 * also tells Migrate whether the first folder gave anything.
 */
#include "src/features/debug/ReplayMigration.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/BinaryWriter.h"
#include "engine/files/Files.h"
#include "src/client/local/LocalRunList.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

REGISTER_COMPONENT(ReplayMigration)

namespace {

constexpr int32_t NEW_VERSION = 3;

// Checked before the value is used as a size, as a negative one would turn into a huge size_t.
int32_t ReadLength(int32_t length) {
    if (length < 0 || length > Replay::BUFFER_SIZE)
        throw InvalidDataError("a length of " + std::to_string(length));
    return length;
}

// Begins behind the version, which the caller has read. Version 1 has no count there, so 0 is
// written for it; in version 2 a count of 3 brings 6 bytes, copied in their old order.
void CopyHeader(BinaryReader& input, BinaryWriter& output, int32_t version) {
    output.WriteCharacters(Replay::REPLAY_MAGIC_NUMBER);
    output.WriteInt32(NEW_VERSION);
    const int32_t count = version == 1 ? 0 : ReadLength(input.ReadInt16());
    output.WriteInt16(int16_t(count));
    output.WriteBytes(input.ReadBytes(size_t(count) * sizeof(int16_t)));
    output.WriteDouble(input.ReadDouble());
}

void CopyFrame(BinaryReader& input, BinaryWriter& output) {
    output.WriteDouble(input.ReadDouble());
    const auto length = size_t(ReadLength(input.ReadInt32()));
    // The loop below reverses four bytes at a time and would run past the end if some were left
    // over.
    if (length % 4 != 0) throw InvalidDataError("a frame that isn't made of whole words");
    if (length > input.Left()) {
        throw InvalidDataError("Invalid read byte count " + std::to_string(input.Left()) + ", expected " +
                               std::to_string(length));
    }
    output.WriteInt32(int32_t(length));
    const size_t start = output.data.size();
    output.WriteBytes(input.ReadBytes(length));
    // Bytes 01 02 03 04 become 04 03 02 01. It begins at start, since output already holds the
    // header and the earlier frames.
    for (size_t at = start; at < output.data.size(); at += 4) {
        const auto word = output.data.begin() + std::ptrdiff_t(at);
        std::reverse(word, word + 4);
    }
}

bool HasLevel(const LocalRunList& list, bool isEditor) {
    std::exception_ptr error;
    if (isEditor) return bool(LevelDataSerializer::LoadLocalLevelData(list.levelId, error));
    return !GetCatalogues().levels.Find(list.levelId) &&
           LevelDataSerializer::LoadDownloadedLevelData(list.levelId, list.levelVersion, error);
}

// A run without a file counts as not migrated and is only logged, so MigrateFolder goes on to the
// next one; a damaged file throws instead.
bool MigrateRun(const LocalRun& run) {
    const std::string problem = "could not migrate replay " + run.id;
    if (run.replayPath.empty()) {
        Log::Error(problem + ": no replay path");
    } else if (!Files::Exists(run.replayPath)) {
        Log::Error(problem + ": replay file not found");
    } else {
        return ReplayMigration::MigrateReplay(run.replayPath);
    }
    return false;
}

}

bool ReplayMigration::MigrateReplay(const std::string& filePath) {
    const Bytes file = Files::Read(filePath);
    BinaryReader input(file);
    input.ReadCharacters(Replay::REPLAY_MAGIC_NUMBER.size());
    const int32_t version = input.ReadInt32();
    const bool isOld = version == 1 || version == 2;
    Log::Info((isOld ? "processing " : "skipping ") + filePath + " version=" + std::to_string(version));
    // A migrated file has version 3 and ends up here, so a second pass leaves it as it is.
    if (!isOld) return false;

    BinaryWriter output;
    CopyHeader(input, output, version);
    while (!input.IsAtEnd()) CopyFrame(input, output);
    Files::Write(filePath, output.data);  // the old file stays until the new one is whole
    return true;
}

Routine ReplayMigration::Migrate(bool allReplays) {
    Log::Info("starting replay migration");
    const double start = GetClock().realTime;
    migratedCount = 0;
    Routine local = MigrateFolder(ReplayFolders::GetLocalFolderPath(), false, allReplays);
    co_await std::move(local);
    // When one replay is enough, the editor's folder is searched only if the local one gave none.
    if (allReplays || migratedCount == 0) {
        Routine editor = MigrateFolder(ReplayFolders::GetEditorFolderPath(), true, allReplays);
        co_await std::move(editor);
    }
    if (allReplays) {
        Log::Info("removing downloaded replays");
        ReplayFolders::ClearDownloadedReplays();
    }
    Log::Info("migrated " + std::to_string(migratedCount) + " replays in " +
              FormatNumber(GetClock().realTime - start, "0.##") + "s");
}

// folder is taken by value, because a reference could dangle once the coroutine is suspended.
Routine ReplayMigration::MigrateFolder(std::string folder, bool isEditor, bool allReplays) {
    for (const std::string& path : Files::Find(folder, "runList.json")) {
        const auto list = FromJson<LocalRunList>(Json::Parse(Files::ReadText(path)));
        if (list.localRuns.empty()) continue;
        if (!HasLevel(list, isEditor)) {
            Log::Error("could not migrate replays of level " + list.levelId + "-" +
                       std::to_string(list.levelVersion) + ": level data not found");
            continue;
        }
        for (const auto& run : list.localRuns) {
            if (!MigrateRun(*run)) continue;
            ++migratedCount;
            if (!allReplays) co_return;
        }
        co_await NextFrame();
    }
}

}
