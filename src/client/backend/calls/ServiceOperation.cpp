/*
 * Turns a service call into a request, and the server's answer back into typed values. SendCall
 * joins names and parameters into one JSON body and gives it to RequestController. The reply later
 * reaches ReadReply, which fills the caller's values on success or else translates the failure
 * into a number of the service's own result enum. Errors of reading end in ReadReply: it logs them
 * and answers false, so that the caller empties what was half filled.
 */
#include "src/client/backend/calls/ServiceOperation.h"

#include "engine/base/Log.h"
#include "engine/base/TypeName.h"
#include "src/client/backend/calls/RequestController.h"

namespace Brastel::Detail {

namespace {

// "UserService" of the type UserServiceResult.
std::string ServiceName(const ResultType& type) {
    const std::string name = TypeName(type.type);
    return name.substr(0, name.size() - std::string_view("Result").size());
}

int32_t ReadError(const ResultType& type, RequestResult request, const std::string& answer) {
    if (request == RequestResult::TIMEOUT) return type.timeout;
    if (request == RequestResult::UNAUTHENTICATED) return type.unauthenticated;
    // A lost connection has no number of its own in ResultType and becomes unknownError. Only a
    // refusal goes on to have its text parsed.
    if (request != RequestResult::PROTOCOL_ERROR) return type.unknownError;
    try {
        // The reader throws a JsonError for a number that the service's enum doesn't name, so such
        // a code also ends as unknownError.
        const int32_t code = type.read(Json::Parse(answer)["code"]);
        return code == 0 ? type.unknownError : code;  // a refusal isn't a success
    } catch (const JsonError&) {
        return type.unknownError;
    }
}

// A refusal may carry a text of its own.
void ReadExplanations(const std::string& answer, std::initializer_list<AnswerValue> values) {
    for (const AnswerValue& value : values) {
        if (!value.member.inError) continue;
        // Parsed only when a value wants it, so a refusal that isn't JSON does no harm to calls
        // without such members.
        const Json refusal = Json::Parse(answer);
        if (const Json* text = refusal.Find(value.member.inError)) value.read(*text, value.value);
    }
}

bool IsThere(const Json& answer, const AnswerMember& member) {
    switch (member.presence) {
        case AnswerMember::Presence::SOMETIMES:
            return answer.Find(member.name);
        case AnswerMember::Presence::WITH_FLAG:
            return answer[member.flag].ToBool();
        case AnswerMember::Presence::WITHOUT_FLAG:
            return !answer[member.flag].ToBool();
        default:
            return true;
    }
}

void ReadValues(const Json& answer, std::initializer_list<AnswerValue> values) {
    for (const AnswerValue& value : values) {
        // A skipped value keeps what the caller made it with, which is empty.
        if (!IsThere(answer, value.member)) continue;
        const Json& member = answer[value.member.name];
        try {
            value.read(member, value.value);
        } catch (const JsonError& error) {
            throw error.Inside(value.member.name);
        }
    }
}

}

void SendCall(
    const char* route, std::span<const char* const> names, std::vector<Json> values, int timeout,
    Reply reply) {
    std::optional<Json> body;
    // Without parameters the body stays null, so nothing is posted.
    if (!names.empty()) {
        body = Json::Record();
        // Names and values belong together by position, so there must be a value for each name.
        for (size_t n = 0; n < names.size(); ++n) body->Set(names[n], std::move(values[n]));
    }
    auto& requests = RequestController::Instance();
    requests.Run(route, body, float(timeout), requests.InThisSession(std::move(reply)));
}

bool ReadReply(
    const ResultType& type, RequestResult request, const std::string& answer,
    std::initializer_list<AnswerValue> values, int32_t& result) {
    try {
        if (request == RequestResult::SUCCESS) {
            result = 0;
            // A call that answers nothing never parses the text, which may then be empty.
            if (values.size() > 0) ReadValues(Json::Parse(answer), values);
        } else {
            Log::Error(
                ServiceName(type) + " error: " + std::string(EnumName(request)) + " resultData: " + answer);
            result = ReadError(type, request, answer);
            // Comes after the result is set: if an explanation can't be read, the service's code
            // is already known and survives the catch below.
            if (request == RequestResult::PROTOCOL_ERROR) ReadExplanations(answer, values);
        }
        return true;
    } catch (...) {
        Log::Error(ServiceName(type) + " can't read the answer: " + Log::CurrentException());
        // Here the result may already be 0, which would tell of success with emptied values. After
        // a refusal the code stays as it was read.
        if (request == RequestResult::SUCCESS) result = type.unknownError;
        return false;
    }
}

}
