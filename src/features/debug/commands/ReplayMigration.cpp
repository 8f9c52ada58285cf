/*
 * Rewrites replay files of versions 1 and 2 in place as version 3. A file is read whole, its
 * header is checked by ReadOldVersion, and the new content is gathered in memory and written at
 * the end, so an exception on the way leaves the file as it was. MigrateReplays goes through the
 * run lists of the local and the editor folder, and MigrateList passes their runs on one by one. A
 * shared count tells how many files were converted and also ends the search when just one is
 * wanted.
 */
#include "src/features/debug/commands/ReplayMigration.h"

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/data/NumberText.h"
#include "engine/files/BinaryReader.h"
#include "engine/files/BinaryWriter.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "engine/object/Runtime.h"
#include "src/client/local/LocalRunList.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/replay/OnlineSnapshot.h"
#include "src/shared/replay/Replay.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel {

namespace {

constexpr int32_t NEW_VERSION = 3;
constexpr size_t WORD = 4;  // bytes

InvalidDataError CountError(size_t count, size_t expected) {
    return InvalidDataError(
        "Invalid read byte count " + std::to_string(count) + ", expected " + std::to_string(expected));
}

// Rejects negative lengths before they are cast to size_t, where -1 would become a huge number.
// BUFFER_SIZE itself is allowed.
int32_t CheckLength(int32_t length) {
    if (length < 0 || length > Replay::BUFFER_SIZE)
        throw InvalidDataError("a length of " + std::to_string(length));
    return length;
}

// Reads up to the version, which is 0 when there is nothing to do.
int32_t ReadOldVersion(BinaryReader& input, const std::string& filePath) {
    input.ReadCharacters(Replay::REPLAY_MAGIC_NUMBER.size());
    const int32_t version = input.ReadInt32();
    const bool isOld = version == 1 || version == 2;
    Log::Info((isOld ? "processing " : "skipping ") + filePath + " version=" + std::to_string(version));
    // Version 3 gives 0 too, so a second migration leaves a converted file alone. The reader now
    // stands right behind the version, where the callers go on.
    return isOld ? version : 0;
}

// Bytes 1 2 3 4 come out as 4 3 2 1. A rest shorter than a word throws, by which time the whole
// words are already in `output`, though not in a file.
void WriteTurned(BinaryWriter& output, ByteSpan words) {
    for (; words.size() >= WORD; words = words.subspan(WORD)) {
        for (size_t n = WORD; n > 0; --n) output.WriteByte(words[n - 1]);
    }
    if (!words.empty()) throw CountError(words.size(), WORD);
}

// A frame is a double, a length in bytes and that many bytes of words. Only the words are turned;
// the length is checked against what is left before they are read.
void CopyFrame(BinaryReader& input, BinaryWriter& output) {
    output.WriteDouble(input.ReadDouble());
    const int32_t length = CheckLength(input.ReadInt32());
    if (size_t(length) > input.Left()) throw CountError(input.Left(), size_t(length));
    output.WriteInt32(length);
    WriteTurned(output, input.ReadBytes(size_t(length)));
}

bool HasLevel(const LocalRunList& list, bool isEditor) {
    std::exception_ptr error;
    if (isEditor) return bool(LevelDataSerializer::LoadLocalLevelData(list.levelId, error));
    return !GetCatalogues().levels.Find(list.levelId) &&
           LevelDataSerializer::LoadDownloadedLevelData(list.levelId, list.levelVersion, error);
}

// A missing path or file is logged and counts as not migrated, so the list goes on. A damaged
// replay throws instead, and that passes through here.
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

bool ReplayMigration::MigrateReplay(
    const std::string& filePath, bool compressed, std::span<const int16_t> entityFootprint) {
    const Bytes file = compressed ? Gzip::Decompress(Files::Read(filePath)) : Files::Read(filePath);
    BinaryReader input(file);
    const int32_t version = ReadOldVersion(input, filePath);
    if (version == 0) return false;

    BinaryWriter output;
    output.WriteCharacters(Replay::REPLAY_MAGIC_NUMBER);
    output.WriteInt32(NEW_VERSION);
    if (version == 1) {
        // Version 1 gets the caller's footprint, by default a count of zero; version 2 brings its
        // own, which is copied with its byte order unchanged.
        output.WriteInt16(int16_t(entityFootprint.size()));
        for (const int16_t value : entityFootprint) output.WriteInt16(value);
    } else {
        const int32_t count = CheckLength(input.ReadInt16());
        output.WriteInt16(int16_t(count));
        output.WriteBytes(input.ReadBytes(size_t(count) * sizeof(int16_t)));
    }
    // This double stands once before the frames. They follow until fewer than eight bytes are
    // left.
    output.WriteDouble(input.ReadDouble());
    while (input.Left() >= sizeof(double)) CopyFrame(input, output);
    // The old file stays until the new one is whole.
    Files::Write(filePath, compressed ? Gzip::Compress(output.data) : output.data);
    return true;
}

bool ReplayMigration::MigrateCharacterReplay(const std::string& filePath) {
    const Bytes file = Files::Read(filePath);
    BinaryReader input(file);
    if (ReadOldVersion(input, filePath) == 0) return false;
    BinaryWriter output;
    output.WriteCharacters(OnlineSnapshot::CHARACTER_REPLAY_MAGIC_NUMBER);
    output.WriteInt32(NEW_VERSION);
    // Has no frames to walk through: what follows the version is taken as words, so its size must
    // be a multiple of four.
    WriteTurned(output, input.ReadBytes(input.Left()));
    Files::Write(filePath, output.data);
    return true;
}

// The runs that one file lists; `count` is that of the replays that were old.
static void MigrateList(const std::string& path, bool isEditor, bool allReplays, int& count) {
    auto list = FromJson<LocalRunList>(Json::Parse(Files::ReadText(path)));
    if (list.localRuns.empty()) return;
    list.FindReplays(isEditor);
    if (!HasLevel(list, isEditor)) {
        return Log::Error(
            "could not migrate replays of level " + list.levelId + "-" + std::to_string(list.levelVersion) +
            ": level data not found");
    }
    for (const auto& run : list.localRuns) {
        // Adds 1 for a converted replay and 0 for one that was skipped, so in single mode the
        // search goes on past files that aren't old.
        count += MigrateRun(*run);
        if (!allReplays && count > 0) return;
    }
}

Routine ReplayMigration::MigrateReplays(bool allReplays) {
    Log::Info("starting replay migration");
    const double start = GetClock().realTime;
    int count = 0;
    for (const bool isEditor : {false, true}) {
        // The break further down leaves only the inner loop; this one keeps the editor folder from
        // being searched after a hit in the local one.
        if (!allReplays && count > 0) break;
        const std::string folder =
            isEditor ? ReplayFolders::GetEditorFolderPath() : ReplayFolders::GetLocalFolderPath();
        for (const std::string& path : Files::Find(folder, "runList.json")) {
            MigrateList(path, isEditor, allReplays, count);
            if (!allReplays && count > 0) break;
            co_await NextFrame();
        }
    }
    // Reached only after the lists have been gone through: an exception from one of them ends the
    // routine first, and the downloads stay.
    if (allReplays) {
        Log::Info("removing downloaded replays");
        ReplayFolders::ClearDownloadedReplays();
    }
    Log::Info(
        "migrated " + std::to_string(count) + " replays in " +
        FormatNumber(GetClock().realTime - start, "0.##") + "s");
}

}
