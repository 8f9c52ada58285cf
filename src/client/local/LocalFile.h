// The files in which the device keeps what the game remembers: settings, progress, levels, runs.
//
// A file is 16 random bytes, then the record as JSON, compressed and encrypted with the build's key.
// Every record carries its version. Nothing here throws: what fails is logged and handed back, the record in
// memory stays, and a damaged file is kept beside the one that takes its place. A file that could not be read
// for another reason is not replaced before it has been read.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/JsonBinding.h"

namespace Brastel {

struct LocalFileKind {
    const char* fileName;
    const char* title;        // in the log
    const char* failureCode;  // by which players tell support what couldn't be saved
    int32_t oldestVersion, newestVersion;
    bool keepsUnreadable = true;  // beside the file that takes its place
};

class LocalFile {
public:
    // Off while developers look into a file: it is then plain JSON and called .json instead of .bin.
    static inline bool Encrypt = true;
    static inline bool Verbose = false;  // logs how long reading and writing take
    // Tells the player what couldn't be saved. Toasts set it, once there are any.
    static inline std::function<void(const std::string& text, std::exception_ptr)> ShowFailure;

    LocalFile(const LocalFileKind& kind, std::string folder) : kind(kind), folder(std::move(folder)) {}
    // For one level, in a folder called after its id and `suffix`.
    LocalFile(const LocalFileKind& kind, std::string folder, std::string levelId, std::string suffix = "")
        : kind(kind), folder(std::move(folder)), levelId(std::move(levelId)), suffix(std::move(suffix)) {}

    std::string GetPath() const;  // ArgumentError when the id can't be a folder's name

    bool Save(const Json& record, std::exception_ptr& exception) const;
    // A failure is shown to the player.
    void SaveOrTell(const Json& record) const;
    void Keep() const;  // saving fails until the next load

    // Null when there is no file, without an exception, and when it can't be read, with one. `upgrade` may
    // change the document before it becomes a record.
    template <class T>
    std::unique_ptr<T> Load(
        std::exception_ptr& exception, const std::function<void(Json&)>& upgrade = nullptr) const {
        std::unique_ptr<T> record;
        exception = Try("load", [&] {
            std::optional<Json> document = Read();
            if (!document) return;
            if (upgrade) upgrade(*document);
            auto read = std::make_unique<T>();
            FromJson(*document, *read);
            record = std::move(read);
        });
        RememberUnread(exception);
        return record;
    }
    // An empty record in place of one that isn't there.
    template <class T>
    std::unique_ptr<T> LoadOrMake() const {
        std::exception_ptr exception;
        std::unique_ptr<T> record = Load<T>(exception);
        return record ? std::move(record) : std::make_unique<T>();
    }

private:
    std::exception_ptr Try(const char* action, const std::function<void()>& work) const;
    std::optional<Json> Read() const;
    void RememberUnread(const std::exception_ptr& exception) const;

    const LocalFileKind& kind;
    std::string folder;
    std::optional<std::string> levelId;
    std::string suffix;
};

}
