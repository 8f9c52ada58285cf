// What the server does by itself, and when.
#pragma once

namespace Brastel {

class Server;

void StartJobs(Server& server);

}
