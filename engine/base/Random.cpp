/*
 * Draws everyday numbers from one Mersenne Twister per thread, while secrets and ids come from
 * OpenSSL.
 */
#include "engine/base/Random.h"

#include <openssl/rand.h>

#include <random>

#include "engine/base/Error.h"

namespace Brastel::Random {

namespace {
// Each thread has its own generator, so callers need no lock.
std::mt19937& Source() {
    thread_local std::mt19937 source{std::random_device{}()};
    return source;
}
}

float Float(float lowest, float highest) {
    // 24 bits fit a float exactly, so part runs from 0 to 1 with both ends reachable.
    constexpr uint32_t STEPS = (1 << 24) - 1;
    float part = float(Source()() & STEPS) / float(STEPS);
    return lowest * (1 - part) + highest * part;
}

int32_t Int(int32_t lowest, int32_t end) {
    if (end <= lowest) return lowest;
    // The distribution includes its upper bound, hence end - 1.
    return std::uniform_int_distribution<int32_t>(lowest, end - 1)(Source());
}

int32_t AnyInt() { return int32_t(Source()()); }

std::vector<uint8_t> SecureBytes(size_t count) {
    std::vector<uint8_t> bytes(count);
    if (RAND_bytes(bytes.data(), int(count)) != 1) throw FileError("the system gives no secure random bytes");
    return bytes;
}

std::string Guid() {
    std::vector<uint8_t> bytes = SecureBytes(16);
    bytes[6] = (bytes[6] & 0x0F) | 0x40;  // version 4: random
    // The top two bits become 10, so the 17th digit is 8, 9, a or b.
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    std::string text;
    for (size_t n = 0; n < bytes.size(); ++n) {
        if (n == 4 || n == 6 || n == 8 || n == 10) text += '-';
        text += "0123456789abcdef"[bytes[n] >> 4];
        text += "0123456789abcdef"[bytes[n] & 15];
    }
    return text;
}

}
