/*
 * Hands each group of commands to the current log console when the component is created.
 * MigrateReplays only starts a routine, so its caller can't take the migration as done when it
 * returns.
 */
#include "src/features/debug/DebugController.h"

#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/debug/commands/ReplayMigration.h"

namespace Brastel {

REGISTER_COMPONENT(DebugController)

void DebugController::OnCreate() {
    Singleton::OnCreate();
    LogConsole& console = LogConsole::Current();
    AddProfileCommands(console);
    AddGhostCommands(console);
    AddSettingCommands(console);
    AddAccountCommands(console);
    AddLevelCommands(console);
    AddServerCommands(console);
    AddBroadcastCommands(console);
}

void DebugController::MigrateReplays(bool allReplays) { Run(ReplayMigration::MigrateReplays(allReplays)); }

}
