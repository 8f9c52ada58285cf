// The service that checks runs for other programs on this machine. Started with -replay-validator, the
// program is this and nothing else: no window, no sound, no menu.
//
//     POST http://localhost:8000/validateReplay      Content-Type: application/json
//     {"run": {"id": "…", "levelId": "…", "levelVersion": 1, "time": 12345}, "replayData": "…"}
//
// The replay comes compressed, in Base64. The answer is a ReplayValidationResult. Requests are taken one
// after another, and each gets its answer, whatever it holds: 400 for an invalid request, 500 with the reason
// for what can't be checked.
//
// Levels that don't come with the game are fetched from the server that -server names.
#pragma once

#include <memory>

#include "engine/net/HttpListener.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

struct LevelData;

class ReplayValidatorController final : public Singleton<ReplayValidatorController> {
public:
    static constexpr uint16_t PORT = 8000;

    void StartValidator(uint16_t port = PORT);
    void StopValidator();
    uint16_t Port() const { return listener->Port(); }

    void OnDestroy() override;

private:
    struct Answer {
        int status = 0;
        const char* contentType = "text/plain";
        std::string body;
    };

    Routine Receive();
    Routine Process(const HttpExchange& request, Answer& answer);
    Routine Validate(const HttpExchange& request, Answer& answer);

    std::unique_ptr<HttpListener> listener;  // null while stopped
};
DESCRIBE(ReplayValidatorController)

// The same as a program of its own: fills a runtime that has nothing else.
void AddValidatorScene(Runtime& runtime, uint16_t port = ReplayValidatorController::PORT);

}
