// Where the program keeps its files.
#pragma once

#include <string>

namespace Brastel::Folders {

const std::string& Data();     // what must last: settings, levels, runs
const std::string& Cache();    // what the system may clear at any time
const std::string& Content();  // what came with the program; never written
const std::string& Dumps();    // what developers' tools write

// For tests and for programs with folders of their own. Not while anything else runs.
void SetData(std::string folder);
void SetCache(std::string folder);
void SetContent(std::string folder);

}
