// The files that the servers keep, fetched from the same address as everything else.
#pragma once

#include "src/client/backend/CloudStorage.h"

namespace Brastel {

class ServerStorage : public CloudStorage {
public:
    Task<> Download(const std::string& objectPath, const std::string& filePath) override;

private:
    Routine Fetch(std::string objectPath, std::string filePath, TaskSource<> source);
};

}
