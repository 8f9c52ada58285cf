/*
 * Makes random ids and tokens, and hashes tokens, with the results in characters that need no
 * escaping in addresses.
 */
#include "src/server/store/Ids.h"

#include <openssl/sha.h>

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/files/Base64.h"

namespace Brastel {

namespace {

std::string ToAddressText(std::string base64) {
    std::erase(base64, '=');
    std::ranges::replace(base64, '+', '-');
    std::ranges::replace(base64, '/', '_');
    return base64;
}

}

std::string MakeId() {
    constexpr std::string_view CHARACTERS = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    std::string id;
    while (id.size() < 22) {
        for (const uint8_t byte : Random::SecureBytes(32)) {
            // 4 * 62 is 248: bytes from 248 on are dropped, or the first eight characters would
            // come up more often. Byte 247 gives 247 % 62 = 61, "z". If too few bytes are left,
            // the outer loop fetches more.
            if (id.size() < 22 && byte < 4 * CHARACTERS.size()) id += CHARACTERS[byte % CHARACTERS.size()];
        }
    }
    return id;
}

std::string MakeToken() { return ToAddressText(ToBase64(Random::SecureBytes(32))); }

// The same token gives the same text each time, so a hash can be looked up by equality.
std::string HashToken(std::string_view token) {
    uint8_t hash[SHA256_DIGEST_LENGTH];
    SHA256(AsBytes(token).data(), token.size(), hash);
    return ToAddressText(ToBase64(hash));
}

}
