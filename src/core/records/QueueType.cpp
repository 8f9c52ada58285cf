/*
 * Looks up a queue's display name by its lower-case name, and tells which two queues count as
 * duels.
 */
#include "src/core/records/QueueType.h"

#include "src/core/records/Texts.h"
#include "src/ui/Localization.h"

namespace Brastel {

std::string GetName(QueueType queue) { return Localization::Get("queue_" + LowerCaseName(queue)); }

bool IsDuel(QueueType queue) {
    return queue == QueueType::COMPETITIVE_1V1 || queue == QueueType::COMPETITIVE_2V2;
}

}
