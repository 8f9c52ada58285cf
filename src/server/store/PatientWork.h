// Work on stored data that mustn't be lost to a full disk: its owner comes again and again, and it is done as
// soon as there is room. It is one transaction, so that it happens once.
//
//     if (!releasing.Try(server, "the end", [&] { server.store.Commit(...); })) return;  // not yet
#pragma once

#include <functional>
#include <string>

#include "engine/data/DateTime.h"

namespace Brastel {

class Server;

class PatientWork {
public:
    // True once it is done. Only what the database can't do is tried again, after some seconds; any other
    // error is the caller's.
    bool Try(Server& server, const std::string& what, const std::function<void()>& work);

private:
    DateTime next;
};

}
