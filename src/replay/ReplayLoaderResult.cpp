/*
 * The key is made from the enum's name, so renaming a value changes it.
 */
#include "src/replay/ReplayLoaderResult.h"

#include "engine/data/Text.h"
#include "src/ui/Localization.h"

namespace Brastel {

std::string GetText(ReplayLoaderResult result) {
    return Localization::Get("replay_loader_" + ToLower(EnumName(result)));
}

}
