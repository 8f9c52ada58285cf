// Keeps a folder for one program: two that write the same files would undo each other's changes.
//
// It lasts as long as the object, and ends with the program in whatever way that ends.
#pragma once

#include <string>

#include "engine/base/Error.h"

namespace Brastel {

BRASTEL_ERROR(FolderInUseError)

class FolderLock {
public:
    // Makes the folder where it is missing. A FolderInUseError when somebody else has it, a FileError when it
    // can't be written.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int file = -1;
};

}
