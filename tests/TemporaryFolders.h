// Gives a test data and cache folders of its own, empty at first and gone after it.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"

namespace Brastel {

class TemporaryFolders {
public:
    TemporaryFolders() {
        Folders::SetData(folder + "/data");
        Folders::SetCache(folder + "/cache");
        Files::MakeFolder(Folders::Data());
        Files::MakeFolder(Folders::Cache());
    }
    ~TemporaryFolders() {
        Files::DeleteFolder(folder);
        Folders::SetData(oldData);
        Folders::SetCache(oldCache);
    }
    TemporaryFolders(const TemporaryFolders&) = delete;

private:
    const std::string folder = testing::TempDir() + Random::Guid();
    const std::string oldData = Folders::Data(), oldCache = Folders::Cache();
};

}
