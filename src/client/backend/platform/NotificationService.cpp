/*
 * Keeps the notification service in the current Runtime, beginning with the base class. Set needs
 * a real service, not null, since Get dereferences what is stored.
 */
#include "src/client/backend/platform/NotificationService.h"

#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

struct Present {
    std::unique_ptr<NotificationService> service = std::make_unique<NotificationService>();
};

}

NotificationService& NotificationService::Get() { return *Runtime::Current().Service<Present>().service; }

void NotificationService::Set(std::unique_ptr<NotificationService> service) {
    Runtime::Current().Service<Present>().service = std::move(service);
}

}
