// Levels that players make for each other, their contests, and the level of the day.
#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "engine/files/Base64.h"
#include "engine/files/Picture.h"
#include "src/server/Call.h"
#include "src/server/Postponed.h"
#include "src/server/levels/LevelJobs.h"
#include "src/server/levels/Levels.h"
#include "src/server/levels/RankedLevels.h"
#include "src/server/levels/Runs.h"
#include "src/server/players/Names.h"
#include "src/server/players/Reports.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/calls/LevelCalls.h"
#include "src/shared/replay/SameRun.h"

namespace Brastel {

namespace {

using enum LevelServiceResult;

constexpr int64_t MOST_BYTES_OF_AN_AUTHOR = 200 << 20;
// Base64 turns each started group of three bytes into four characters: 131072 bytes make 43691
// groups, and so 174764 characters.
constexpr size_t LARGEST_PICTURE = 128 << 10, LONGEST_PICTURE_TEXT = (LARGEST_PICTURE + 2) / 3 * 4;
constexpr int WIDEST_PICTURE = 1024, MOST_PICTURES = 200, LONGEST_REVIEW = 500;

// Keeps the order of the ids but skips levels that are gone or marked as deleted, so the answer
// may be shorter than the list it was asked for.
Json SendLevels(Call& call, const std::vector<std::string>& ids) {
    const bool forModerators = call.server.HasRight(call.userId, Right::MODERATOR);
    Json levels = Json::List();
    for (const std::string& id : ids) {
        const StoredLevel* level = call.store.Find<StoredLevel>(id);
        if (level && !level->_isDeleted) levels.Add(ToJson(ToSentLevel(call.server, *level, forModerators)));
    }
    return levels;
}

// Refuses a missing level and a deleted one alike. Some callers drop the result and call it just
// for that refusal.
const StoredLevel& GetLevel(Call& call, const std::string& id) {
    const StoredLevel* level = call.store.Find<StoredLevel>(id);
    if (!level || level->_isDeleted) throw Refusal(LEVEL_NOT_FOUND);
    return *level;
}

// --- Reading ----------------------------------------------------------------------------------------------

bool IsDescending(const std::string& direction) {
    Require(direction == "asc" || direction == "desc");
    return direction == "desc";
}

// Goes on after the last level as the client holds it: that one may have changed or gone since.
ListValue ValueOf(const Level& level, const std::string& order) {
    if (order == "dailyFeatureDate") return Moment(level.dailyFeatureDate.ToUtc());
    if (order == "creationDate") return Moment(level.creationDate.ToUtc());
    if (order == "hotScore") return level.hotScore;
    if (order == "nameSearch") return level.nameSearch;
    if (order == "likes") return int64_t(level.likes);
    // The order is a bare time frame here, such as 202405, since GetLevels has cut off the prefix.
    // A level without likes in that time counts as 0.
    return int64_t(level.likesPerTimeFrame.GetOr(order, 0));
}

ListQuery QueryAfter(
    const std::optional<Level>& last, const std::string& order, const std::string& direction) {
    ListQuery query{.limit = Constants::LEVEL_BROWSER_ENTRY_COUNT, .descending = IsDescending(direction)};
    // The id goes along with the value, as several levels may share the same value, say the same
    // number of likes.
    if (last) query.after = std::pair(ValueOf(*last, order), last->id);
    return query;
}

Json GetLevels(
    Call& call, const std::string& order, const std::string& direction, const std::string& name,
    const std::optional<Level>& last) {
    constexpr std::string_view LIKES = "likesPerTimeFrame.";
    if (order.starts_with(LIKES)) {
        const std::string timeFrame = order.substr(LIKES.size());
        // Either a year such as 2024 or a year with its month such as 202405: those are the two
        // keys under which CountLike counts.
        Require(timeFrame.size() == 4 || timeFrame.size() == 6);
        ListQuery query = QueryAfter(last, timeFrame, direction);
        query.scope = timeFrame;
        return SendLevels(call, call.store.List("levels.likesPerTimeFrame", query));
    }
    constexpr std::array ORDERS{"dailyFeatureDate", "hotScore", "creationDate", "nameSearch"};
    // The order becomes part of the name of a list below, so it has to be one of these.
    Require(Contains(ORDERS, order));
    ListQuery query = QueryAfter(last, order, direction);
    // UploadLevel stores nameSearch in lower case, so what is searched for has to be lowered in
    // the same way to match.
    if (order == "nameSearch") query.prefix = ToLower(name);
    return SendLevels(call, call.store.List("levels." + order, query));
}

// Each once, and no more than a page: they come with their pictures.
Json GetSpecificLevels(Call& call, const std::vector<std::string>& ids) {
    // The limit holds for the ids as they were sent, before repeated ones are dropped. That also
    // keeps the search through wanted short.
    Require(ids.size() <= size_t(Constants::LEVEL_BROWSER_ENTRY_COUNT));
    std::vector<std::string> wanted;
    for (const std::string& id : ids) {
        if (!Contains(wanted, id)) wanted.push_back(id);
    }
    return SendLevels(call, wanted);
}

Json GetUserLevels(Call& call, const std::optional<Level>& last) {
    ListQuery query = QueryAfter(last, "creationDate", "desc");
    query.scope = call.userId;
    return SendLevels(call, call.store.List("levels.own", query));
}

Json GetAuthorLevels(
    Call& call, const std::string& authorId, const std::string& order, const std::string& direction,
    const std::optional<Level>& last) {
    // As in GetLevels, the order ends up in the name of the list, so nothing but these two is let
    // through.
    Require(order == "likes" || order == "creationDate");
    ListQuery query = QueryAfter(last, order, direction);
    query.scope = authorId;
    return SendLevels(call, call.store.List("levels.author." + order, query));
}

Json GetTopReportedLevels(Call& call, const std::string& lastLevelId, int lastPendingReports) {
    ListQuery query{.limit = Constants::LEVEL_BROWSER_ENTRY_COUNT, .descending = true};
    // An empty id asks for the first page. Otherwise the count and the id together mark the place
    // where the last page ended, as the client saw it.
    if (!lastLevelId.empty()) query.after = std::pair(ListValue(lastPendingReports), lastLevelId);
    return SendLevels(call, call.store.List("levels.reports", query));
}

Bytes GetLevelData(Call& call, const std::string& levelId, int levelVersion) {
    // Goes by the file alone and doesn't look at the stored level, so an earlier version can still
    // be fetched as long as its file is kept.
    std::optional<Bytes> file = call.store.FindFile(LevelFile(levelId, levelVersion));
    if (!file) throw Refusal(LEVEL_NOT_FOUND);
    return std::move(*file);
}

// --- Uploading --------------------------------------------------------------------------------------------

struct Upload {
    // Comes from the client, but CheckFiles overwrites its times, laps and ravuLevel with what the
    // replay and the level file say.
    LocalLevel record;
    Bytes level, picture;
    // Empty when none was sent. StoreFiles then removes a replay that an earlier upload of the
    // same version has left.
    std::optional<Bytes> replay;
    std::exception_ptr problem = nullptr;  // with the files
    bool wantsForce = false;               // a developer's wish, which takes a right
    // Whether runs go on it as on the one that it replaces, once that was looked at.
    std::shared_ptr<std::optional<bool>> isSameCourse = std::make_shared<std::optional<bool>>();
    // Counts the same three files as StoredSize, so that the difference of the two is what an
    // upload adds.
    int64_t Size() const { return int64_t(level.size() + picture.size() + (replay ? replay->size() : 0)); }
};

// What the game itself couldn't read is not stored. The file knows best what it is.
void CheckFiles(const Server& server, Upload& upload) {
    LocalLevel& record = upload.record;
    if (upload.replay) {
        Bytes replay;
        // Unpacks the replay into the local variable, from which the finish is read. The upload
        // keeps the bytes as they were sent.
        RequireReplay(server, *upload.replay, &replay);
        record.authorTime = GetRecordedFinish(replay);  // whatever the record claims
        Require(record.authorTime > 0);
    } else {  // others ask for the author's replay wherever there is a time
        record.authorTime = 0;
        record.authorLapTimes->clear();
    }
    std::exception_ptr error;
    const std::shared_ptr<LevelData> level = LevelDataSerializer::LoadStockLevelData(upload.level, error);
    // The files are stored under names made from the record's id and version, so the level inside
    // has to carry the same ones.
    Require(level && level->id == record.id && level->version == record.version);
    // A level of three laps may have up to three lap times. One is accepted even where the file
    // gives no positive number of laps.
    Require(record.authorLapTimes->size() <= size_t(std::max(level->laps, 1)));
    record.laps = level->laps;
    record.ravuLevel = level->ravuLevel;
    if (level->authorTime != record.authorTime) {  // whoever plays it sees what the file says
        level->authorTime = record.authorTime;
        level->authorLapTimes.ShareWith(record.authorLapTimes);
        // The bytes are replaced before anything is measured, compared or stored. Size,
        // IsKnownOtherwise and RequireSameCourse therefore all see the rewritten file, and an
        // upload that is sent once more is compared in the same form in which it was stored.
        upload.level = LevelDataSerializer::ToBytes(*level);
    }
    // Without a thumbnail the picture stays empty, which makes StoreFiles remove the one stored
    // for this version.
    if (record.thumbnail.empty()) return;
    try {
        upload.picture = FromBase64(record.thumbnail);
        Require(upload.picture.size() <= LARGEST_PICTURE);
        // The decoded picture is dropped. It is decoded just to find out whether that works, and a
        // failure ends in one of the handlers below.
        DecodePicture(upload.picture, WIDEST_PICTURE);
    } catch (const FormatError&) {
        throw InvalidData();
    } catch (const InvalidDataError&) {
        throw InvalidData();
    }
}

// Unpacks and checks all of it, which may take long. What is wrong with the files is told once the rest is
// right.
Upload ReadUpload(const Server& server, LocalLevel record, Bytes level, Bytes replay) {
    // This stands outside the try block, so a bad id, version or time ends the upload at once
    // instead of waiting in problem.
    Require(IsClientId(record.id) && record.version > 0 && record.authorTime >= 0);
    record.name = Trim(record.name);
    Upload upload{std::move(record), std::move(level), {}, std::nullopt};
    if (!replay.empty()) upload.replay = std::move(replay);
    try {
        CheckFiles(server, upload);
    } catch (const Refusal&) {
        // Kept for later, because a ban or a bad name should be told first and takes the call to
        // find out. UploadLevel and UploadRankedLevel throw it again before they change anything
        // in the store.
        upload.problem = std::current_exception();
    }
    return upload;
}

void StoreFiles(Call& call, const Upload& upload) {
    const LocalLevel& record = upload.record;
    // A null pointer removes the file. Otherwise a picture or replay from an earlier upload of the
    // same version would stay beside a level that it doesn't belong to.
    const auto put = [&](const std::string& name, const Bytes* data) {
        data ? call.store.PutFile(name, *data) : call.store.RemoveFile(name);
    };
    put(LevelFile(record.id, record.version), &upload.level);
    put(PictureFile(record.id, record.version), upload.picture.empty() ? nullptr : &upload.picture);
    put(ReplayFile(record.id, record.version, Constants::AUTHOR_RUN_ID),
        upload.replay ? &*upload.replay : nullptr);
}

// Of the files that an upload replaces.
int64_t StoredSize(Call& call, const LocalLevel& record) {
    int64_t size = 0;
    for (const std::string& name :
         {LevelFile(record.id, record.version), PictureFile(record.id, record.version),
          ReplayFile(record.id, record.version, Constants::AUTHOR_RUN_ID)}) {
        // Files that aren't there count as nothing, so for a new version the whole upload is
        // growth.
        if (const std::optional<Bytes> file = call.store.FindFile(name)) size += int64_t(file->size());
    }
    return size;
}

void RequireName(Call& call, const std::string& name) {
    // Both limits are included and count the bytes of the name, which ReadUpload has already
    // trimmed.
    const bool fits = int(name.size()) >= Constants::MIN_LEVEL_NAME_LENGTH &&
                      int(name.size()) <= Constants::MAX_LEVEL_NAME_LENGTH &&
                      Constants::CheckLevelNameCharacters(name) && !HasRefusedWord(call.server, name);
    if (!fits) throw Refusal(BAD_NAME);
}

bool IsBannedFromUploads(const User& user, DateTime now) {
    // One penalty is enough: a ban that is in force, an upload ban for ever, or a temporary upload
    // ban whose end is still to come. At the very moment of its endDate the temporary one no
    // longer counts.
    return std::ranges::any_of(user.penalties, [&](const UserPenalty& penalty) {
        return penalty.IsCurrentlyBanned(now) || penalty.type == PenaltyType::PERMANENT_LEVEL_UPLOAD_BAN ||
               (penalty.type == PenaltyType::TEMPORARY_LEVEL_UPLOAD_BAN && penalty.endDate > now);
    });
}

// What reviewers see of it is what they judge.
template <class Submission>
void ShowUploaded(Call& call, Submission& submission, const StoredLevel& level) {
    submission.displayName = call.GetUser().displayName;
    submission.levelVersion = level.version;
    submission.levelName = level.name;
}

// An entry of the contest that runs. A newer version replaces what is shown; the reviews stay.
void EnterContest(Call& call, const StoredLevel& level) {
    const auto settings = FromJson<GameSettings>(call.server.numbers["gameSettings"]);
    // No code means that no contest runs. A level that arrives exactly at the end date still takes
    // part, a private one doesn't.
    if (settings.levelSubmissionCode.empty() || settings.levelSubmissionEndDate < call.now ||
        level.privateLevel)
        return;
    LevelSubmission* entry = nullptr;
    for (const std::string& id : call.store.List("levelSubmissions.level", {.scope = level.id})) {
        LevelSubmission& other = call.store.Edit<LevelSubmission>(id);
        // A level may have entries from earlier contests as well. Just the one with the code of
        // the running contest is updated.
        if (other.code == settings.levelSubmissionCode) entry = &other;
    }
    if (!entry) {
        // The entry gets an id of its own rather than that of the level, since one level may enter
        // several contests. Its date is set here alone, so a newer version doesn't change it.
        const std::string id = MakeId();
        entry = &call.store.Make<LevelSubmission>(id);
        entry->id = id;
        entry->userId = call.userId;
        entry->code = settings.levelSubmissionCode;
        entry->levelId = level.id;
        entry->date = call.now;
    }
    ShowUploaded(call, *entry, level);
}

// Whoever mends what waits keeps their place in line. What was declined comes first in the list of those.
// What has had its day stays as it was judged: a cup may take it.
void RenewDailySubmission(Call& call, const StoredLevel& level) {
    const DailyLevelSubmission* old = call.store.Find<DailyLevelSubmission>(level.id);
    if (level.privateLevel || !old || old->state == DailyLevelSubmissionState::FEATURED) return;
    DailyLevelSubmission& submission = call.store.Edit<DailyLevelSubmission>(level.id);
    ShowUploaded(call, submission, level);
    // Just the date moves. The state stays REJECTED until a reviewer changes it, for which
    // SetDailyLevelSubmissionState demands isForced.
    if (submission.state == DailyLevelSubmissionState::REJECTED) submission.date = call.now;
    // It was accepted while it was private, and may be another one now.
    if (submission.state == DailyLevelSubmissionState::QUEUED)
        submission.state = DailyLevelSubmissionState::PENDING;
}

// Whether others know that version as it was before: by their runs, or as reviewers, who accept it by its
// number and see its name and picture.
bool IsKnownOtherwise(Call& call, const StoredLevel& old, const Upload& upload) {
    const LocalLevel& record = upload.record;
    // A missing file counts as another one too, since an empty optional doesn't equal any bytes.
    const bool isOther = call.store.FindFile(LevelFile(record.id, record.version)) != upload.level;
    if (call.store.Find<DailyLevelSubmission>(record.id)) {
        const auto picture = call.store.FindFile(PictureFile(record.id, record.version));
        // For reviewers a new name or picture is enough to make it a different level, even when
        // the file is the same. A picture that is missing equals an empty one, so two uploads
        // without pictures don't differ.
        return isOther || record.name != old.name || picture.value_or(Bytes()) != upload.picture;
    }
    // Without a submission just the course file matters, and only if somebody other than the
    // author has a run on that version.
    return isOther && HasRunOfOthers(call.server, record.id, record.version, call.userId);
}

// All refusals come before StoreFiles, so a refused upload leaves files and level as they were.
// The problem with the files is thrown after the checks of ban, name, id and author, and before
// the files are measured or compared.
void UploadLevel(Call& call, const Upload& upload) {
    const LocalLevel& record = upload.record;
    const bool isForced = upload.wantsForce && call.server.HasRight(call.userId, Right::ADMIN);
    if (IsBannedFromUploads(call.GetUser(), call.now)) throw Refusal(USER_BANNED);
    RequireName(call, record.name);
    // Ids of the game's own catalogue and of ranked levels are taken, whoever uploads.
    if (GetCatalogues().levels.Find(record.id) || FindRankedLevel(call.server, record.id)) {
        throw Refusal(LEVEL_ID_ALREADY_EXISTS);
    }
    const StoredLevel* old = call.store.Find<StoredLevel>(record.id);
    // This holds for a deleted level too: its id stays with its author, and nobody else can take
    // it over.
    if (old && old->author.id != call.userId) throw Refusal(NOT_THE_AUTHOR);
    if (old && !old->_isDeleted && ToSentLevel(call.server, *old).locked) throw Refusal(LEVEL_LOCKED);
    if (upload.problem) std::rethrow_exception(upload.problem);
    // Has to be measured before StoreFiles, which replaces the very files that StoredSize looks
    // up. It is negative when the new files are smaller.
    const int64_t growth = upload.Size() - StoredSize(call, record);
    int64_t size = growth;
    // Adds what all levels of the author take up. With 199 MiB stored, replacing files of 1 MiB by
    // 3 MiB grows by 2 MiB and makes 201 MiB, which is refused; exactly 200 MiB still passes.
    for (const auto& [stored, id] : call.store.ListValues("levels.size", {.scope = call.userId}))
        size += std::get<int64_t>(stored);
    if (size > MOST_BYTES_OF_AN_AUTHOR) throw Refusal(INVALID_REQUEST);

    // With version 5 stored, 6 goes through and 4 is refused. Another 5 is accepted as long as the
    // level isn't deleted and nobody knows that version differently. A deleted level thus needs a
    // higher version to come back, unless the upload is forced.
    if (old && record.version <= old->version && !isForced) {
        if (record.version < old->version || old->_isDeleted) throw Refusal(INVALID_VERSION);
        // An answer got lost. What the author has changed since, say the name, counts.
        if (IsKnownOtherwise(call, *old, upload)) throw Refusal(INVALID_VERSION);
    }
    StoreFiles(call, upload);
    StoredLevel& level =
        old ? call.store.Edit<StoredLevel>(record.id) : call.store.Make<StoredLevel>(record.id);
    // A new level and one that comes back after deletion start with a fresh creation date. An
    // update keeps the old one, so it doesn't rise in the lists by date, nor in its hot score.
    if (!old || level._isDeleted) {
        level._isDeleted = false;
        level.id = record.id;
        level.author.id = call.userId;
        level.creationDate = call.now;
    }
    level.version = record.version;
    level.name = record.name;
    level.nameSearch = ToLower(record.name);
    level.updateDate = call.now;
    // The cast assigns just the part that both types have in common and leaves the other fields of
    // the stored level alone.
    static_cast<LevelTimes&>(level) = record;
    level.laps = record.laps;
    level.ravuLevel = record.ravuLevel;
    level.privateLevel = record.privateLevel;
    // Adds the difference, as earlier versions go on counting: 300000 bytes for version 1 and
    // 500000 for version 2 make 800000. Uploading version 2 again with 450000 brings it down to
    // 750000.
    level._size += growth;
    if (!Contains(level._versions, record.version)) level._versions.push_back(record.version);
    // A version that is uploaded again has its files back, so it must not stay among the deleted
    // ones.
    std::erase(level._deletedVersions, record.version);
    level.hotScore = GetHotScore(level.likes, level.creationDate, call.now);
    // These two come last because they copy the version and name from the level, and look at
    // privateLevel, all of which have just been set.
    EnterContest(call, level);
    RenewDailySubmission(call, level);
}

std::string GetCourseHashOf(ByteSpan file) {
    std::exception_ptr error;
    const std::shared_ptr<LevelData> level = LevelDataSerializer::LoadStockLevelData(file, error);
    // A file that can't be read gives an empty text instead of an error.
    return level ? GetCourseHash(*level) : "";
}

// All who stand in a ranking have run on the same course, and whoever has opened it once keeps its file.
// Medals and looks may change.
void RequireSameCourse(Call& call, const Upload& upload) {
    const LocalLevel& record = upload.record;
    const std::optional<Bytes> old = call.store.FindFile(LevelFile(record.id, record.version));
    // A version without a stored file has nothing to keep to, and equal bytes need no closer look.
    if (!old || old == upload.level) return;
    // Three states: empty while nothing has been compared, then true or false. Loading and hashing
    // two levels is left to the postponed work, which holds its own copies of both files and
    // shares the place for the answer with this upload. When the answer is there, the check goes
    // on below.
    if (!*upload.isSameCourse) {
        throw Postponed{.work = [old = *old, level = upload.level, isSame = upload.isSameCourse] {
            *isSame = IsSameCourse(GetCourseHashOf(old), GetCourseHashOf(level));
        }};
    }
    if (!**upload.isSameCourse) throw Refusal(INVALID_VERSION);
}

void UploadRankedLevel(Call& call, const Upload& upload) {
    RequireName(call, upload.record.name);
    if (upload.problem) std::rethrow_exception(upload.problem);
    // What a player has uploaded under that id is theirs, and goes when they delete it.
    const StoredLevel* players = call.store.Find<StoredLevel>(upload.record.id);
    // Both kinds of level keep their files under names made from id and version. If the player has
    // version 4, the ranked one must be at least 5, or StoreFiles would overwrite the player's
    // files.
    if (players && upload.record.version <= players->version) throw Refusal(INVALID_VERSION);
    // Has to come before StoreFiles: it compares with the stored file, and when it throws
    // Postponed nothing may have been changed yet.
    RequireSameCourse(call, upload);
    StoreFiles(call, upload);
    LocalLevel record = upload.record;
    // Without this, a newer version of a ranked level would lose its author.
    if (const RankedLevel* old = FindRankedLevel(call.server, record.id)) {  // uploads don't name the author
        record.authorId = old->authorId;
        record.authorDisplayName = old->authorDisplayName;
    }
    PutRankedLevel(call.server, record);
}

// --- Deleting and liking ----------------------------------------------------------------------------------

void DeleteOwnLevel(Call& call, const std::string& levelId) {
    const StoredLevel* level = call.store.Find<StoredLevel>(levelId);
    // Deleting what is already gone counts as done, so a client may send the call again when an
    // answer got lost.
    if (!level || level->_isDeleted) return;
    if (level->author.id != call.userId) throw Refusal(NOT_THE_AUTHOR);
    if (ToSentLevel(call.server, *level).deleteLocked) throw Refusal(LEVEL_DELETE_LOCKED);
    DeleteLevel(call.server, level->id);
}

void DeleteAnyLevel(Call& call, const std::string& levelId) {
    const StoredLevel* level = call.store.Find<StoredLevel>(levelId);
    if (!level || level->_isDeleted) return;
    // Works on a copy, so the stored level keeps its flag. IsNeeded is asked as if this weren't
    // the level of the day, which means that being featured alone doesn't keep a moderator from
    // deleting it.
    StoredLevel other = *level;
    other.dailyFeature = false;  // then today has none
    if (IsNeeded(call.server, other)) throw Refusal(LEVEL_DELETE_LOCKED);
    DeleteLevel(call.server, level->id);
}

// Likes count in the month and year in which they were given.
void CountLike(StoredLevel& level, DateTime date, int change) {
    // Neither the total nor the counts per time frame fall below 0, even when a like is taken back
    // that they don't contain.
    level.likes = std::max(level.likes + change, 0);
    const std::string month = date.Format("yyyyMM");
    // A like from May 2024 changes the counts under 202405 and 2024.
    for (const std::string& timeFrame : {month, month.substr(0, 4)}) {
        int& likes = level.likesPerTimeFrame[timeFrame];
        likes = std::max(likes + change, 0);
    }
}

void SetLevelLike(Call& call, const std::string& levelId, bool like) {
    GetLevel(call, levelId);
    LevelProgress& progress = call.store.Edit<UserProgressPart>(call.userId).levelProgresses[levelId];
    // Setting the same state twice changes nothing, so a repeated call doesn't count a like twice.
    if (progress.like == like) return;
    // A like that is taken back is subtracted where it was added: given in January and withdrawn
    // in March, it lowers the count of January. That is why likeDate has to stay as it is until
    // the like is gone.
    CountLike(call.store.Edit<StoredLevel>(levelId), like ? call.now : progress.likeDate, like ? 1 : -1);
    progress.like = like;
    if (like) progress.likeDate = call.now;
}

void ResetPendingReports(Call& call, const std::string& levelId) {
    GetLevel(call, levelId);
    ForgetReports(call.store, levelId, call.store.Edit<StoredLevel>(levelId).pendingReports);
}

// --- Contests ---------------------------------------------------------------------------------------------

LevelSubmission& EditSubmission(Call& call, const std::string& id) {
    // Asks first, so that an unknown id ends in a refusal the client understands and Edit is
    // reached just for entries that exist.
    if (!call.store.Find<LevelSubmission>(id)) throw Refusal(LEVEL_SUBMISSION_NOT_FOUND);
    return call.store.Edit<LevelSubmission>(id);
}

LevelSubmissionReview PostLevelSubmissionReview(
    Call& call, const std::string& submissionId, float score, const std::string& text) {
    LevelSubmission& submission = EditSubmission(call, submissionId);
    if (submission.userId == call.userId) throw Refusal(CANNOT_REVIEW_YOUR_LEVEL);
    // Both ends of the range are allowed. A score that is not a number fails the comparisons and
    // is refused as well.
    Require(score >= 0 && score <= 100 && Unicode::Length(text) <= LONGEST_REVIEW);
    // Has to be asked before the next line, which makes the review if there is none. Each reviewer
    // has one review per entry: a second one replaces score and text but keeps the creation date.
    const bool isNew = !submission.reviews.Has(call.userId);
    LevelSubmissionReview& review = submission.reviews[call.userId];
    if (isNew) review.creationDate = call.now;
    review.updateDate = call.now;
    review.score = score;
    review.text = text;
    return review;
}

void DeleteLevelSubmissionReview(Call& call, const std::string& submissionId) {
    EditSubmission(call, submissionId).reviews.Remove(call.userId);
}

std::string PictureText(Call& call, const std::string& levelId, int levelVersion) {
    const std::optional<Bytes> picture = call.store.FindFile(PictureFile(levelId, levelVersion));
    return picture ? ToBase64(*picture) : "";
}

// All of a contest, which may be thousands. With pictures only as many as a phone can take: first those that
// the reviewer has yet to judge.
Json GetLevelSubmissions(Call& call, const std::string& code) {
    // These are copies, so the pictures filled in below go into the answer and not into the store.
    std::vector<LevelSubmission> submissions;
    for (const std::string& id : call.store.List("levelSubmissions", {.scope = code}))
        submissions.push_back(call.store.Get<LevelSubmission>(id));
    int pictures = 0;
    // The first round takes what the reviewer hasn't judged, the second what they have. Of 250
    // entries with 120 unjudged, those 120 get their pictures, then 80 of the judged ones, and 50
    // are sent without. The order of the list stays the same.
    for (bool isJudged : {false, true}) {
        for (LevelSubmission& submission : submissions) {
            if (pictures == MOST_PICTURES) break;
            if (submission.reviews.Has(call.userId) != isJudged) continue;
            submission.levelThumbnail = PictureText(call, submission.levelId, submission.levelVersion);
            // An entry without a stored picture counts as well, so at most this many files are
            // looked up.
            ++pictures;
        }
    }
    return ToJson(submissions);
}

void AddLevelSubmissionToVault(Call& call, const std::string& submissionId, const std::string& vault) {
    LevelSubmission& submission = EditSubmission(call, submissionId);
    // The one vault there is so far; other names are refused rather than stored.
    Require(vault == "clubLeague");
    submission.vault = vault;
}

void RemoveLevelSubmissionFromVault(Call& call, const std::string& submissionId) {
    EditSubmission(call, submissionId).vault.clear();
}

// --- The level of the day ---------------------------------------------------------------------------------

Json GetDailyLevelSubmissions(
    Call& call, DailyLevelSubmissionState state, const std::string& direction, DateTime lastDate) {
    const bool descending = IsDescending(direction);
    // The date alone marks the place, so an id is needed to go with it. In ascending order that is
    // a character which sorts behind ASCII letters and digits, and the page begins after the
    // entries of that very date.
    const int64_t last = Moment(lastDate.ToUtc());
    // Strictly beyond that date, whatever the ids.
    const ListQuery query{
        .scope = std::string(EnumName(state)),
        .limit = Constants::LEVEL_BROWSER_ENTRY_COUNT,
        .descending = descending,
        .after = std::pair(ListValue(last), std::string(descending ? "" : "\x7F"))};
    Json submissions = Json::List();
    for (const std::string& id : call.store.List("dailyLevelSubmissions", query)) {
        // A copy again: the picture is for the answer alone.
        DailyLevelSubmission submission = call.store.Get<DailyLevelSubmission>(id);
        submission.levelThumbnail = PictureText(call, submission.levelId, submission.levelVersion);
        submissions.Add(ToJson(submission));
    }
    return submissions;
}

std::pair<int, int> GetDailyLevelSubmissionStats(Call& call) {
    // The scopes are the names of the states, as in GetDailyLevelSubmissions. The pair holds those
    // that wait for a review first, then those that were accepted.
    auto count = [&](const char* state) {
        return call.store.Count("dailyLevelSubmissions", {.scope = state});
    };
    return {count("PENDING"), count("QUEUED")};
}

void RequireTags(const std::vector<std::string>& tags) {
    // An empty list passes, which is how a level is left without tags.
    Require(
        std::ranges::all_of(tags, [](const std::string& tag) { return tag == Constants::LEVEL_TAG_RACE; }));
}

void SetDailyLevelSubmissionState(
    Call& call, const std::string& id, DailyLevelSubmissionState state, const std::vector<std::string>& tags,
    bool isForced, std::optional<int> seenVersion) {
    RequireTags(tags);
    const DailyLevelSubmission* old = call.store.Find<DailyLevelSubmission>(id);
    if (!old) throw Refusal(DAILY_LEVEL_SUBMISSION_NOT_FOUND);
    // Reviewers can't decide on their own levels, not even with isForced.
    if (old->userId == call.userId) throw Refusal(CANNOT_REVIEW_YOUR_LEVEL);
    // Two reviewers may open the same one. The second to answer is told so, unless they insist.
    if (old->state != DailyLevelSubmissionState::PENDING && !isForced) {
        throw Refusal(DAILY_LEVEL_SUBMISSION_ALREADY_REVIEWED);
    }
    // Only the day itself features one.
    if (old->state == DailyLevelSubmissionState::FEATURED || state == DailyLevelSubmissionState::FEATURED) {
        throw Refusal(INVALID_REQUEST);
    }
    // If the reviewer has seen version 3 and the author has uploaded 4 meanwhile, the verdict is
    // refused. A client that doesn't name a version is taken to mean the current one.
    if (seenVersion.value_or(old->levelVersion) != old->levelVersion) throw Refusal(INVALID_VERSION);
    const bool isPrivate = GetLevel(call, old->levelId).privateLevel;
    // A private level can still be declined, but not wait for its day. GetLevel has already
    // refused one that was deleted.
    if (isPrivate && state == DailyLevelSubmissionState::QUEUED) throw Refusal(INVALID_REQUEST);
    DailyLevelSubmission& submission = call.store.Edit<DailyLevelSubmission>(id);
    submission.state = state;
    submission.reviewerUserId = call.userId;
    // The tags replace those the level had, whatever the new state is, also when it is declined.
    call.store.Edit<StoredLevel>(submission.levelId).tags = tags;
}

void CreateDailyLevelSubmissionFromLevel(
    Call& call, const std::string& levelId, const std::vector<std::string>& tags,
    std::optional<int> seenVersion) {
    RequireTags(tags);
    const StoredLevel& level = GetLevel(call, levelId);
    if (seenVersion.value_or(level.version) != level.version) throw Refusal(INVALID_VERSION);
    if (level.privateLevel) throw Refusal(INVALID_REQUEST);
    // Submissions are stored under the id of their level, so there is one per level at most, in
    // whatever state it is.
    if (call.store.Find<DailyLevelSubmission>(level.id)) throw Refusal(DAILY_LEVEL_SUBMISSION_ALREADY_EXISTS);
    const User* author = call.store.Find<User>(level.author.id);
    // A reviewer's pick from others is accepted straight away. Their own level has to wait as
    // PENDING, and since SetDailyLevelSubmissionState refuses them there, another reviewer
    // decides.
    const bool isOwn = level.author.id == call.userId;
    call.store.Make<DailyLevelSubmission>(
        level.id, {.id = level.id,
                   .userId = level.author.id,
                   .displayName = author ? author->displayName : "",
                   .levelId = level.id,
                   .levelVersion = level.version,
                   .levelName = level.name,
                   .date = call.now,
                   .state = isOwn ? DailyLevelSubmissionState::PENDING : DailyLevelSubmissionState::QUEUED,
                   .createdByReviewer = true});
    call.store.Edit<StoredLevel>(level.id).tags = tags;
}

}

// Ties each call to the function that serves it, along with the right it takes and the size it may
// have. Functions above that don't check a right themselves, such as DeleteAnyLevel, depend on the
// options given here.
void AddLevelCalls(Routes& routes) {
    using Calls = LevelCalls<Served>;
    constexpr size_t LARGEST_UPLOAD = 8 << 20;
    const RouteOptions reviewer{.right = Right::LEVEL_REVIEWER},
        dailyReviewer{.right = Right::DAILY_LEVEL_REVIEWER};
    const RouteOptions moderator{.right = Right::MODERATOR}, admin{.right = Right::ADMIN};
    // What comes with a picture: an upload, and the last level of a page.
    const RouteOptions withPicture{.longestText = LONGEST_PICTURE_TEXT};
    routes.Add(Calls::GetUserLevels, GetUserLevels, withPicture);
    routes.Add(Calls::GetLevels, GetLevels, withPicture);
    routes.Add(Calls::GetSpecificLevels, GetSpecificLevels);
    routes.Add(Calls::GetAuthorLevels, GetAuthorLevels, withPicture);
    routes.Add(Calls::GetTopReportedLevels, GetTopReportedLevels, moderator);
    routes.Add(Calls::GetLevelData, GetLevelData);
    // An upload has two stages: the first reads the files with nothing but a const Server, the
    // second has the call and changes the store. The wish to force is just noted in the first, as
    // the user's right can't be looked up before the second.
    routes.AddUpload(
        Calls::UploadLevel,
        [](const Server& server, LocalLevel record, Bytes level, Bytes replay, bool force) {
            Upload upload = ReadUpload(server, std::move(record), std::move(level), std::move(replay));
            upload.wantsForce = force;
            return upload;
        },
        UploadLevel, {.largestBody = LARGEST_UPLOAD, .longestText = LONGEST_PICTURE_TEXT});
    routes.Add(Calls::DeleteLevel, DeleteOwnLevel);
    routes.Add(Calls::SetLevelLike, SetLevelLike);
    routes.Add(Calls::PostLevelSubmissionReview, PostLevelSubmissionReview, reviewer);
    routes.Add(Calls::DeleteLevelSubmissionReview, DeleteLevelSubmissionReview, reviewer);
    routes.Add(Calls::GetLevelSubmissions, GetLevelSubmissions, reviewer);
    routes.Add(Calls::AddLevelSubmissionToVault, AddLevelSubmissionToVault, admin);
    routes.Add(Calls::RemoveLevelSubmissionFromVault, RemoveLevelSubmissionFromVault, admin);
    routes.Add(Calls::DeleteAnyLevel, DeleteAnyLevel, moderator);
    routes.Add(Calls::ResetPendingReports, ResetPendingReports, moderator);
    routes.Add(Calls::GetDailyLevelSubmissions, GetDailyLevelSubmissions, dailyReviewer);
    routes.Add(Calls::GetDailyLevelSubmissionStats, GetDailyLevelSubmissionStats, dailyReviewer);
    routes.Add(Calls::SetDailyLevelSubmissionState, SetDailyLevelSubmissionState, dailyReviewer);
    routes.Add(
        Calls::CreateDailyLevelSubmissionFromLevel, CreateDailyLevelSubmissionFromLevel, dailyReviewer);
    // ReadUpload serves directly here, as there is no wish to force. The right is demanded by the
    // route, so UploadRankedLevel doesn't ask for it again.
    routes.AddUpload(
        Calls::UploadRankedLevel, ReadUpload, UploadRankedLevel,
        {.right = Right::ADMIN, .largestBody = LARGEST_UPLOAD, .longestText = LONGEST_PICTURE_TEXT});
}

}
