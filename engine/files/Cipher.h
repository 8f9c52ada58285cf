// Encryption of local files, and digests.
#pragma once

#include <array>

#include "engine/files/Bytes.h"

namespace Brastel {

using CipherBlock = std::array<uint8_t, 16>;  // a key or an initialisation vector

// AES-128 in CBC mode with PKCS#7 padding. Decrypting throws InvalidDataError when the key is another one or
// the data is damaged so that the padding is gone; use data that carries a checksum of its own.
Bytes Encrypt(ByteSpan data, const CipherBlock& key, const CipherBlock& initialisationVector);
Bytes Decrypt(ByteSpan data, const CipherBlock& key, const CipherBlock& initialisationVector);

std::array<uint8_t, 32> Sha256(ByteSpan data);

}
