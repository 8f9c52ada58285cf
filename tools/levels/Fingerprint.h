// What the build has made is kept until what it was made of changes. It compares contents, as the times of
// files say nothing in a fresh checkout.
#pragma once

#include <filesystem>
#include <string>

#include "engine/files/Bytes.h"

namespace Brastel {

class Fingerprint {
public:
    void Add(ByteSpan bytes);
    void AddFile(const std::filesystem::path& file);
    void AddFolder(const std::filesystem::path& folder);  // all files in it

    std::string Text() const { return text; }

private:
    std::string text;
};

}
