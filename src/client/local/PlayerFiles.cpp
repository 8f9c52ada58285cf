#include "src/client/local/PlayerFiles.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalCache.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalDataFile.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel::PlayerFiles {

namespace {

struct Kind {
    std::string path;
    bool isOfAccount;  // the others are about whoever sits at the device
};
const Kind LOCAL_DATA{"/localData.bin", false};
const Kind KINDS[] = {
    {"/progress.bin", true},
    {"/localCache.bin", true},
    {"/levels/local", false},
    {"/replays/local", false},
    {"/replays/editor", false}};

std::string FolderOf(const std::string& userId) {
    return Folders::Data() + "/players/" + (Files::IsPlainFileName(userId) ? userId : "nobody");
}

void Move(const std::string& from, const std::string& to) {
    if (!std::filesystem::exists(from)) return;
    if (std::filesystem::exists(to)) Files::SetAside(to);
    Files::Move(from, to);
}

void Save(const Json& localData, const std::string& folder) {
    std::exception_ptr problem;
    if (!GetLocalDataFile(folder).Save(localData, problem)) std::rethrow_exception(problem);
}

// What is about the device stays.
std::unique_ptr<LocalData> LoadFor(const std::string& folder, const LocalData& old) {
    std::exception_ptr problem;
    std::unique_ptr<LocalData> data = GetLocalDataFile(folder).Load<LocalData>(problem);
    if (!data) {
        data = std::make_unique<LocalData>();
        data->OnDeserialized();
    }
    data->settings = old.settings;
    data->attribution = old.attribution;
    data->termsAccepted = old.termsAccepted;
    data->appTrackingTransparencyStatus = old.appTrackingTransparencyStatus;
    return data;
}

// The local data name the owner of all that lies beside them. So the old owner's files leave first, and the
// new one's come when the local data name them: wherever this is interrupted, nothing is anybody else's, and
// the next sign-in goes on from there.
void MakeRoomFor(const std::string& userId, const std::string& server) {
    LevelDataSerializer::FinishSaving();
    const LocalData& old = LocalData::Instance();
    const std::string oldFolder = FolderOf(old.userId), newFolder = FolderOf(userId);
    const bool isOwned = !old.userId.empty(), isSameServer = old.server.empty() || old.server == server;
    const auto mustGo = [&](const Kind& kind) {
        return (isOwned && (kind.isOfAccount || isSameServer)) ||
               std::filesystem::exists(newFolder + kind.path);
    };
    if (!isOwned) Files::DeleteFolder(oldFolder);  // nobody comes back for these
    for (const Kind& kind : KINDS) {
        if (mustGo(kind)) Move(Folders::Data() + kind.path, oldFolder + kind.path);
    }
    Json localData = ToJson(old);
    if (mustGo(LOCAL_DATA)) {
        Save(localData, oldFolder);
        localData = ToJson(*LoadFor(newFolder, old));
    }
    localData.Set("userId", userId);
    localData.Set("server", server);
    Save(localData, Folders::Data());
    LocalData::Load();
}

void BringBack(const std::string& folder) {
    for (const Kind& kind : KINDS) Move(folder + kind.path, Folders::Data() + kind.path);
    Files::Delete(folder + LOCAL_DATA.path);
    std::error_code isNotEmpty;
    for (const char* emptied : {"/levels", "/replays", ""}) {
        std::filesystem::remove(folder + emptied, isNotEmpty);
    }
    LocalData::Load();  // with the lists that have come
}

}

void GiveTo(const std::string& userId, const std::string& server) {
    const std::string owner = LocalData::Instance().userId, folder = FolderOf(userId);
    const bool isBack = std::filesystem::exists(folder);
    if (owner != userId && (!owner.empty() || isBack)) {
        Log::Info("the files of " + (owner.empty() ? "nobody" : owner) + " make room for those of " + userId);
        MakeRoomFor(userId, server);
    }
    if (isBack) BringBack(folder);
    LocalData& data = LocalData::Instance();
    if (data.userId == userId && data.server == server) return;
    data.userId = userId;
    data.server = server;
    LocalData::Save();
}

void Delete() {
    LevelDataSerializer::FinishSaving();
    LocalCache::Clear();
    LevelDataSerializer::ClearLocalLevels();
    ReplayFolders::ClearLocalAndEditorReplays();
    LocalData::Clear(true);  // last, as they name the owner of the others
}

}
