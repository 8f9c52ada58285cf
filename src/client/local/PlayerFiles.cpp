#include "src/client/local/PlayerFiles.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "src/client/local/LocalCache.h"
#include "src/client/local/LocalData.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/replay/ReplayFolders.h"

namespace Brastel::PlayerFiles {

namespace {

// The local data name the owner, so they come last: a change that was interrupted goes on at the next start.
struct Kind {
    std::string path;
    bool isOfAccount;  // the others are about whoever sits at the device
};
const Kind KINDS[] = {{"/progress.bin", true},   {"/localCache.bin", true},  {"/levels/local", false},
                      {"/replays/local", false}, {"/replays/editor", false}, {"/localData.bin", false}};

std::string FolderOf(const std::string& userId) {
    return Folders::Data() + "/players/" + (Files::IsPlainFileName(userId) ? userId : "nobody");
}

void Move(const std::string& from, const std::string& to) {
    if (!std::filesystem::exists(from)) return;
    Files::DeleteFolder(to);  // or the file
    Files::Move(from, to);
}

void Exchange(const std::string& oldFolder, const std::string& newFolder,
              const std::function<bool(const Kind&)>& mustGo) {
    for (const Kind& kind : KINDS) {
        if (mustGo(kind) || std::filesystem::exists(newFolder + kind.path)) {
            Move(Folders::Data() + kind.path, oldFolder + kind.path);
        }
    }
    if (std::filesystem::exists(Folders::Data() + "/localData.bin")) {
        LocalData::Instance().userId.clear();  // from here on they are nobody's
        LocalData::Save();
    }
    for (const Kind& kind : KINDS) Move(newFolder + kind.path, Folders::Data() + kind.path);
    Files::DeleteFolder(newFolder);
}

}

void GiveTo(const std::string& userId, const std::string& server) {
    const LocalData& old = LocalData::Instance();
    const std::string owner = old.userId, newFolder = FolderOf(userId);
    if (owner != userId && (!owner.empty() || std::filesystem::exists(newFolder))) {
        Log::Info("the files of " + (owner.empty() ? "nobody" : owner) + " make room for those of " + userId);
        const bool isSameServer = old.server.empty() || old.server == server;
        // These are about the device.
        const LocalSettings settings = old.settings;
        const UserAttribution attribution = old.attribution;
        const bool termsAccepted = old.termsAccepted;
        const int32_t tracking = old.appTrackingTransparencyStatus;
        try {
            Exchange(FolderOf(owner), newFolder,
                     [&](const Kind& kind) { return !owner.empty() && (kind.isOfAccount || isSameServer); });
            LocalData::Load();
        } catch (...) {
            Log::Error("the files of a player can't be moved: " + Log::CurrentException());
            LocalData::Clear(true);
        }
        LocalData& data = LocalData::Instance();
        data.settings = settings;
        data.attribution = attribution;
        data.termsAccepted = termsAccepted;
        data.appTrackingTransparencyStatus = tracking;
    }
    LocalData& data = LocalData::Instance();
    if (data.userId == userId && data.server == server) return;
    data.userId = userId;
    data.server = server;
    LocalData::Save();
}

void PutAway() {
    const std::string& owner = LocalData::Instance().userId;
    if (owner.empty()) return Delete();
    try {
        const std::string folder = FolderOf(owner);
        for (const Kind& kind : KINDS) Move(Folders::Data() + kind.path, folder + kind.path);
    } catch (...) {
        Log::Error("the files of a player can't be put away: " + Log::CurrentException());
    }
    LocalData::Clear(true);
}

void Delete() {
    LocalData::Clear(true);
    LocalCache::Clear();
    LevelDataSerializer::ClearLocalLevels();
    ReplayFolders::ClearLocalAndEditorReplays();
}

}
