// Where an address leads, and whether secrets may go there.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Brastel {

struct Origin {
    bool isSecure = false;
    std::string host;    // without the brackets of IPv6
    std::string port;    // the scheme's own when the address names none
    std::string target;  // path and query, exactly as in the address; at least "/"
};

// The parts of "https://host:port/path?query" or "wss://…"; `scheme` is the plain one, "http" or "ws". An
// ArgumentError for anything else, and for an address without encryption that leads to another machine.
Origin ParseOrigin(std::string_view address, std::string_view scheme);

// "localhost", or an address of this machine alone.
bool IsThisMachine(std::string_view host);
// Those by which others reach it, as numbers; none when it is in no net.
std::vector<std::string> GetAddressesOfMachine(bool withV6);
// By any of all these.
bool LeadsHere(std::string_view host);

}
