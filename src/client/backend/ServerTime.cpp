#include "src/client/backend/ServerTime.h"

namespace Brastel::ServerTime {

namespace {

TimeSpan distance;  // from the device's clock to the server's

}

DateTime Now() { return DateTime::Now() + distance; }

void Set(DateTime serverNow) { distance = serverNow - DateTime::Now(); }

}
