/*
 * Splits web addresses into the parts a connection needs and tells which hosts are this machine.
 * ParseOrigin relies on IsThisMachine to allow unencrypted addresses for local hosts alone.
 * LeadsHere goes further and also compares with the addresses of the network devices, which are
 * read afresh when it needs them.
 */
#include "engine/net/Origin.h"

#include <ifaddrs.h>
#include <netdb.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Error.h"
#include "engine/data/Text.h"

namespace Brastel {

bool IsThisMachine(std::string_view host) {
    // A name such as 127.0.0.1.example.com belongs to anyone.
    bool isNumber = host.find_first_not_of("0123456789.") == std::string_view::npos;
    // The IPv6 address is expected without brackets, the way ParseOrigin passes it. An empty host
    // is not this machine.
    return ToLower(host) == "localhost" || host == "::1" || (isNumber && host.starts_with("127."));
}

std::vector<std::string> GetAddressesOfMachine(bool withV6) {
    std::vector<std::string> addresses;
    ifaddrs* all = nullptr;
    // A failure leaves the list empty, just like a machine without a net.
    if (getifaddrs(&all) != 0) all = nullptr;
    for (const ifaddrs* entry = all; entry; entry = entry->ifa_next) {
        // A device may have no address at all, and then its pointer is null.
        const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
        if (family != AF_INET && (family != AF_INET6 || !withV6)) continue;
        const socklen_t size = family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6);
        char text[NI_MAXHOST];
        if (getnameinfo(entry->ifa_addr, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST) != 0) continue;
        // Those with a % hold only within one net, and name the device that leads there.
        if (!IsThisMachine(text) && !std::strchr(text, '%')) addresses.emplace_back(text);
    }
    freeifaddrs(all);
    return addresses;
}

// Compares text and looks no names up, so an address must be written just as getnameinfo writes
// it.
bool LeadsHere(std::string_view host) {
    return IsThisMachine(host) || std::ranges::count(GetAddressesOfMachine(true), host) > 0;
}

Origin ParseOrigin(std::string_view address, std::string_view scheme) {
    // Anything that could end the line of the request would let an address write headers.
    bool isPlainText = std::ranges::all_of(address, [](char c) { return uint8_t(c) > ' ' && c != '\x7F'; });
    size_t schemeEnd = address.find("://");
    if (!isPlainText || schemeEnd == std::string_view::npos) throw ArgumentError("this is not a web address");

    Origin origin;
    std::string given = ToLower(address.substr(0, schemeEnd));
    origin.isSecure = given == std::string(scheme) + "s";
    if (!origin.isSecure && given != scheme) throw ArgumentError("\"" + given + "\" is not supported");

    address.remove_prefix(schemeEnd + 3);
    size_t hostEnd = std::min(address.find_first_of("/?#"), address.size());
    std::string_view host = address.substr(0, hostEnd), target = address.substr(hostEnd);
    // Gives a target its leading slash: "?q=1" becomes "/?q=1".
    origin.target = std::string(target.starts_with('/') ? "" : "/") += target;

    // The last colon starts the port, unless a bracket ends the host: the colons of "[::1]" belong
    // to the address, while "[::1]:8080" has port 8080.
    size_t portStart = host.rfind(':');
    if (host.ends_with(']')) portStart = std::string_view::npos;
    origin.port = portStart == std::string_view::npos ? "" : host.substr(portStart + 1);
    if (origin.port.empty()) origin.port = origin.isSecure ? "443" : "80";
    host = host.substr(0, portStart);
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    origin.host = host;

    // An '@' would put a user name before the host, and a bracket left here had no partner at the
    // other end.
    bool isHostName = !host.empty() && host.find_first_of("@\\[]") == std::string_view::npos;
    bool isPort = origin.port.find_first_not_of("0123456789") == std::string::npos;
    if (!isHostName || !isPort) throw ArgumentError("the web address has no host");
    if (!origin.isSecure && !IsThisMachine(host)) {
        throw ArgumentError("without encryption only the local machine can be reached, not " + origin.host);
    }
    return origin;
}

}
