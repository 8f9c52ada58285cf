/*
 * Reduces an address to the name that stands for its machine.
 */
#include "src/server/net/Machine.h"

#include <algorithm>

namespace Brastel {

namespace ip = boost::asio::ip;

std::string MachineOf(ip::address address) {
    // So they come in where the server listens for both kinds.
    if (address.is_v6() && address.to_v6().is_v4_mapped())
        address = ip::make_address_v4(ip::v4_mapped, address.to_v6());
    // This has to follow the unmapping: an IPv4 loopback address in its mapped form doesn't count
    // as loopback while it is IPv6.
    if (address.is_loopback()) return "";
    if (address.is_v4()) return address.to_string();
    ip::address_v6::bytes_type net = address.to_v6().to_bytes();
    std::fill(net.begin() + 8, net.end(), uint8_t(0));
    return ip::make_address_v6(net).to_string() + "/64";
}

}
