#include "src/client/backend/calls/RequestController.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/Json.h"
#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "engine/net/HttpCall.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalData.h"
#include "src/shared/records/calls/SendingTime.h"

namespace Brastel {

REGISTER_COMPONENT(RequestController)

namespace {

constexpr double LOST_ANSWER_SECONDS = 600;
constexpr int HTTP_UNAUTHORIZED = 401, HTTP_TOO_MANY = 429;
constexpr float BEFORE_NEXT_TRY = 1;  // seconds

std::string MakeKey() {
    std::string key = ToBase64(Random::SecureBytes(16)).substr(0, 22);
    std::ranges::replace(key, '+', '-');
    std::ranges::replace(key, '/', '_');
    return key;
}

// Levels and replays are large.
std::string Fingerprint(const std::string& call) { return ToBase64(Sha256(AsBytes(call))); }

RequestResult ResultOf(HttpState state) {
    switch (state) {
        case HttpState::SUCCESS:
            return RequestResult::SUCCESS;
        case HttpState::HTTP_ERROR:
            return RequestResult::PROTOCOL_ERROR;
        case HttpState::IN_PROGRESS:
            return RequestResult::TIMEOUT;
        default:
            return RequestResult::CONNECTION_ERROR;
    }
}

}

void RequestController::Run(
    const std::string& route, const std::optional<Json>& data, float timeout, Callback callback) {
    std::optional<std::string> body;
    if (data) body = data->ToString();
    DeferredCalls::Run(Send(route, std::move(body), timeout, std::move(callback)));
}

RequestController::Callback RequestController::InThisSession(Callback callback) {
    return [self = Ref(this), asked = sessionNumber, callback = std::move(callback)](
               RequestResult result, const std::string& text) {
        if (self && asked == self->sessionNumber) callback(result, text);
    };
}

// The time runs from here: it also covers the wait for the proof of who asks.
Routine RequestController::Send(
    std::string route, std::optional<std::string> body, float timeout, Callback callback) {
    const double latest = GetClock().realTime + timeout + SendingTime(body ? body->size() : 0);
    const auto isLate = [latest] { return GetClock().realTime > latest; };

    const float delay = LocalData::Instance().settings.net.requestDelay;
    if (delay > 0) co_await RealSeconds(delay);

    Auth& auth = Auth::Instance();
    if (!auth.CurrentUser()) {
        callback(RequestResult::UNAUTHENTICATED, "");
        co_return;
    }
    const std::string call =
        Fingerprint(auth.CurrentUser()->userId + "\n" + route + "\n" + body.value_or(""));
    const Task<std::string> token = auth.GetToken();
    if (!token.HasEnded()) {
        Until ended([&] { return token.HasEnded() || isLate(); });
        co_await std::move(ended);
    }
    if (token.State() != TaskState::COMPLETED) {
        callback(RequestResult::UNAUTHENTICATED, "");
        co_return;
    }

    const std::string key = GetKey(call);
    const HttpRequest message{
        .url = GetServerUrl() + "/call/" + route,
        .headers =
            {{"Content-Type", "application/json"},
             {"Authorization", "Bearer " + *token.Result()},
             {"Idempotency-Key", key}},
        .body = body.value_or("")};
    HttpCall request(message);
    Until ended([&] { return request.HasEnded() || isLate(); });
    co_await std::move(ended);
    if (request.Status() == HTTP_TOO_MANY) {
        // Whoever scrolls quickly waits a little.
        co_await RealSeconds(BEFORE_NEXT_TRY);
        request = HttpCall(message);
        Until endedAgain([&] { return request.HasEnded() || isLate(); });
        co_await std::move(endedAgain);
    }

    const RequestResult result = ResultOf(request.State());
    const bool isAnswered = result == RequestResult::SUCCESS || result == RequestResult::PROTOCOL_ERROR;
    if (isAnswered) {
        lostAnswers.Remove(call);
    } else {
        lostAnswers.Set(call, {key, GetClock().realTime + LOST_ANSWER_SECONDS});
    }
    if (request.Status() == HTTP_UNAUTHORIZED) Auth::Instance().ForgetToken();
    callback(result, isAnswered ? std::string(request.Text()) : "");
}

std::string RequestController::GetKey(const std::string& call) {
    for (const auto& [other, lost] : lostAnswers) {
        if (lost.end < GetClock().realTime) lostAnswers.Remove(other);
    }
    const LostAnswer* lost = lostAnswers.Find(call);
    return lost ? lost->key : MakeKey();
}

}
