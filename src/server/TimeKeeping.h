// Keeps the server's clock and its calendar together, when the machine was off or its clock was wrong.
#pragma once

namespace Brastel {

class Server;
struct DateTime;

// Whether a clock that says so has been set: there was no such game before.
bool IsClockSet(DateTime date);

// Goes on from where the server was when it ended.
void StartTime(Server& server);
// Looks at the clock, and begins and ends the seasons. Again and again.
void KeepTime(Server& server);

}
