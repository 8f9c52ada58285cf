// Who is signed in to the servers, and the proof of it that every call carries.
//
//     Task<> signIn = Auth::Instance().SignInAnonymously();
//     TaskRunner::Instance().Run<>(signIn, 15, [](auto, std::exception_ptr error) { ... });
//
// Whoever has signed in on this device stays so, also without a connection, until they sign out or the server
// ends the session. Without an account elsewhere a player gets one that belongs to the device, and that only
// this device can open: signing out of it is for good.
#pragma once

#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Task.h"
#include "engine/data/Describe.h"
#include "engine/object/Event.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class Json;

enum class AuthError {
    NONE = 0,
    INVALID_CREDENTIAL = 4,
    CREDENTIAL_ALREADY_IN_USE = 10,
    PROVIDER_UNAVAILABLE = 100,
    MALFORMED_REQUEST = 101,
    TOO_MANY_ATTEMPTS = 102
};
DESCRIBE_ENUM(
    AuthError, NONE, INVALID_CREDENTIAL, CREDENTIAL_ALREADY_IN_USE, PROVIDER_UNAVAILABLE, MALFORMED_REQUEST,
    TOO_MANY_ATTEMPTS)

// The service has refused. Whatever else goes wrong is another error.
class AuthException : public Error {
public:
    explicit AuthException(AuthError code)
        : Error("signing in: " + std::string(EnumName(code))), code(code) {}
    std::string_view TypeName() const override { return "AuthException"; }

    const AuthError code;
};

// Whether the exception, or one nested in it, is such a refusal; `code` is NONE when not.
bool TryGetAuthError(std::exception_ptr exception, AuthError& code);

struct AuthUser {
    std::string userId;
    std::vector<std::string>
        providers;  // by which they can sign in elsewhere; empty: an account of the device
    std::string email;

    bool HasProvider(std::string_view provider) const;
};
DESCRIBE(AuthUser, userId, providers, email)

// What the device keeps for one server.
struct AuthAccount {
    std::string device;        // opens the account that belongs to the device,
    std::string deviceUserId;  // this one
    std::string refreshToken;
    std::optional<AuthUser> user;
    std::optional<AuthUser> endedUser;
};
DESCRIBE(AuthAccount, device, deviceUserId, refreshToken, user, endedUser)

class Auth : public Singleton<Auth> {
public:
    const AuthUser* CurrentUser() const;  // null while nobody is signed in
    Event<> onStateChanged;               // somebody has signed in or out
    bool IsOfDevice() const;              // the current user needs no address to come back on this device
    // Whose session the server has ended, until they are back or somebody goes on without them.
    const AuthUser* EndedUser() const;
    void ForgetEndedUser();

    // Lets the current user in for the next minutes at least. Asks the server only when the last one is old.
    virtual Task<std::string> GetToken();
    void ForgetToken() { token.clear(); }  // the server has refused it

    Task<> SignInAnonymously();
    Task<> SignInWithPassword(const std::string& email, const std::string& password);
    // With the proof of an OutsideAccount; a nonce only where the proof contains its hash.
    Task<> SignInWithProof(
        const std::string& provider, const std::string& proof, const std::string& nonce = "");
    // To a new account, which anybody can open with these.
    Task<> Register(const std::string& email, const std::string& password);
    // To the current user's account, so that they can sign in elsewhere.
    Task<> LinkPassword(const std::string& email, const std::string& password);
    Task<> LinkProof(const std::string& provider, const std::string& proof, const std::string& nonce = "");
    Task<> Unlink(const std::string& provider);
    void SignOut();

private:
    struct Request;

    Task<> Ask(const std::string& path, const Json& body, bool isForUser, bool isOfDevice = false);
    Routine Send(std::shared_ptr<Request> request);
    Routine Renew(TaskSource<std::string> source);
    void TakeSession(const Json& session);
    void SetUser(std::optional<AuthUser> newUser, const std::string& refreshToken);
    AuthAccount& GetAccount() const;
    void Save() const;

    mutable std::optional<AuthAccount> account;  // read when it is first needed
    std::string token;
    double tokenEnd = 0;                       // in real time
    std::optional<Task<std::string>> renewal;  // the last one, perhaps still under way
    int sessionNumber = 0;                     // what an earlier one asked for comes too late
};

}
