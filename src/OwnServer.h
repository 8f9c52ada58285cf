// The server that a program has within, for players who have named no other.
//
//     const std::unique_ptr<ServerThread> ownServer = StartOwnServer({.folder = Folders::Data() +
//     "/server"});
#pragma once

#include <memory>

#include "src/server/ServerThread.h"

namespace Brastel {

// Clients find it by SetServer. What can't be read of its data is set aside, and the player begins anew.
// Null, and as without a connection, when it can't start at all. The program's first screen tells either.
std::unique_ptr<ServerThread> StartOwnServer(const ServerOptions& options);

}
