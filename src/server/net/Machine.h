// By what limits count other machines.
#pragma once

#include <boost/asio/ip/address.hpp>
#include <string>

namespace Brastel {

// Empty for this one. Whoever has an IPv6 address has 2^64 of them: all that share the first half count as
// one.
std::string MachineOf(boost::asio::ip::address address);

}
