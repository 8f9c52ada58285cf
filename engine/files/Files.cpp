/*
 * Wraps the file calls of the system so that failures become a FileError with path and reason.
 * Saving is the centre: Write fills a file beside the target, syncs it and renames it, and Copy,
 * as well as Move between file systems, go through it. SetAside builds on Move. RunInBackground
 * puts work on one shared thread and reports back through the main thread's queue.
 */
#include "engine/files/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <mutex>

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/Folders.h"
#include "engine/files/ThreadPool.h"
#include "engine/object/Runtime.h"

namespace Brastel::Files {

namespace {

// The default `reason` is read from errno at the place of the call, so nothing that may change
// errno can come between the failed call and this one.
[[noreturn]] void Fail(const char* what, const std::string& path, int reason = errno) {
    throw FileError(std::string("can't ") + what + " " + path + ": " + std::strerror(reason));
}

// Owns an open file and closes it on every way out, exceptions included. A negative number stands
// for a failed open and is left alone.
class Descriptor {
public:
    explicit Descriptor(int number) : number(number) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() {
        if (number >= 0) close(number);
    }
    bool IsOpen() const { return number >= 0; }
    int Number() const { return number; }
    // The number is given up first, so that the destructor doesn't close it again: by then it
    // could belong to a file opened by another thread. The result counts, as some write errors
    // show up only on closing.
    bool Close() { return close(std::exchange(number, -1)) == 0; }

private:
    int number;
};

// One call may take only part of the data; the loop goes on with the rest. A signal that
// interrupts it before anything is written is no failure.
void WriteAll(const Descriptor& file, ByteSpan data, const std::string& path) {
    while (!data.empty()) {
        ssize_t written = write(file.Number(), data.data(), data.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) Fail("write", path);
        data = data.subspan(size_t(written));
    }
}

// Makes the names in it last. Some file systems can't; there the names are as safe as they get.
void SyncFolder(const std::string& path) {
    // The parent of a bare file name is empty, which means the current folder.
    Descriptor folder(open(path.empty() ? "." : path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folder.IsOpen()) fsync(folder.Number());
}

}

bool Exists(const std::string& path) {
    struct stat status;
    return stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode);
}

Bytes Read(const std::string& path) {
    Descriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat status;
    // Asks the open file rather than the path, so that the size belongs to the file that is read
    // even if a save renames another one over it.
    if (!file.IsOpen() || fstat(file.Number(), &status) != 0) Fail("read", path);
    // Opening a folder for reading succeeds and leaves no error in errno, so the reason is given
    // here.
    if (!S_ISREG(status.st_mode)) Fail("read", path, EISDIR);
    Bytes data(size_t(status.st_size));
    size_t filled = 0;
    while (filled < data.size()) {
        ssize_t count = read(file.Number(), data.data() + filled, data.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail("read", path);
        // The file became shorter after its size was taken. The buffer is cut to what really came.
        if (count == 0) break;
        filled += size_t(count);
    }
    data.resize(filled);
    return data;
}

std::string ReadText(const std::string& path) {
    Bytes data = Read(path);
    std::string_view text = AsText(data);
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    return std::string(text);
}

void Write(const std::string& path, ByteSpan data) {
    // One writer of a file at a time, so that the file beside always has the same name: what a killed program
    // leaves behind is overwritten by the next save.
    static std::array<std::mutex, 16> mutexes;
    // Paths share 16 mutexes by their hash. Two different paths may meet at one, which costs a
    // wait and nothing else; the same path gets the same one each time.
    std::scoped_lock lock(mutexes[std::hash<std::string>()(path) % mutexes.size()]);
    const std::string beside = path + ".new";
    auto openNew = [&] { return open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644); };
    int number = openNew();
    // The folder is made only after an open has failed for want of it, which spares the usual save
    // that work.
    if (number < 0 && errno == ENOENT) {
        MakeFolder(std::filesystem::path(path).parent_path());
        number = openNew();
    }
    Descriptor file(number);
    if (!file.IsOpen()) Fail("write", path);
    try {
        // The order matters: the bytes reach the disk before the rename gives them the real name,
        // and the old file stays untouched until then.
        WriteAll(file, data, path);
        // Without this a power cut can leave the new name with nothing in it.
        if (fsync(file.Number()) != 0 || !file.Close()) Fail("write", path);
        if (rename(beside.c_str(), path.c_str()) != 0) Fail("write", path);
    } catch (...) {
        // Reached before the rename has succeeded, so this removes the unfinished file and not the
        // target.
        unlink(beside.c_str());
        throw;
    }
    // The rename is an entry in the folder, which has to reach the disk as well.
    SyncFolder(std::filesystem::path(path).parent_path());
}

void Write(const std::string& path, std::string_view text) { Write(path, AsBytes(text)); }

// Only the bytes are carried over: a copy gets the permissions of a new file, not those of `from`.
void Copy(const std::string& from, const std::string& to) { Write(to, Read(from)); }

void Move(const std::string& from, const std::string& to) {
    MakeFolder(std::filesystem::path(to).parent_path());
    if (rename(from.c_str(), to.c_str()) == 0) return;
    // A rename can't cross file systems. Then the copy is finished before the original goes, so a
    // stop in between leaves both and loses neither.
    if (errno != EXDEV) Fail("move", from);
    Copy(from, to);
    Delete(from);
}

void Delete(const std::string& path) {
    // ENOTDIR means that something above in the path is a file, so there can't be a file at the
    // path either.
    if (unlink(path.c_str()) != 0 && errno != ENOENT && errno != ENOTDIR) Fail("delete", path);
}

void DeleteFolder(const std::string& path) {
    std::error_code error;
    // Another thread may write there: then something comes or goes between a look and the deletion.
    for (int tries = 0; tries == 0 || (error && tries < 10); ++tries)
        std::filesystem::remove_all(path, error);
    // Set only when the last of at most ten tries failed too. A folder that is missing from the
    // start is no error.
    if (error) Fail("delete", path, error.value());
}

void MakeFolder(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    if (error) Fail("make the folder", path, error.value());
}

std::vector<std::string> List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // With `error` given, a folder that can't be opened yields an empty walk instead of an
    // exception. Names of folders are listed along with those of files.
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        names.push_back(entry.path().filename());
    }
    std::ranges::sort(names);
    return names;
}

