// Where replays and the lists of runs lie.
#pragma once

#include <string>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel::ReplayFolders {

inline std::string Local() { return Folders::Data() + "/replays/local"; }    // runs on finished levels
inline std::string Editor() { return Folders::Data() + "/replays/editor"; }  // test runs of own levels

// Throws an ArgumentError for an id that is no plain file name.
inline std::string GetEditorFilePath(const std::string& levelId, const std::string& runId) {
    return Editor() + "/" + Files::RequirePlainFileName(levelId) + "/" + Files::RequirePlainFileName(runId) +
           ".replay";
}

}
