// What the backend does with players' levels. Whoever speaks to it derives from this.
#pragma once

#include <functional>
#include <string>

#include "engine/data/Describe.h"
#include "engine/files/Bytes.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct LocalLevel;

DESCRIBED_ENUM(LevelServiceResult, SUCCESS, LEVEL_ID_ALREADY_EXISTS, NOT_THE_AUTHOR, LEVEL_LOCKED,
               LEVEL_DELETE_LOCKED, INVALID_VERSION, REPLAY_TOO_BIG, LEVEL_NOT_FOUND, INVALID_REQUEST,
               USER_BANNED, FEATURE_LOCKED, LEVEL_SUBMISSION_NOT_FOUND, BAD_NAME, CANNOT_REVIEW_YOUR_LEVEL,
               DAILY_LEVEL_SUBMISSION_NOT_FOUND, DAILY_LEVEL_SUBMISSION_ALREADY_REVIEWED,
               DAILY_LEVEL_SUBMISSION_ALREADY_EXISTS, INVALID_DATA, UNAUTHENTICATED, INTERNAL_ERROR, TIMEOUT,
               UNKNOWN_ERROR)

std::string GetText(LevelServiceResult result);

class LevelService : public Singleton<LevelService> {
public:
    using Callback = std::function<void(LevelServiceResult)>;

    // The level's entry, its file as it is stored, and the compressed replay of its author; empty: none.
    // `force` is a developers' wish that the backend may grant.
    virtual void UploadLevel(const LocalLevel& localLevel, const Bytes& levelData, const Bytes& replayData,
                             bool force, Callback callback) = 0;
    virtual void UploadRankedLevel(const LocalLevel& localLevel, const Bytes& levelData,
                                   const Bytes& replayData, Callback callback) = 0;
};

}
