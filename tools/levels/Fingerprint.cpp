/*
 * Sums up any number of contents in one short text by chaining hashes: each Add hashes the text so
 * far together with the new bytes. The result therefore depends on the order of the calls too.
 */
#include "tools/levels/Fingerprint.h"

#include <algorithm>
#include <vector>

#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "engine/files/Files.h"

namespace Brastel {

void Fingerprint::Add(ByteSpan bytes) {
    Bytes all(text.begin(), text.end());
    all.insert(all.end(), bytes.begin(), bytes.end());
    text = ToBase64(Sha256(all));
}

void Fingerprint::AddFile(const std::filesystem::path& file) { Add(Files::Read(file.string())); }

void Fingerprint::AddFolder(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    // Directories are listed in no certain order, and another order would give another text for
    // the same files.
    std::ranges::sort(files);
    for (const std::filesystem::path& file : files) AddFile(file);
}

}
