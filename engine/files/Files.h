// Files on the device. What fails throws a FileError that names the file and the reason.
//
// Paths are UTF-8 text. Whatever becomes part of a path and comes from outside (ids of levels, runs, users)
// goes through RequirePlainFileName first.
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/Bytes.h"

namespace Brastel::Files {

bool Exists(const std::string& path);  // true for files only
Bytes Read(const std::string& path);
std::string ReadText(const std::string& path);  // without a leading byte-order mark

// Writes beside the old file and renames over it: whenever the program is killed or the power fails, the old
// or the new file is there, whole. Makes the folders above.
void Write(const std::string& path, ByteSpan data);
void Write(const std::string& path, std::string_view text);
// Copies and moves replace the target, equally whole.
void Copy(const std::string& from, const std::string& to);
void Move(const std::string& from, const std::string& to);

void Delete(const std::string& path);        // a missing file is fine
void DeleteFolder(const std::string& path);  // with everything in it
void MakeFolder(const std::string& path);    // and those above

// Names, in the order of the alphabet; nothing for a missing folder.
std::vector<std::string> List(const std::string& folder);
// Paths of the files with that name, at any depth.
std::vector<std::string> Find(const std::string& folder, std::string_view name);

// Renames a file that can't be read, so that the next save doesn't destroy it. Gives the new path.
std::string SetAside(const std::string& path);
// A path in the cache folder where no file is yet.
std::string TemporaryPath();

// A name that stays inside its folder: not empty, not "." or "..", without separators or a zero character.
bool IsPlainFileName(std::string_view name);
const std::string& RequirePlainFileName(const std::string& name);  // the same name, or an ArgumentError

// Runs `work` on another thread, then `then` on the main thread with what went wrong, if anything. It goes on
// when whoever asked is gone, and the program waits for it at its end; a `then` that comes after the end of
// the runtime is dropped.
void RunInBackground(std::function<void()> work, std::function<void(std::exception_ptr)> then);

}
