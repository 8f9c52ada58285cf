/*
 * Saves, copies, imports, downloads, uploads and deletes the player's own levels, and exports
 * levels into the game's content. A level consists of an entry in the local list, a level file
 * found by its id and, where there is one, an author's run with a replay, which the entry names by
 * authorRunId. The list and the runs are shared through LocalData, so changes are seen elsewhere
 * at once but last only when saved. Copies and imports attach the run, list the entry and then
 * write the file; a download writes the file first and lists the entry last. Uploads read what
 * lies on disk.
 */
#include "src/client/session/levels/LevelUtils.h"

#include <algorithm>
#include <optional>
#include <utility>
#include "src/client/session/WhenAnswered.h"

#include "engine/base/Log.h"
#include "engine/data/JsonBinding.h"
#include "engine/files/Base64.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Gzip.h"
#include "engine/input/Input.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/local/LocalRunList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/ReplayLoaderController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/shared/core/Find.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/LevelShareData.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/DurationText.h"
#include "src/shared/texts/Localization.h"

namespace Brastel::LevelUtils {

namespace {

// Read at the moment of the call: the key has to be down when the copy is made or the upload is
// sent.
bool IsLeftControlHeld() { return Input::Current().IsHeld(Key::LEFT_CONTROL); }

void Tell(std::string_view key, std::exception_ptr exception = nullptr) {
    AlertController::Instance().Open(Localization::Get(key), exception, {AlertButton::Ok()});
}

// Runs what may fail. A failure is logged and shown under the key.
bool TryOrTell(std::string_view key, const std::function<void()>& work) {
    // Nothing is rolled back: what `work` did before it threw stays done. The result tells the
    // caller whether to go on, as the player has been told already.
    try {
        work();
        return true;
    } catch (...) {
        Log::Error(Log::CurrentException());
        Tell(key, std::current_exception());
        return false;
    }
}

// Needs an exception that isn't null, as rethrowing a null one is undefined. It is thrown again
// because its type can't be asked for in another way.
void TellNotSaved(std::exception_ptr exception) {
    try {
        std::rethrow_exception(exception);
    } catch (const InvalidDataError&) {  // the author can do something about it
        AlertController::Instance().Open(
            Localization::Get("save_level_error"), Localization::Get("level_too_large"), {AlertButton::Ok()});
    } catch (...) {
        Tell("save_level_error", exception);
    }
}

// Shows the failure itself, so callers need to look at the result only to decide whether to go on.
bool WriteLevelFile(const LevelData& levelData) {
    std::exception_ptr exception;
    if (LevelDataSerializer::Save(levelData, exception)) return true;
    TellNotSaved(exception);
    return false;
}

// The list holds shared pointers, so whoever has an entry changes the listed one too. That reaches
// the disk with SaveOwnLevels.
RecordList<LocalLevel>& OwnLevels() { return LocalData::Instance().GetLocalLevelList().localLevels; }
void SaveOwnLevels() { LocalData::Instance().GetLocalLevelList().Save(); }

bool IsOwnLevel(const std::string& levelId) {
    return std::ranges::any_of(OwnLevels(), [&](const auto& level) { return level->id == levelId; });
}

// An entry whose id is listed already isn't replaced; the list is just written again. To save
// changes, pass the listed object itself, or use PutAmongOwnLevels for another object.
void SaveEntry(std::shared_ptr<LocalLevel> localLevel) {
    if (!IsOwnLevel(localLevel->id)) OwnLevels().push_back(std::move(localLevel));
    SaveOwnLevels();
}

// Changes the list in memory; the caller saves it. The id must not be a reference into an entry
// that this may destroy.
void RemoveFromOwnLevels(const std::string& levelId) {
    std::erase_if(OwnLevels(), [&](const auto& level) { return level->id == levelId; });
    // Another level of this id has another picture.
    if (Assets* assets = Assets::FindInstance())
        assets->levelThumbnailSpriteCache.RemoveSprite(levelId + "_editor");
}

// In the place of any other entry with its id.
void PutAmongOwnLevels(std::shared_ptr<LocalLevel> localLevel) {
    // The pointer held here keeps the entry and its id alive even if it is the listed one that is
    // removed. It then comes back once, at the end of the list.
    RemoveFromOwnLevels(localLevel->id);
    OwnLevels().push_back(std::move(localLevel));
    SaveOwnLevels();
}

// Makes the level the one of the entry, and writes it.
void SaveAs(const LocalLevel& localLevel, LevelData& levelData) {
    // The id has to be set before the file is written, as the file belongs to the id in the level
    // data. The caller's object is changed, not a copy.
    levelData.id = localLevel.id;
    levelData.version = localLevel.version;
    levelData.UpdateLevelProperties(localLevel);
    WriteLevelFile(levelData);
}

// Gives the level a run of its author, whose replay `write` puts at the path; none, if nothing was recorded.
bool AttachAuthorRun(
    LocalLevel& localLevel, const std::function<void(const std::string& path)>& write,
    const std::string& courseHash = "") {
    // The entry's id, version and author time must be final by now: the run copies them, and the
    // path of the replay is made from the id. An empty `write` gives a run without a replay path.
    return TryOrTell("copy_level_replay_error", [&] {
        auto run = std::make_shared<LocalRun>();
        run->levelId = localLevel.id;
        run->levelVersion = localLevel.version;
        run->time = localLevel.authorTime;
        run->lapTimes.ShareWith(localLevel.authorLapTimes);
        run->courseHash = courseHash;
        if (write) {
            run->replayPath = ReplayFolders::GetEditorFilePath(localLevel.id, run->id);
            write(run->replayPath);
        }

        // Comes after the replay is written. If `write` throws, this is skipped, so the entry
        // doesn't point to a run that isn't listed.
        localLevel.authorRunId = run->id;
        LocalRunList& runs = LocalData::Instance().GetEditorRunList(localLevel.id);
        runs.localRuns.push_back(run);
        runs.Save(true);
    });
}

bool AttachCopyOfAuthorRun(LocalLevel& localLevel, const std::string& replayPath) {
    return AttachAuthorRun(localLevel, [&](const std::string& path) { Files::Copy(replayPath, path); });
}

// That of another level's author.
void AttachCopyOfAuthorRun(LocalLevel& localLevel, const std::string& levelId, const std::string& runId) {
    // Without a run id there is nothing to copy. A listed run without a replay is copied as such,
    // through an empty `copy`. If the run isn't listed, its replay is still tried at the path that
    // the ids give, with an empty course hash.
    if (runId.empty()) return;
    const auto* run = FindBy(LocalData::Instance().GetEditorRunList(levelId).localRuns, &LocalRun::id, runId);
    std::function<void(const std::string&)> copy = [&](const std::string& path) {
        Files::Copy(ReplayFolders::GetEditorFilePath(levelId, runId), path);
    };
    if (run && (*run)->replayPath.empty()) copy = nullptr;
    AttachAuthorRun(localLevel, copy, run ? (*run)->courseHash : "");
}

// What an upload sends besides the entry.
struct UploadedFiles {
    // The replay stays empty when the author's way isn't to be shown; that is no failure.
    Bytes level, replay;
};

// Whether others may see how the author went: there is a run, and the level allows replays. Otherwise it has
// no time of theirs either: wherever there is one, others ask for the replay.
bool ShowsWay(const LocalLevel& localLevel, Bytes& levelFile) {
    // The bytes are changed in place, while the file on disk keeps its time. With a run and
    // replays allowed they stay as they are and the answer is true; with a run but replays
    // disabled, or with no run, the time is cleared and the answer is false. Bytes that can't be
    // read as a level are left alone, and the run alone decides.
    const bool hasRun = !localLevel.authorRunId.empty();
    std::exception_ptr exception;
    const auto level = LevelDataSerializer::LoadStockLevelData(levelFile, exception);
    if (!level || (hasRun && !level->disableReplays)) return hasRun;
    level->authorTime = 0;
    level->authorLapTimes = {};
    levelFile = LevelDataSerializer::ToBytes(*level);
    return false;
}

// Null when something can't be had. The player is told a code, which says what.
std::optional<UploadedFiles> ReadUploadedFiles(const LocalLevel& localLevel) {
    // The codes: 1 for a level file that can't be read, 2 for a run that isn't found, 3 for a run
    // without a replay, 4 for a replay that can't be read or compressed.
    const auto fail = [](int32_t code, std::exception_ptr exception = nullptr) {
        const std::string text = Localization::Get("level_upload_error", code);
        AlertController::Instance().Open(text, exception, {AlertButton::Ok()});
        return std::nullopt;
    };
    UploadedFiles files;
    try {
        // Takes the file as it was last saved; changes that exist only in an open level are not in
        // it.
        files.level = Files::Read(LevelDataSerializer::GetLocalFilePath(localLevel.id));
    } catch (...) {
        return fail(1, std::current_exception());
    }
    // Has to come before the replay is read: it may rewrite the level's bytes, and its answer says
    // whether a replay is needed at all.
    if (!ShowsWay(localLevel, files.level)) return files;

    const std::shared_ptr<LocalRun> run = AuthorRuns::Find(localLevel);
    if (!run) return fail(2);
    if (run->replayPath.empty()) return fail(3);
    try {
        files.replay = Gzip::Compress(Files::Read(run->replayPath));
    } catch (...) {
        return fail(4, std::current_exception());
    }
    return files;
}

// Covers the screen until the backend has answered.
std::function<void(LevelServiceResult)> EndUpload(
    std::function<void()> callback, std::function<void()> onOutdated = nullptr) {
    // The spinner opens right here, and the returned function is what closes it. So call this only
    // when the request is really sent, after the checks that may give up. `callback` must not be
    // empty; without `onOutdated` an outdated version is shown like other problems.
    SpinnerController::Instance().Open();
    return [callback = std::move(callback), onOutdated = std::move(onOutdated)](LevelServiceResult result) {
        SpinnerController::Instance().Close();
        if (result == LevelServiceResult::SUCCESS) return callback();
        if (result == LevelServiceResult::INVALID_VERSION && onOutdated) return onOutdated();
        ShowProblem(result);
    };
}

// The picture that the level lists have already fetched, as the text that entries hold.
std::string ReadCachedThumbnail(const std::string& levelId, int32_t levelVersion) {
    // Needs the version under which the picture was fetched, not one that was increased for the
    // local copy. Gives an empty text if the lists haven't fetched it.
    const std::string path = Constants::GetLevelThumbnailCachePath(levelId, levelVersion);
    return Files::Exists(path) ? ToBase64(Files::Read(path)) : "";
}

void FinishDownloadLevel(
    std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData, const Callback& callback) {
    // The entry is listed only now, when file and run are in place, so a download that failed on
    // the way leaves no entry behind.
    PutAmongOwnLevels(localLevel);
    callback(localLevel, levelData);
}

// The level's file is there; its author's run is next.
void ContinueDownloadLevel(
    std::shared_ptr<LocalLevel> localLevel, int32_t originalVersion, std::shared_ptr<LevelData> levelData,
    Callback callback) {
    // An author time of 0 means that there is no replay to ask for, so the download ends here;
    // from 1 on, it is fetched. It is asked for by the original version, as the local one may be a
    // version ahead.
    if (localLevel->authorTime < 1) return FinishDownloadLevel(localLevel, levelData, callback);
    SpinnerController::Instance().Open();
    ReplayLoaderController::Instance().LoadReplay(
        localLevel->id, originalVersion, Constants::AUTHOR_RUN_ID,
        [=](ReplayLoaderResult result, const std::string& path, std::exception_ptr exception) {
            // Closed before the result is looked at, so that no way out of here leaves the screen
            // covered.
            SpinnerController::Instance().Close();
            if (result != ReplayLoaderResult::SUCCESS) {
                return ErrorHandler::HandleReplayLoaderError(result, exception);
            }
            // If the replay can't be copied, the player has been told already; the entry isn't
            // listed and the callback isn't called.
            if (AttachCopyOfAuthorRun(*localLevel, path)) {
                FinishDownloadLevel(localLevel, levelData, callback);
            }
        });
}

// Those of built-in levels lie in the content as they are exported here.
std::string StockPath(const LocalLevel& localLevel, const std::string& folder, const std::string& fileName) {
    // For the group "Winter", the folder "Meta" and the file "abc.json" this gives
    // "_Levels/Winter/Meta/abc.json" below the content. Group and file name come from the entry
    // and have to be plain file names; the folder is a fixed word of the callers.
    return Folders::Content() + "/_Levels/" + Files::RequirePlainFileName(localLevel.group) + "/" + folder +
           "/" + Files::RequirePlainFileName(fileName);
}

}

// Unlike SaveAs, this doesn't carry the entry's id and version over to the level data, so they
// must agree beforehand. The entry is saved even if the file then fails, which the result tells.
bool SaveLevel(std::shared_ptr<LocalLevel> localLevel, const LevelData& levelData) {
    SaveEntry(std::move(localLevel));
    return WriteLevelFile(levelData);
}

// The list is written before this returns, the file later. `saved` may be empty and is called on
// success alone; a failure is shown to the player.
void SaveLevelInBackground(
    std::shared_ptr<LocalLevel> localLevel, const LevelData& levelData, std::function<void()> saved) {
    SaveEntry(std::move(localLevel));
    LevelDataSerializer::SaveInBackground(
        levelData, [saved = std::move(saved)](std::exception_ptr exception) {
            if (exception) return TellNotSaved(exception);
            if (saved) saved();
        });
}

// The level data that is passed in becomes the new level's: its id and version change, while the
// file of the old level stays as it is.
void SaveLevelAsNew(const LocalLevel& localLevel, std::shared_ptr<LevelData> levelData, Callback callback) {
    const auto copy = std::make_shared<LocalLevel>(localLevel.CreateNew());
    if (IsLeftControlHeld() && !Input::Current().IsShiftHeld()) {  // with it the key is a shortcut's
        copy->creationDate = localLevel.creationDate;
        copy->updateDate = localLevel.updateDate;
        copy->authorId = localLevel.authorId;
        copy->authorDisplayName = localLevel.authorDisplayName;
    }
    // Must come before the entry is listed, because it sets the authorRunId that is saved with the
    // list.
    AttachCopyOfAuthorRun(*copy, localLevel.id, localLevel.authorRunId);
    PutAmongOwnLevels(copy);
    SaveAs(*copy, *levelData);
    callback(copy, levelData);
}

void SaveLevelAsOtherId(
    std::shared_ptr<LocalLevel> localLevel, std::shared_ptr<LevelData> levelData, const std::string& levelId,
    int32_t levelVersion, Callback callback) {
    // The old ids are kept, since the replay to copy lies under them. The run id is emptied so
    // that the entry doesn't name a run of its old id if the copy fails.
    const std::string oldId = std::exchange(localLevel->id, levelId);
    const std::string oldRunId = std::exchange(localLevel->authorRunId, "");
    localLevel->version = levelVersion;
    AttachCopyOfAuthorRun(*localLevel, oldId, oldRunId);
    // The entry has its new id by now. If it goes from "a" to "b" and both are listed, this
    // removes the former "b" and the entry itself, then adds the entry once.
    PutAmongOwnLevels(localLevel);
    SaveAs(*localLevel, *levelData);
    callback(localLevel, levelData);
}

void ImportLevel(const std::string& filePath, Callback callback) {
    std::exception_ptr exception;
    const std::shared_ptr<LevelShareData> share =
        LevelDataSerializer::LoadLevelShareData(filePath, exception);
    // The id comes from the file and becomes part of paths, so it has to be a plain file name
    // before anything is done with it.
    if (!share || !share->levelData || !Files::IsPlainFileName(share->localLevel.id)) {
        return ErrorHandler::HandleLevelFileError(exception);
    }
    // Holds its own copies of the share and the callback, as the player may pick a button long
    // after this has returned. With Cancel, nothing is imported and the callback isn't called.
    const auto import = [=](bool asNew) { ImportLevelInternal(*share, asNew, callback); };
    if (!IsOwnLevel(share->localLevel.id)) return import(false);
    AlertController::Instance().Open(
        Localization::Get("overwrite_level_confirm"), {{"overwrite", "", [=] { import(false); }},
                                                       {"import_as_new", "", [=] { import(true); }},
                                                       AlertButton::Cancel()});
}

void ImportLevelInternal(const LevelShareData& levelShareData, bool importAsNew, Callback callback) {
    const LocalLevel& shared = levelShareData.localLevel;
    // As new, the entry is made by CreateNew; else it keeps the id from the file and takes the
    // place of an own level with that id.
    const auto localLevel = std::make_shared<LocalLevel>(importAsNew ? shared.CreateNew() : shared);
    if (!levelShareData.authorReplay.empty()) {
        AttachAuthorRun(
            *localLevel, [&](const std::string& path) { Files::Write(path, levelShareData.authorReplay); });
    }
    PutAmongOwnLevels(localLevel);
    // A copy, because SaveAs changes id and version, and the shared data is const.
    const auto levelData = std::make_shared<LevelData>(*levelShareData.levelData);
    SaveAs(*localLevel, *levelData);
    callback(localLevel, levelData);
}

// The entry gets no author's run here. The level data that is passed in is turned into that of the
// new entry.
void ImportStockLevel(const StockLevel& stockLevel, std::shared_ptr<LevelData> levelData, Callback callback) {
    const auto localLevel = std::make_shared<LocalLevel>(stockLevel.ToNewLocalLevel());
    PutAmongOwnLevels(localLevel);
    SaveAs(*localLevel, *levelData);
    callback(localLevel, levelData);
}

// True means that the caller may go on; with false the player has been told why not. A lock
// without the daily feature has no end that could be shown.
bool CheckUnlocked(const Level& level) {
    if (!level.locked) return true;
    if (!level.dailyFeature) {
        ShowProblem(LevelServiceResult::LEVEL_LOCKED);
        return false;
    }
    // The lock ends at the midnight after the day of the feature. For the 3rd of May, at 20:00 on
    // that day 4 hours are left and are shown; from 0:00 on the 4th nothing is left, and the level
    // counts as open though its record still says locked.
    const TimeSpan left = level.dailyFeatureDate.Date() + TimeSpan::FromDays(1) - ServerTime::Now();
    if (left <= TimeSpan()) return true;  // known from before midnight
    ShowAlert("locked_as_daily_level", StringUtils::GetDurationString(left, DurationFormat::ABBREVIATION));
    return false;
}

void UploadLevel(
    const LocalLevel& localLevel, std::function<void()> callback, std::function<void()> onOutdated) {
    // Comes first because it can fail: the player then knows the code, nothing is sent, and
    // neither callback is called.
    const std::optional<UploadedFiles> files = ReadUploadedFiles(localLevel);
    if (!files) return;
    LevelService::UploadLevel(
        localLevel.CreateUploadable(), files->level, files->replay, IsLeftControlHeld(),
        EndUpload(std::move(callback), std::move(onOutdated)));
}

void UploadRankedLevel(
    const LocalLevel& localLevel, std::function<void()> callback, std::function<void()> onOutdated) {
    const std::optional<UploadedFiles> files = ReadUploadedFiles(localLevel);
    if (!files) return;
    // The arguments are evaluated before the call, so the spinner is up before the request goes
    // out.
    LevelService::UploadRankedLevel(
        localLevel.CreateUploadable(), files->level, files->replay,
        EndUpload(std::move(callback), std::move(onOutdated)));
}

void DownloadLevel(const Level& level, bool increaseVersion, Callback callback) {
    const auto localLevel = std::make_shared<LocalLevel>(level.ToLocalLevel());
    // Adds 1 or 0. Version 3 of the level becomes version 4 of the entry, while the file is still
    // asked for as version 3 below.
    localLevel->version += increaseVersion;
    DownloadLevel(localLevel, level.version, std::move(callback));
}

void DownloadLevel(const RankedLevel& rankedLevel, bool increaseVersion, Callback callback) {
    const auto localLevel = std::make_shared<LocalLevel>(rankedLevel.ToLocalLevel());
    localLevel->version += increaseVersion;
    // Looked up by the record's version, as the entry's may have been increased just above.
    localLevel->thumbnail = ReadCachedThumbnail(rankedLevel.id, rankedLevel.version);
    DownloadLevel(localLevel, rankedLevel.version, std::move(callback));
}

void DownloadLevel(
    const std::string& levelId, int32_t levelVersion, bool increaseVersion, Callback callback) {
    const auto localLevel = std::make_shared<LocalLevel>();
    localLevel->id = levelId;
    localLevel->version = levelVersion + increaseVersion;
    // Only id and version are known here, so the entry gets a fixed name in place of the real one.
    localLevel->name = "Downloaded level";
    localLevel->thumbnail = ReadCachedThumbnail(levelId, levelVersion);
    DownloadLevel(localLevel, levelVersion, std::move(callback));
}

void DownloadLevel(std::shared_ptr<LocalLevel> localLevel, int32_t originalVersion, Callback callback) {
    // An own level isn't overwritten: its file would be the target of the download, as both have
    // the same id. The callback isn't called then.
    if (IsOwnLevel(localLevel->id)) return Tell("level_already_in_local_list");
    // Has to be open before the call, since the loader may call back before LoadLevel returns.
    SpinnerController::Instance().Open();
    LevelLoaderController::Instance().LoadLevel(
        localLevel->id, originalVersion,
        [=](LevelLoaderResult result, std::shared_ptr<LevelData> levelData, std::exception_ptr exception) {
            SpinnerController::Instance().Close();
            if (result != LevelLoaderResult::SUCCESS) {
                return ErrorHandler::HandleLevelLoaderError(result, exception);
            }
            // The file may name another level, whose own file must not be touched.
            levelData->id = localLevel->id;
            // The entry's version, which may be one above the version that was loaded.
            levelData->version = localLevel->version;
            if (WriteLevelFile(*levelData)) {
                ContinueDownloadLevel(localLevel, originalVersion, levelData, callback);
            }
        });
}

// If the file can't be deleted, that is logged without an alert, and the entry goes all the same.
void DeleteLevel(const LocalLevel& localLevel) {
    const std::string levelId = localLevel.id;  // the entry may be one of those that go
    try {
        Files::Delete(LevelDataSerializer::GetLocalFilePath(levelId));
    } catch (...) {
        Log::Error(Log::CurrentException());
    }
    RemoveFromOwnLevels(levelId);
    SaveOwnLevels();
}

// Takes the level file from disk, so the level has to be saved before. A failure stops the steps
// after it, and files that were written by then remain.
void SaveStockLevel(const LocalLevel& localLevel) {
    TryOrTell("save_level_error", [&] {
        Files::Write(GetStockLevelFilePath(localLevel), ToJson(StockLevel(localLevel)).ToString(true));
        Files::Copy(
            LevelDataSerializer::GetLocalFilePath(localLevel.id), GetStockLevelDataFilePath(localLevel));
        const std::shared_ptr<LocalRun> run = AuthorRuns::Find(localLevel);
        // The replay and the picture are optional: without them the export goes on, and no file is
        // written for them.
        if (run && !run->replayPath.empty()) {
            Files::Copy(run->replayPath, GetStockLevelReplayFilePath(localLevel));
        }
        if (!localLevel.thumbnail.empty()) {
            Files::Write(GetStockLevelThumbnailFilePath(localLevel), FromBase64(localLevel.thumbnail));
        }
    });
}

std::string GetStockLevelFilePath(const LocalLevel& localLevel) {
    return StockPath(localLevel, "Meta", localLevel.id + ".json");
}
// The version is in the name of level files and replays, so version 3 of "abc" is "abc-3.bytes"
// and lies beside "abc-2.bytes". Record and picture are named by the id alone, with one file for
// all versions.
std::string GetStockLevelDataFilePath(const LocalLevel& localLevel) {
    return StockPath(
        localLevel, "LevelData", localLevel.id + "-" + std::to_string(localLevel.version) + ".bytes");
}
std::string GetStockLevelReplayFilePath(const LocalLevel& localLevel) {
    return StockPath(
        localLevel, "Replays", localLevel.id + "-" + std::to_string(localLevel.version) + ".bytes");
}
std::string GetStockLevelThumbnailFilePath(const LocalLevel& localLevel) {
    return StockPath(localLevel, "Thumbnails", localLevel.id + ".png");
}

}
