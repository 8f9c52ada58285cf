// Where the servers are. Everything that speaks to them asks here.
//
//     ./play -server https://192.168.1.20:4711#KEY
//
// The program that starts a server of its own hands its address over with SetServer, before anything asks.
#pragma once

#include <string>

namespace Brastel {

// "http://…" for this machine, "https://…" for others, without a slash at the end; "#KEY" behind it names the
// only key that this server may have. Empty: no server can be reached. Accounts are kept by server: that with
// a key and the one within the program are the same wherever they are reached. An ArgumentError for any other
// text.
void SetServer(const std::string& address, bool isWithinProgram = false);

// What the player is told at the start: a key of the texts, and what support may ask for.
struct ServerProblem {
    std::string text, detail;
};
void SetServerProblem(const ServerProblem& problem);  // after SetServer

// Without the key. From SetServer, else from the program's arguments, else from the deployment.
const std::string& GetServerUrl();
// For connections that stay open: "wss://…".
std::string GetServerSocketUrl();
// Why the address that was given can't be used, or what the server within the program has met. Without a
// text when all is well.
const ServerProblem& GetServerProblem();
// Under which the device keeps what belongs to that server: its key where it has one, as addresses change.
const std::string& GetServerName();
// Older versions of the game always took the address.
const std::string& GetOldServerName();
bool HasOwnServer();  // the one within the program
bool IsServerHere();  // on this machine, within the program or not

}
