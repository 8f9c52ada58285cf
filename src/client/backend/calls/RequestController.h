// Sends the calls of all services, each with the proof of who asks.
//
// A call whose answer was lost may have been done. So the same call, made again within some minutes, carries
// the same key: what the server has done once it doesn't do twice, and answers as it did then.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/data/Describe.h"
#include "engine/data/OrderedMap.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class Json;

DESCRIBED_ENUM(
    RequestResult, SUCCESS,
    PROTOCOL_ERROR,   // the server refuses, and says why
    UNAUTHENTICATED,  // nobody is signed in, or it couldn't be proved in time
    TIMEOUT, CONNECTION_ERROR)

class RequestController : public Singleton<RequestController> {
public:
    // The text is the server's, where it has answered.
    using Callback = std::function<void(RequestResult result, const std::string& answer)>;

    // Calls back once. Null as data posts nothing. Tests answer in place of a server by overriding this.
    virtual void Run(
        const std::string& route, const std::optional<Json>& data, float timeout, Callback callback);

    // A new session begins: it knows what became of all earlier calls.
    void ForgetLostAnswers() { lostAnswers.Clear(); }
    // All calls of the services are made InThisSession. Once it has ended nobody hears their answers any
    // more: they are about a player who has gone. So no caller needs to ask.
    Callback InThisSession(Callback callback);
    void EndSession() { ++sessionNumber; }

private:
    struct LostAnswer {
        std::string key;
        double end = 0;  // in real time
    };

    Routine Send(std::string route, std::optional<std::string> body, float timeout, Callback callback);
    std::string GetKey(const std::string& call);

    int sessionNumber = 0;
    OrderedMap<std::string, LostAnswer> lostAnswers;  // by the fingerprint of user, route and body
};

}
