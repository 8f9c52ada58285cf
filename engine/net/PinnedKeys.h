// Servers that nobody vouches for, but whose key is known: friends hand it on together with the address.
// Every connection to such a server takes this key and no other.
#pragma once

#include <string>

namespace Brastel {

struct Origin;

// `key` is the SHA-256 of the server's public key as Base64 for web addresses; empty ends the trust. An
// ArgumentError for anything else.
void PinKey(const Origin& server, const std::string& key);

// As libcurl writes it; null for a server that must prove who it is in the usual way.
const std::string* FindPinnedKey(const Origin& server);

}
