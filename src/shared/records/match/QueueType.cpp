/*
 * Turns a queue into its localized name and tells the rated queues from the rest.
 */
#include "src/shared/records/match/QueueType.h"

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

// MAIN, for example, reads the text "queue_main", so a new queue needs a text of that form.
std::string GetName(QueueType queue) { return Localization::Get("queue_" + LowerCaseName(queue)); }

bool IsDuel(QueueType queue) {
    return queue == QueueType::COMPETITIVE_1V1 || queue == QueueType::COMPETITIVE_2V2;
}

}
