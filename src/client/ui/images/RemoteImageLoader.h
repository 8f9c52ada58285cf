// Shows a picture from the web while its object is active, and keeps it on the device when it has a place
// there. Files are read, unpacked and written on other threads.
#pragma once

#include <string>

#include "src/client/ui/images/ImageLoader.h"

namespace Brastel {

class RemoteImageLoader final : public ImageLoader {
public:
    // The cache path is the file that keeps the picture as it came; empty for none. A kept picture is never
    // fetched again.
    void Initialize(std::string newAddress, std::string newCachePath = "", ImageCallback callback = nullptr);

private:
    void Start() override { loading = Run(Load()); }
    void Stop() override { loading.Stop(); }
    Routine Load();

    std::string cachePath;
    RoutineHandle loading;
};
DESCRIBE_DERIVED(RemoteImageLoader, ImageLoader)

}
