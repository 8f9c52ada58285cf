/*
 * Builds the text's key from the lower-cased enum name: ERROR_DOWNLOADING_REPLAY asks for
 * replay_loader_error_downloading_replay.
 */
#include "src/client/backend/ReplayLoaderResult.h"

#include "engine/data/Text.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

std::string GetText(ReplayLoaderResult result) {
    return Localization::Get("replay_loader_" + ToLower(EnumName(result)));
}

}