std::vector<std::string> Find(const std::string& folder, std::string_view name) {
    std::vector<std::string> paths;
    std::error_code error;
    // Folders that may not be read are passed over. Another error ends the walk, and what was
    // found until then is returned.
    auto options = std::filesystem::directory_options::skip_permission_denied;
    for (std::filesystem::recursive_directory_iterator entry(folder, options, error), end; entry != end;
         entry.increment(error)) {
        if (entry->path().filename() == name && entry->is_regular_file(error)) {
            paths.push_back(entry->path());
        }
    }
    // The system gives entries in no particular order; sorting makes the result repeatable.
    std::ranges::sort(paths);
    return paths;
}

std::string SetAside(const std::string& path) {
    std::string aside = path + ".damaged";
    // Earlier ones are kept: after "x.damaged" come "x.damaged-2" and "x.damaged-3".
    for (int n = 2; std::filesystem::exists(aside); ++n) aside = path + ".damaged-" + std::to_string(n);
    Move(path, aside);
    Log::Warning("kept " + path + " as " + aside);
    return aside;
}

// Gives a name and creates nothing; the file comes into being when the caller writes it.
std::string TemporaryPath() {
    std::string path;
    do {
        path = Folders::Cache() + "/" + Random::Guid() + ".tmp";
    } while (Exists(path));
    return path;
}

// The length 3 is spelled out because the zero character would otherwise end the list of forbidden
// ones. The backslash is refused although it separates nothing on Linux.
bool IsPlainFileName(std::string_view name) {
    return !name.empty() && name != "." && name != ".." &&
           name.find_first_of(std::string_view("/\\\0", 3)) == std::string_view::npos;
}

// Returns its own argument by reference, so the result lives no longer than the string passed in.
const std::string& RequirePlainFileName(const std::string& name) {
    if (!IsPlainFileName(name)) throw ArgumentError("\"" + name + "\" can't be the name of a file");
    return name;
}

void RunInBackground(std::function<void()> work, std::function<void(std::exception_ptr)> then) {
    static ThreadPool thread(1);  // what is written twice ends as it was written last
    // The main thread's queue is looked up here, on the calling thread, and travels with the work.
    thread.Add(
        [work = std::move(work), then = std::move(then), mainThread = Runtime::Current().MainThread()] {
            std::exception_ptr failure;
            try {
                work();
            } catch (...) {
                // An exception that left the work would end the program. It is carried over
                // instead; `then` runs after success too, with a null pointer.
                failure = std::current_exception();
            }
            mainThread->Add([then, failure] { then(failure); });
        });
}

}
