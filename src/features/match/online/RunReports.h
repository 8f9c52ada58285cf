// Tells the server of the own runs. Each is told until the record shows it, or a better one: the server says
// nothing else to it.
#pragma once

#include <memory>

#include "engine/object/Object.h"

namespace Brastel {

class MatchConnection;
class MatchSession;
struct LocalRun;

class RunReports final : public Component {
public:
    void Tell(const std::shared_ptr<LocalRun>& run);  // it has reached the finish

private:
    DESCRIBED_PRIVATELY(RunReports)

    Routine Send(std::shared_ptr<LocalRun> run);

    Ref<MatchSession> match;
    Ref<MatchConnection> connection;
};
DESCRIBE(RunReports, match, connection)

}
