/*
 * Encrypts and decrypts whole buffers with OpenSSL, and makes SHA-256 digests. Encrypt and Decrypt
 * differ only in the flag that they hand to Run, which owns the cipher context for the length of
 * one call; nothing is kept between calls.
 */
#include "engine/files/Cipher.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <memory>

#include "engine/base/Error.h"

namespace Brastel {

namespace {

Bytes Run(ByteSpan data, const CipherBlock& key, const CipherBlock& initialisationVector, bool encrypt) {
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(
        EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, and a key is as long as a block: 20 bytes become 32, and 16
    // become 32 as well.
    Bytes result(data.size() + key.size());
    int length = 0, lastLength = 0;
    // Each step needs the one before, and && stops at the first that fails. The last one writes
    // the padding, or checks and removes it when decrypting.
    bool done =
        EVP_CipherInit_ex(
            context.get(), EVP_aes_128_cbc(), nullptr, key.data(), initialisationVector.data(), encrypt) &&
        EVP_CipherUpdate(context.get(), result.data(), &length, data.data(), int(data.size())) &&
        EVP_CipherFinal_ex(context.get(), result.data() + length, &lastLength);
    if (!done) throw InvalidDataError("the data was encrypted with another key, or is damaged");
    // Cuts off the room that the padding didn't need, or that it left when it was removed.
    result.resize(length + lastLength);
    return result;
}

}

Bytes Encrypt(ByteSpan data, const CipherBlock& key, const CipherBlock& initialisationVector) {
    return Run(data, key, initialisationVector, true);
}

Bytes Decrypt(ByteSpan data, const CipherBlock& key, const CipherBlock& initialisationVector) {
    return Run(data, key, initialisationVector, false);
}

std::array<uint8_t, 32> Sha256(ByteSpan data) {
    std::array<uint8_t, 32> digest;
    SHA256(data.data(), data.size(), digest.data());
    return digest;
}

}
