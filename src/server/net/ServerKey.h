// The key by which a server proves to other machines that it is the one whose address they were given.
#pragma once

#include <boost/asio/ssl/context.hpp>
#include <string>

namespace Brastel {

// Takes the key from the folder, where it is made the first time. Gives the hash of its public half.
std::string UseServerKey(boost::asio::ssl::context& context, const std::string& folder);

}
