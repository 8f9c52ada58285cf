// Gives the log console the commands of developers, for as long as it is in the scene, and does for them what
// takes several frames.
#pragma once

#include "src/shared/core/Singleton.h"

namespace Brastel {

class DebugController final : public Singleton<DebugController> {
public:
    void OnCreate() override;

    // All old ones, or only the first one that is found (ReplayMigration.h).
    void MigrateReplays(bool allReplays);
};
DESCRIBE(DebugController)

}
