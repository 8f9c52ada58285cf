/*
 * Keeps one table for the whole program, from "host:port" to the key that server must show. PinKey
 * checks and converts a key before storing it, and FindPinnedKey looks it up for encrypted origins
 * only.
 */
#include "engine/net/PinnedKeys.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/data/OrderedMap.h"
#include "engine/files/Base64.h"
#include "engine/net/Origin.h"

namespace Brastel {

namespace {

constexpr size_t DIGEST_SIZE = 32;

OrderedMap<std::string, std::string>& Keys() {
    static OrderedMap<std::string, std::string> keys;
    return keys;
}

std::string NameOf(const Origin& server) { return server.host + ":" + server.port; }

}

void PinKey(const Origin& server, const std::string& key) {
    if (key.empty()) {
        Keys().Remove(NameOf(server));
        return;
    }
    std::string text = key;
    // Turns the web alphabet of Base64 into the usual one. 32 bytes take 43 characters without
    // padding, so one '=' is added to reach 44.
    std::ranges::replace(text, '-', '+');
    std::ranges::replace(text, '_', '/');
    while (text.size() % 4 != 0) text += '=';
    bool isDigest = false;
    try {
        isDigest = FromBase64(text).size() == DIGEST_SIZE;
    } catch (const FormatError&) {
    }
    if (!isDigest) throw ArgumentError("this is not a server's key: " + key);
    Keys().Set(NameOf(server), "sha256//" + text);
}

const std::string* FindPinnedKey(const Origin& server) {
    return server.isSecure ? Keys().Find(NameOf(server)) : nullptr;
}

}
