/*
 * Sends calls to the server over HTTP and gives each callback a result and a text. Run turns the
 * data into text and starts Send, which gets a token, sends the request and tries at most once
 * more after a refusal or too many requests. Each request has a key in its Idempotency-Key header.
 * When no answer came, lostAnswers keeps that key under the call's fingerprint, so the same call
 * made again soon carries the same key and the server can recognise the repetition.
 */
#include "src/client/backend/calls/RequestController.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/Json.h"
#include "engine/files/Base64.h"
#include "engine/files/Cipher.h"
#include "engine/net/HttpCall.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/LiveDatabase.h"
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
    // Sixteen bytes make 24 characters of Base64, the last two of them padding; 22 keep all 128
    // bits.
    std::string key = ToBase64(Random::SecureBytes(16)).substr(0, 22);
    std::ranges::replace(key, '+', '-');
    std::ranges::replace(key, '/', '_');
    return key;
}

// Levels and replays are large.
std::string Fingerprint(const std::string& call) { return ToBase64(Sha256(AsBytes(call))); }

// Such a call is about this moment. After a tunnel it would still arrive, and whoever left a lobby there
// would be thrown out of the next one. What others say, such as a new icon, is right also when it comes late.
bool IsVoidWhenLate(std::string_view route) {
    return route.starts_with("lobby/") || route.starts_with("matchmaking/") || route.starts_with("group/");
}

RequestResult ResultOf(HttpState state) {
    switch (state) {
        case HttpState::SUCCESS:
            return RequestResult::SUCCESS;
        case HttpState::HTTP_ERROR:
            return RequestResult::PROTOCOL_ERROR;
        // Send stops waiting when the time is up, so a request still in progress is a late one.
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

// Wraps a callback so that it is dropped silently once the controller is gone or sessionNumber has
// changed since the wrapping.
RequestController::Callback RequestController::InThisSession(Callback callback) {
    return [self = Ref(this), asked = sessionNumber, callback = std::move(callback)](
               RequestResult result, const std::string& text) {
        if (self && asked == self->sessionNumber) callback(result, text);
    };
}

// The time runs from here: it also covers the wait for the proof of who asks.
Routine RequestController::Send(
    std::string route, std::optional<std::string> body, float timeout, Callback callback) {
    // The limit isn't renewed for the second try.
    const double latest = GetClock().realTime + timeout + SendingTime(body ? body->size() : 0);
    const auto isLate = [latest] { return GetClock().realTime > latest; };

    const float delay = LocalData::Instance().settings.net.requestDelay;
    if (delay > 0) co_await RealSeconds(delay);

    if (!Auth::Instance().CurrentUser()) {
        callback(RequestResult::UNAUTHENTICATED, "");
        co_return;
    }
    const std::string userId = Auth::Instance().CurrentUser()->userId;
    // The user is part of it, so that two accounts making the same call don't share a key.
    const std::string call = Fingerprint(userId + "\n" + route + "\n" + body.value_or(""));
    // Taken once before the loop: both tries carry the same key.
    const std::string key = GetKey(call);
    HttpCall request;
    for (int tries = 0; tries < 2; ++tries) {
        const Task<std::string> token = Auth::Instance().GetToken();
        if (!token.HasEnded()) {
            Until known([&] { return token.HasEnded() || isLate(); });
            co_await std::move(known);
        }
        // A token still awaited at the limit ends here too, as UNAUTHENTICATED and not as TIMEOUT.
        if (token.State() != TaskState::COMPLETED) {
            callback(RequestResult::UNAUTHENTICATED, "");
            co_return;
        }
        request = HttpCall(
            {.url = GetServerUrl() + "/call/" + route,
             .headers =
                 {{"Content-Type", "application/json"},
                  {"Authorization", "Bearer " + *token.Result()},
                  {"Idempotency-Key", key}},
             .body = body.value_or("")});
        Until ended([&] { return request.HasEnded() || isLate(); });
        co_await std::move(ended);
        // Only a 429 on the first try leads to another one; on the second it is passed on as the
        // result.
        const bool isTooMany = request.Status() == HTTP_TOO_MANY && tries == 0;
        if (isTooMany) co_await RealSeconds(BEFORE_NEXT_TRY);  // whoever scrolls quickly waits a little
        // Asked again after the waits, since the account may have changed. A second try would then
        // send the call with another user's token.
        const AuthUser* user = Auth::Instance().CurrentUser();
        const bool isRefused = request.Status() == HTTP_UNAUTHORIZED;
        if ((!isTooMany && !isRefused) || !user || user->userId != userId) break;
        // The server's clock may have been set forward: then a new token is all that it takes.
        if (isRefused) Auth::Instance().ForgetToken();
    }

    const RequestResult result = ResultOf(request.State());
    if (result == RequestResult::TIMEOUT && IsVoidWhenLate(route)) request.Withdraw();
    const bool isAnswered = result == RequestResult::SUCCESS || result == RequestResult::PROTOCOL_ERROR;
    if (isAnswered) {
        if (auto* live = LiveDatabase::FindInstance()) live->NoteServer();
        lostAnswers.Remove(call);
    } else {
        // The server may have carried out the call although no answer came. A repetition within
        // 600 seconds finds this key; each further loss starts the time anew.
        lostAnswers.Set(call, {key, GetClock().realTime + LOST_ANSWER_SECONDS});
    }
    callback(result, isAnswered ? std::string(request.Text()) : "");
}

std::string RequestController::GetKey(const std::string& call) {
    for (const auto& [other, lost] : lostAnswers) {
        if (lost.end < GetClock().realTime) lostAnswers.Remove(other);
    }
    // A key found here belongs to a call whose answer was lost; any other call gets a fresh one.
    const LostAnswer* lost = lostAnswers.Find(call);
    return lost ? lost->key : MakeKey();
}

}
