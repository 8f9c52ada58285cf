/*
 * Turns levels and share files into file bytes and back. A level going out becomes a magic number,
 * a version and a binary body, or JSON text for a version below 10 or by switch; Pack then
 * compresses it and reads the result back before it is handed on, unless a direct form is switched
 * on. Coming in, ReadLevel and ReadLevelShare decompress under a size limit and let the magic
 * number choose between the binary reader and LevelJson. Saving and loading run inside Guard, so a
 * failure reaches the caller as an exception_ptr beside an empty result.
 */
#include "src/shared/level/files/LevelDataSerializer.h"

#include <algorithm>
#include <future>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Gzip.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataReader.h"
#include "src/shared/level/files/LevelDataWriter.h"
#include "src/shared/level/files/LevelJson.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/level/files/StockFolder.h"

namespace Brastel::LevelDataSerializer {

namespace {

constexpr std::string_view LEVEL_MAGIC_NUMBER = "VEK%";
constexpr std::string_view LEVEL_SHARE_DATA_MAGIC_NUMBER = "VEK^";

constexpr int32_t FIRST_BINARY_VERSION = 10;

// Far above real levels. Records take a few times as much memory as their bytes.
constexpr size_t LARGEST_LEVEL = 64 << 20;
// Of the texts that old files hold. Each takes up to a hundred bytes while it is read.
constexpr std::ptrdiff_t MOST_VALUES = 3'000'000;

// Runs what may fail. A failure is logged and kept, and the result is that of an empty call.
template <class Work>
auto Guard(std::exception_ptr& error, Work&& work) -> decltype(work()) {
    // Cleared first, so one exception_ptr can serve several calls. A success therefore wipes an
    // earlier failure, and callers have to look at it before the next Guard.
    error = nullptr;
    try {
        return work();
    } catch (...) {
        error = std::current_exception();
        Log::Error(Log::CurrentException());
        // False for a save, null for a load, an empty string for a path. The work has to return a
        // type that `{}` can make, so it can't return void.
        return {};
    }
}

bool StartsWith(ByteSpan data, std::string_view magic) { return AsText(data).starts_with(magic); }

// The text forms of old files begin with neither.
bool IsBinary(ByteSpan payload) {
    // The share magic counts too, so a share file opened as a level fails in ReadHeader for its
    // magic number instead of being parsed as JSON.
    return StartsWith(payload, LEVEL_MAGIC_NUMBER) || StartsWith(payload, LEVEL_SHARE_DATA_MAGIC_NUMBER);
}

void RequireSupported(int32_t version) {
    if (IsVersionSupported(version)) return;
    throw UnsupportedLevelVersionException("Unsupported serialization version " + std::to_string(version));
}

void WriteHeader(LevelDataWriter& writer, std::string_view magic, const LevelData& level) {
    writer.WriteCharacters(magic);
    // The version comes from the level, while the body behind it is in the newest layout. The
    // level must carry LevelData::SERIALIZATION_VERSION here, or the reader would go by the wrong
    // layout.
    writer.WriteInt32(level.serializationVersion);
}

// Gives the version.
int32_t ReadHeader(LevelDataReader& reader, std::string_view magic) {
    const std::string found = reader.ReadCharacters(magic.size());
    if (found != magic) throw InvalidDataError("Invalid magic number " + found);
    const int32_t version = reader.ReadInt32();
    // Checked before the body is read, because the layout picks its fields by this number.
    RequireSupported(version);
    return version;
}

// `kind` is "level data" or "level share data".
void CheckText(std::string_view text, const std::string& kind) {
    // Swaps the first letter for a capital: "level data" gives "Level data file is empty".
    if (text.empty()) throw InvalidDataError("L" + kind.substr(1) + " file is empty");
    // A value inside a list or record follows one of these characters, so the count is never below
    // the number of such values: {"a":[1,2]} gives three, for the list, 1 and 2. Characters inside
    // strings count as well. It has to come before parsing, which is what takes the memory.
    if (std::ranges::count_if(text, [](char c) { return c == ',' || c == '[' || c == '{'; }) > MOST_VALUES) {
        throw InvalidDataError("The level has too many values");
    }
    const int32_t version = LevelJson::ExtractSerializationVersion(text);
    RequireSupported(version);
    // Only the log line depends on this; LevelJson does the conversion while it reads.
    if (version <= 2) {
        Log::Info(
            "migrating " + kind + " from version " + std::to_string(version) + " to " +
            std::to_string(LevelData::SERIALIZATION_VERSION));
    }
}

std::shared_ptr<LevelData> ReadLevel(ByteSpan file) {
    const Bytes payload = Gzip::Decompress(file, LARGEST_LEVEL);
    if (IsBinary(payload)) {
        LevelDataReader reader(payload);
        // ReadHeader is done before ReadLevelData is entered, so the reader already stands behind
        // the header when the body is read.
        return reader.ReadLevelData(ReadHeader(reader, LEVEL_MAGIC_NUMBER));
    }
    CheckText(AsText(payload), "level data");
    return LevelJson::ReadLevelData(AsText(payload));
}

std::shared_ptr<LevelShareData> ReadLevelShare(ByteSpan file) {
    const Bytes payload = Gzip::Decompress(file, LARGEST_LEVEL);
    auto share = std::make_shared<LevelShareData>();
    if (!IsBinary(payload)) {
        CheckText(AsText(payload), "level share data");
        *share = LevelJson::ReadLevelShareData(AsText(payload));
        return share;
    }
    LevelDataReader reader(payload);
    const int32_t version = ReadHeader(reader, LEVEL_SHARE_DATA_MAGIC_NUMBER);
    // The order is that of Save for share data: local level, level, length of the replay, replay.
    // The one version in the header holds for both records.
    share->localLevel = reader.ReadLocalLevel(version);
    share->levelData = reader.ReadLevelData(version);
    const ByteSpan replay = reader.ReadBytes(reader.ReadCount(1));
    share->authorReplay.assign(replay.begin(), replay.end());
    return share;
}

Bytes Encode(const LevelData& levelData) {
    if (levelData.serializationVersion < FIRST_BINARY_VERSION ||
        SerializationPerformanceTest == LevelWriter::JSON) {
        const std::string text = LevelJson::Write(levelData);
        return Bytes(text.begin(), text.end());
    }
    LevelDataWriter writer;
    WriteHeader(writer, LEVEL_MAGIC_NUMBER, levelData);
    writer.Write(levelData);
    // A plain return doesn't move a member of a local, so without std::move the whole buffer would
    // be copied.
    return std::move(writer.data);
}

// What couldn't be read again is not written.
Bytes Pack(ByteSpan payload, auto read) {
    // Decompress gets the same limit when the file is loaded. It is 64 * 1,048,576 = 67,108,864
    // bytes, and a payload of exactly that size still passes.
    if (payload.size() > LARGEST_LEVEL) throw InvalidDataError("The level is too large to be stored");
    Bytes file = Gzip::Compress(payload);
    // Only an exception matters here; the level that was read is dropped. It is thrown before the
    // caller gets to Files::Write, so an existing file isn't touched.
    read(file);
    return file;
}

void ClearFolder(const std::string& folder) {
    std::exception_ptr error;
    // A failure ends in the log, as the error is dropped. The work returns true only because Guard
    // needs a result.
    Guard(error, [&] {
        Files::DeleteFolder(folder);
        return true;
    });
}

}

std::string GetLocalFolderPath() { return Folders::Data() + "/levels/local"; }
std::string GetLocalFilePath(const std::string& levelId) {
    return GetLocalFolderPath() + "/" + Files::RequirePlainFileName(levelId) + ".level";
}

std::string GetDownloadedFolderPath() { return Folders::Data() + "/levels/downloaded"; }
std::string GetDownloadedFilePath(const std::string& levelId, int32_t levelVersion) {
    return GetDownloadedFolderPath() + "/" + Files::RequirePlainFileName(levelId) + "-" +
           std::to_string(levelVersion) + ".level";
}

std::string GetShareFilePath(const std::string& levelName) {
    std::string fileName = levelName;
    // The cast keeps the bytes of UTF-8 letters: where char is signed they are negative and would
    // count as below a space. Both "a/b" and "a:b" become "a_b", so different names can lead to
    // one path.
    const auto isForbidden = [](char c) {
        return static_cast<uint8_t>(c) < ' ' ||
               std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos;
    };
    std::ranges::replace_if(fileName, isForbidden, '_');
    return Folders::Cache() + "/" + fileName + ".dravlvl";
}

std::string GetStockFilePath(const std::string& levelId, int32_t levelVersion, const std::string& group) {
    // Nothing is put between folder and id, so what GetStockFolder gives has to end with its own
    // separator.
    return GetStockFolder(group, "LevelData") + Files::RequirePlainFileName(levelId) + "-" +
           std::to_string(levelVersion) + ".bytes";
}

bool IsVersionSupported(int32_t serializationVersion) {
    return serializationVersion >= LevelData::MIN_COMPATIBLE_SERIALIZATION_VERSION &&
           serializationVersion <= LevelData::SERIALIZATION_VERSION;
}

Bytes ToBytes(const LevelData& levelData) {
    Bytes payload = Encode(levelData);
    // The direct forms skip Pack, and with it the size check and the trial read. JSON text is
    // still packed.
    const bool isDirect = SerializationPerformanceTest == LevelWriter::DIRECT ||
                          SerializationPerformanceTest == LevelWriter::DIRECT_IN_MEMORY;
    return isDirect ? payload : Pack(payload, ReadLevel);
}

bool Save(const LevelData& levelData, std::exception_ptr& error) {
    return Guard(error, [&] {
        Files::Write(GetLocalFilePath(levelData.id), ToBytes(levelData));
        return true;
    });
}

void SaveInBackground(const LevelData& levelData, std::function<void(std::exception_ptr)> then) {
    std::exception_ptr error;
    // Path and payload are made on the caller's thread and owned by the job, so the level may
    // change or go away once this returns. The slow part, compressing and the trial read, is left
    // to the job.
    auto work = Guard(error, [&]() -> std::function<void()> {
        return [path = GetLocalFilePath(levelData.id), payload = Encode(levelData)] {
            Files::Write(path, Pack(payload, ReadLevel));
        };
    });
    // There is no job to run, so `then` is called at once, before this function returns.
    if (error) return then(error);
    Files::RunInBackground(std::move(work), std::move(then));
}

void FinishSaving() {
    // The job that sets this is queued last, so the saves queued before it are finished when it
    // runs. Both the job and this function hold the promise, which keeps it alive until set_value
    // has returned. Called from a background job, this would wait forever.
    const auto done = std::make_shared<std::promise<void>>();
    // Such work is done one after the other.
    Files::RunInBackground([done] { done->set_value(); }, [](std::exception_ptr) {});
    done->get_future().wait();
}

std::shared_ptr<LevelData> LoadLevelDataFromFile(const std::string& filePath, std::exception_ptr& error) {
    // A missing file and a broken one both give null; only `error` tells them apart.
    return Guard(error, [&] { return Files::Exists(filePath) ? ReadLevel(Files::Read(filePath)) : nullptr; });
}

std::shared_ptr<LevelData> LoadLocalLevelData(const std::string& levelId, std::exception_ptr& error) {
    const std::string path = Guard(error, [&] { return GetLocalFilePath(levelId); });
    // Going on after a bad id would lose its error, because the next Guard clears it.
    return error ? nullptr : LoadLevelDataFromFile(path, error);
}

std::shared_ptr<LevelData> LoadDownloadedLevelData(
    const std::string& levelId, int32_t levelVersion, std::exception_ptr& error) {
    const std::string path = Guard(error, [&] { return GetDownloadedFilePath(levelId, levelVersion); });
    return error ? nullptr : LoadLevelDataFromFile(path, error);
}

std::shared_ptr<LevelData> LoadStockLevelData(ByteSpan buffer, std::exception_ptr& error) {
    return Guard(error, [&] { return ReadLevel(buffer); });
}

bool Save(const LevelShareData& levelShareData, std::exception_ptr& error) {
    return Guard(error, [&] {
        LevelDataWriter writer;
        // The level data must not be null, as it is dereferenced here and below. Share files are
        // binary whatever SerializationPerformanceTest says.
        WriteHeader(writer, LEVEL_SHARE_DATA_MAGIC_NUMBER, *levelShareData.levelData);
        writer.Write(levelShareData.localLevel);
        writer.Write(*levelShareData.levelData);
        writer.WriteInt32(static_cast<int32_t>(levelShareData.authorReplay.size()));
        writer.WriteBytes(levelShareData.authorReplay);
        Files::Write(GetShareFilePath(levelShareData.localLevel.name), Pack(writer.data, ReadLevelShare));
        return true;
    });
}

std::shared_ptr<LevelShareData> LoadLevelShareData(const std::string& filePath, std::exception_ptr& error) {
    return Guard(
        error, [&] { return Files::Exists(filePath) ? ReadLevelShare(Files::Read(filePath)) : nullptr; });
}

void ClearLocalLevels() { ClearFolder(GetLocalFolderPath()); }
void ClearDownloadedLevels() { ClearFolder(GetDownloadedFolderPath()); }

}
