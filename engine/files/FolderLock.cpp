/*
 * Holds a folder by an flock on a file named "lock" in it. The constructor doesn't wait for
 * another holder but throws, and the lock file itself stays behind.
 */
#include "engine/files/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/files/Files.h"

namespace Brastel {

FolderLock::FolderLock(const std::string& folder) {
    Files::MakeFolder(folder);
    file = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) throw FileError("can't write to " + folder + ": " + std::strerror(errno));
    // Some file systems know no locks: there nobody is kept out.
    if (flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
    // No destructor runs for an object whose constructor throws, so the file is closed here.
    close(file);
    throw FolderInUseError("another program uses " + folder);
}

// Closing the descriptor gives up the lock.
FolderLock::~FolderLock() { close(file); }

}
