// Whether this device reaches the servers: signs in, then reads and counts up a number in their database.
//
//     brastel -trial backend
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/backend/LiveDatabase.h"

namespace Brastel {

class FirebaseTestController final : public Component {
public:
    void OnClickCheckDependencies();
    void OnClickFetch() { FetchValue(); }
    void OnClickIncrease() { IncreaseValue(); }

private:
    DESCRIBED_PRIVATELY(FirebaseTestController)

    // Goes on once the task is done. When it fails, or takes too long, the problem is shown with the reason.
    void After(const Task<>& task, const std::string& problem, std::function<void()> then);
    void Connect();
    void FetchValue();
    void IncreaseValue();
    void ShowInfo(const std::string& text);
    void ShowError(const std::string& text);

    Ref<Label> statusLabel;
    Ref<Object> startGo, readyGo;     // before the check, and after it
    LiveDatabaseListener connection;  // keeps it open
    int64_t currentValue = 0;         // as it was read or written last
};
DESCRIBE(
    FirebaseTestController, statusLabel, startGo, readyGo, OnClickCheckDependencies, OnClickFetch,
    OnClickIncrease)

}
