// How the program defines what the store keeps. A file knows by which definitions it was written: an older
// one is brought forward when it is opened, and one that is newer than the program is left alone.
//
// The definitions stand in StoreDefinitions.cpp. Whoever changes
//
// - what a Collection answers, and so in which lists records stand and by which values: raises `lists`. All
//   lists are then written anew from the records.
// - records so that what is stored would be read wrongly: adds a step, which changes the stored ones.
//
// A new field that old records may begin with its default needs neither. Where an older program would lose
// something by writing the record without that field, a step that does nothing keeps it away.
#pragma once

#include <string_view>
#include <vector>

namespace Brastel {

class Database;
class Json;

struct RecordStep {
    std::string_view collection;
    void (*change)(Json& record);  // as the program before this step has stored it
};

struct StoreDefinitions {
    int lists = 0;
    std::vector<RecordStep> steps = {};  // new ones at the end; none ever goes, as a file may be of any age
};

// Those of this program.
const StoreDefinitions& GetStoreDefinitions();

// Makes what a new file lacks, too. It happens whole or not at all. A NewerDataError for a file that is
// newer.
void BringForward(Database& database, const StoreDefinitions& definitions);

}
