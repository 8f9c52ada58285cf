/*
 * Looks up a result's text by its lowercased name: LEVEL_LOCKED becomes "result_level_locked".
 */
#include "src/client/backend/LevelService.h"

#include "engine/data/Text.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string GetText(LevelServiceResult result) {
    return Localization::Get("result_" + ToLower(EnumName(result)));
}

}
