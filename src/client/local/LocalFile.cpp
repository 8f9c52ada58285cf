/*
 * Turns records into files and back, with failures caught, logged and returned. Saving goes from
 * JSON text through compression and encryption to Files::Write; Read takes the same steps
 * backwards and checks the version. Both run inside Try. A load that fails can leave a mark on the
 * path in the shared UnreadFiles, and the next save there obeys it: a damaged file is set aside
 * first, a kept one makes the save fail.
 */
#include "src/client/local/LocalFile.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/OrderedSet.h"
#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

// Damaged files are moved aside before the first save in their place. Those that could not be read for
// another reason, say a missing right or a full disk, stay where they are: the next start reads them.
struct UnreadFiles {
    OrderedSet<std::string> damaged, kept;
};

UnreadFiles& Unread() {
    static UnreadFiles files;
    return files;
}

// What is neither a FileError nor a lack of memory is blamed on the content, which a later try
// would find unchanged.
bool IsDamage(const std::exception_ptr& exception) {
    try {
        std::rethrow_exception(exception);
    } catch (const FileError&) {
        return false;
    } catch (const std::bad_alloc&) {
        return false;
    } catch (...) {
        return true;
    }
}

CipherBlock ToBlock(ByteSpan bytes) {
    CipherBlock block;
    if (bytes.size() < block.size()) throw InvalidDataError("the file is too short");
    std::ranges::copy(bytes.first(block.size()), block.begin());
    return block;
}

// Given by the build (CMakeLists.txt).
CipherBlock SecretKey() {
    static const CipherBlock KEY = ToBlock(FromBase64(LOCAL_FILE_KEY));
    return KEY;
}

Bytes Enciphered(std::string_view text) {
    Bytes file = Random::SecureBytes(CipherBlock().size());
    // Compression comes first, since encrypted bytes hardly shrink. The random bytes that start
    // the cipher stay readable in front, because Deciphered needs them.
    Bytes secret = Encrypt(Gzip::CompressQuickly(AsBytes(text)), SecretKey(), ToBlock(file));
    file.insert(file.end(), secret.begin(), secret.end());
    return file;
}

std::string Deciphered(ByteSpan file) {
    // Throws for a file shorter than one block, so the subspan below stays in range.
    CipherBlock start = ToBlock(file);
    Bytes text = Gzip::Decompress(Decrypt(file.subspan(start.size()), SecretKey(), start));
    return std::string(AsText(text));
}

}

std::string LocalFile::GetPath() const {
    std::string path = folder;
    // For folder "data", level "abc" and suffix "-2", a kind named "runList" gives
    // data/abc-2/runList.bin while Encrypt is on.
    if (levelId) path += "/" + Files::RequirePlainFileName(*levelId) + suffix;
    return path + "/" + kind.fileName + (Encrypt ? ".bin" : ".json");
}

std::exception_ptr LocalFile::Try(const char* action, const std::function<void()>& work) const {
    auto start = std::chrono::steady_clock::now();
    try {
        work();
    } catch (...) {
        Log::Error(std::string("can't ") + action + " " + kind.title + ": " + Log::CurrentException());
        return std::current_exception();
    }
    if (Verbose) {
        auto taken = std::chrono::steady_clock::now() - start;
        Log::Info(
            std::string(action) + " " + kind.title + " took " +
            std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(taken).count()) + "ms");
    }
    return nullptr;
}

bool LocalFile::Save(const Json& record, std::exception_ptr& exception) const {
    exception = Try("save", [&] {
        std::string path = GetPath();
        if (Unread().kept.Has(path)) throw FileError("what " + path + " holds is not loaded, so it stays");
        if (Unread().damaged.Has(path)) {
            if (Files::Exists(path)) Files::SetAside(path);
            // The mark goes only after the file was set aside: if that throws, the next save tries
            // again. Were it left after a success, that save would move the new file away.
            Unread().damaged.Remove(path);
        }
        if (Encrypt) {
            Files::Write(path, Enciphered(record.ToString()));
        } else {
            Files::Write(path, record.ToString(true));
        }
    });
    return !exception;
}

void LocalFile::SaveOrTell(const Json& record) const {
    std::exception_ptr exception;
    if (Save(record, exception)) return;
    if (ShowFailure) ShowFailure(Localization::Get("save_local_data_error", kind.failureCode), exception);
}

void LocalFile::Keep() const { Unread().kept.Add(GetPath()); }

std::optional<Json> LocalFile::Read() const {
    std::string path = GetPath();
    if (!Files::Exists(path)) return {};
    Bytes file = Files::Read(path);
    // An empty file counts as a missing one: no exception, no mark, and the next save writes over
    // it.
    if (file.empty()) return {};
    std::string text = Encrypt ? Deciphered(file) : Files::ReadText(path);
    if (text.empty()) return {};
    Json document = Json::Parse(text);
    int32_t version = document["version"].ToInt32();
    // For versions 3 to 4, a document of version 2 or 5 throws, and one of 3 goes on to the
    // upgrade of Load.
    if (version < kind.oldestVersion || version > kind.newestVersion) {
        throw InvalidDataError("Unsupported version " + std::to_string(version));
    }
    return document;
}

void LocalFile::RememberUnread(const std::exception_ptr& exception) const {
    // This runs outside Try, so GetPath must not be reached with an id for which it throws.
    if (levelId && !Files::IsPlainFileName(*levelId)) return;
    // Earlier marks go first, so that a successful load also lifts what Keep set.
    Unread().damaged.Remove(GetPath());
    Unread().kept.Remove(GetPath());
    if (!exception || !kind.keepsUnreadable) return;
    (IsDamage(exception) ? Unread().damaged : Unread().kept).Add(GetPath());
}

}
