/*
 * Answers the requests for accounts and sessions, and finds out from an access token who is
 * calling. Each way in ends in StartSession, which stores a session under the hash of its refresh
 * token and remembers in memory when the owner proved who they are; EditAccount asks for both
 * before an e-mail address or password changes. Passwords are hashed on a worker thread between
 * two commits, so whatever was read before must be looked at again afterwards. Inside, failures
 * are thrown as SignInError, and Answer alone turns them into a status and a code.
 */
#include "src/server/players/SignIn.h"

#include <sodium.h>

#include "engine/base/Log.h"
#include "engine/data/Text.h"
#include "engine/files/Base64.h"
#include "src/server/Call.h"
#include "src/server/net/LiveUpdates.h"
#include "src/server/net/RunOn.h"
#include "src/server/store/Ids.h"

namespace Brastel {

namespace {

// The life of an access token, in seconds: an hour, after which the client has to refresh it.
constexpr double ACCESS_SECONDS = 3600;
constexpr TimeSpan PROOF_LASTS = TimeSpan::FromMinutes(5);
// Lengths are in bytes, not letters: three letters of two bytes each already make a password of
// six.
constexpr size_t DEVICE_BYTES = 32, LONGEST_EMAIL = 254, SHORTEST_PASSWORD = 6, LONGEST_PASSWORD = 128;

// The codes of the sign-in service.
enum Problem { WRONG = 4, EMAIL_TAKEN = 10, NO_SUCH_PROVIDER = 100, MALFORMED = 101, TOO_MANY = 102 };

// The code goes into the body of the answer, the status into its head.
struct SignInError {
    Problem code;
    int status = 400;
};

// Trimmed and in lower case, because accounts are looked up by exactly this text. It needs one @
// with something on both sides: a@b passes, while @b, a@ and a@b@c don't.
std::string ReadEmail(const Json& data) {
    std::string email = ToLower(Trim(data["email"].ToText()));
    const size_t at = email.find('@');
    const bool isEmail = at != std::string::npos && at > 0 && at + 1 < email.size() &&
                         email.find('@', at + 1) == std::string::npos && email.size() <= LONGEST_EMAIL;
    if (!isEmail) throw SignInError{MALFORMED};
    return email;
}

// For new passwords only. Signing in takes the text as it is, so one of a wrong length fails there
// like any wrong password.
std::string ReadPassword(const Json& data) {
    const std::string& password = data["password"].ToText();
    if (password.size() < SHORTEST_PASSWORD || password.size() > LONGEST_PASSWORD)
        throw SignInError{MALFORMED};
    return password;
}

// The result is text that holds its own salt and cost, so checking needs nothing else, and the
// same password gives another hash each time. libsodium fails here when it can't get the memory.
std::string HashPassword(const std::string& password) {
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str(
            hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
            crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0) {
        throw std::bad_alloc();
    }
    return hash;
}

bool IsPassword(const std::string& password, const std::string& hash) {
    // An unknown e-mail address takes as long as a wrong password.
    static const std::string NOBODYS = HashPassword(MakeToken());
    const std::string& compared = hash.empty() ? NOBODYS : hash;
    // The hash is verified first and the empty one ruled out after it. The other way round, &&
    // would skip the slow part for unknown addresses.
    return crypto_pwhash_str_verify(compared.c_str(), password.data(), password.size()) == 0 && !hash.empty();
}

}

// Gives an empty SignedIn for a token that is missing, unknown or expired; it is up to the caller
// to check userId.
SignedIn SignIn::FindUser(std::string_view accessToken) {
    SignedIn found;
    if (accessToken.empty()) return found;
    server.store.Commit([&] {
        // The store knows tokens only by their hash, so the one received is hashed before the
        // search.
        const auto sessions =
            server.store.List("sessions.access", {.scope = HashToken(accessToken), .limit = 1});
        if (sessions.empty()) return;
        const auto& session = server.store.Get<AuthSession>(sessions[0]);
        if (session.accessEnd > server.clock.Now()) found = {session.userId, sessions[0]};
    });
    return found;
}

// The parameters are taken by value on purpose: they live as long as the coroutine, and the
// methods awaited below hold references to them.
boost::asio::awaitable<CallAnswer> SignIn::Answer(
    std::string operation, std::string body, std::string accessToken, std::string otherMachine) {
    int status = 200;
    Json answer;
    try {
        const Json data = Json::Parse(body);
        // Each of them may hash a password, and there is one thread for that.
        const bool isCostly = operation == "signIn" || operation == "register" || operation == "link";
        // The order matters: a cheap operation, or a request without the address of another
        // machine, takes nothing from the allowance.
        const bool mayTry =
            !isCostly || otherMachine.empty() || machines.Take(otherMachine, server.clock.Steady());
        if (!mayTry) throw SignInError{TOO_MANY, 429};
        if (operation == "signIn") {
            answer = co_await SignInWith(data, otherMachine);
        } else if (operation == "register") {
            answer = co_await Register(data);
        } else if (operation == "refresh") {
            answer = Refresh(data);
        } else if (operation == "link") {
            answer = co_await Link(data, accessToken);
        } else if (operation == "unlink") {
            answer = Unlink(data, accessToken);
        } else if (operation == "signOut") {
            answer = SignOut(data);
        } else {
            throw SignInError{MALFORMED, 404};
        }
    } catch (const SignInError& error) {
        if (error.code == WRONG) server.notices.Tell("a wrong sign-in comes from", otherMachine);
        if (error.code == TOO_MANY) server.notices.Tell("too many sign-ins come from", otherMachine);
        status = error.status;
        answer = Json::Record({{"code", int(error.code)}});
    } catch (const InvalidDataError&) {
        status = 400;
        answer = Json::Record({{"code", int(MALFORMED)}});
    } catch (const FormatError&) {
        status = 400;
        answer = Json::Record({{"code", int(MALFORMED)}});
    } catch (...) {
        // What went wrong stays in the log; the client gets only the status and an empty record.
        Log::Error("signing in failed: " + Log::CurrentException());
        status = 500;
        answer = Json::Record();
    }
    co_return CallAnswer{status, answer.ToString()};
}

boost::asio::awaitable<Json> SignIn::SignInWith(const Json& data, const std::string& otherMachine) {
    const std::string& provider = data["provider"].ToText();
    if (provider == "anonymous") {
        const std::string& device = data["device"].ToText();
        if (FromBase64(device).size() != DEVICE_BYTES) throw SignInError{MALFORMED};
        // The same device gets the same account again, until that is deleted.
        std::string userId;
        // Search and making share one commit, so that a second request from the same device finds
        // the account instead of making another.
        server.store.Commit([&] {
            const std::string hash = HashToken(device);
            const auto accounts = server.store.List("accounts.device", {.scope = hash, .limit = 1});
            userId = accounts.empty() ? MakeId() : accounts[0];
            if (accounts.empty()) server.store.Make<Account>(userId, {.deviceHash = hash});
        });
        co_return StartSession(userId);
    }
    if (provider != "password") throw SignInError{NO_SUCH_PROVIDER};

    const std::string email = ReadEmail(data), password = data["password"].ToText();
    const std::string attempts = email + " " + otherMachine;
    // Taken before the password is checked, as other requests run during the hashing and would
    // otherwise all get in uncounted. A right password gives the attempts back below.
    if (!passwords.Take(attempts, server.clock.Steady())) throw SignInError{TOO_MANY, 429};
    std::string userId, hash;
    // Runs twice and overwrites both variables, so an account that has gone in between leaves them
    // empty.
    const auto find = [&] {
        const auto accounts = server.store.List("accounts.email", {.scope = email, .limit = 1});
        userId = accounts.empty() ? "" : accounts[0];
        hash = accounts.empty() ? "" : server.store.Get<Account>(userId).passwordHash;
    };
    server.store.Commit(find);
    // A copy that stays as it is: the worker reads it, and it is compared with what the second
    // search finds.
    const std::string checked = hash;
    bool isRight = false;
    const std::function<void()> check = [&] { isRight = IsPassword(password, checked); };
    co_await RunOn(worker, check);
    server.store.Commit(find);  // it may have changed meanwhile
    // If the password is changed during the check, the old one is refused although it was right a
    // moment ago. For an unknown address both hashes are empty and equal, and isRight is false.
    if (!isRight || hash != checked) throw SignInError{WRONG};
    passwords.Forget(attempts);
    co_return StartSession(userId);
}

// The caller gets the tokens themselves, the store only their hashes, so they can't be read from
// it again later.
Json SignIn::StartSession(const std::string& userId) {
    const std::string refreshToken = MakeToken(), accessToken = MakeToken();
    const DateTime now = server.clock.Now();
    Json answer;
    server.store.Commit([&] {
        // The hash of the refresh token is the id of the session. FindUser hands it out as
        // sessionId, and proofs uses it as its key.
        server.store.Make<AuthSession>(
            HashToken(refreshToken),
            {userId, HashToken(accessToken), now + TimeSpan::FromSeconds(ACCESS_SECONDS), now});
        answer = Describe(userId, refreshToken, accessToken);
    });
    const DateTime proof = server.clock.Steady();
    // Clears old entries at each new session, so the map holds little more than the last five
    // minutes. It is kept in memory only: after a restart, nobody has a proof.
    std::erase_if(proofs, [&](const auto& entry) { return entry.second + PROOF_LASTS < proof; });
    proofs[HashToken(refreshToken)] = proof;
    return answer;
}

Json SignIn::Refresh(const Json& data) {
    // The & belongs to the first name only; accessToken is a string of its own.
    const std::string &refreshToken = data["refreshToken"].ToText(), accessToken = MakeToken();
    const DateTime now = server.clock.Now();
    Json answer;
    server.store.Commit([&] {
        const std::string id = HashToken(refreshToken);
        const AuthSession* session = server.store.Find<AuthSession>(id);
        // A session doesn't outlive its account: if that is deleted, the token is as good as
        // unknown.
        if (!session || !server.store.Find<Account>(session->userId)) throw SignInError{WRONG};
        AuthSession& renewed = server.store.Edit<AuthSession>(id);
        // Replaces the former hash, so the earlier access token stops working at once, even if its
        // hour isn't over. The refresh token stays the same, and proofs isn't touched: refreshing
        // proves nothing.
        renewed.accessHash = HashToken(accessToken);
        renewed.accessEnd = now + TimeSpan::FromSeconds(ACCESS_SECONDS);
        renewed.lastUse = now;
        answer = Describe(renewed.userId, refreshToken, accessToken);
    });
    return answer;
}

boost::asio::awaitable<std::string> SignIn::Hash(std::string password) {
    std::string hash;
    // The references stay good because this coroutine waits, with its variables, until the worker
    // is done.
    const std::function<void()> work = [&] { hash = HashPassword(password); };
    co_await RunOn(worker, work);
    co_return hash;
}

// A new account that belongs to no device.
boost::asio::awaitable<Json> SignIn::Register(const Json& data) {
    const std::string email = ReadEmail(data);
    // The length is checked here, before any hashing; the work itself starts when it is awaited.
    boost::asio::awaitable<std::string> hashing = Hash(ReadPassword(data));
    const std::string hash = co_await std::move(hashing);
    const std::string userId = MakeId();
    server.store.Commit([&] {
        // Asked only after the hashing and in the commit that makes the account, since somebody
        // else may have taken the address meanwhile.
        if (!server.store.List("accounts.email", {.scope = email, .limit = 1}).empty())
            throw SignInError{EMAIL_TAKEN};
        server.store.Make<Account>(userId, {.email = email, .passwordHash = hash});
    });
    co_return StartSession(userId);
}

// To change the ways into an account that can be opened elsewhere. Whoever had one of its sessions once, on a
// device that was lent or sold, must not keep it.
Account& SignIn::EditAccount(const SignedIn& caller) {
    const Account* account = server.store.Find<Account>(caller.userId);
    // The session is looked up again, as it may have ended while Link was hashing.
    if (!account || !server.store.Find<AuthSession>(caller.sessionId)) throw SignInError{WRONG, 401};
    const auto proof = proofs.find(caller.sessionId);
    const bool isProved = proof != proofs.end() && server.clock.Steady() < proof->second + PROOF_LASTS;
    // An account without an e-mail address needs no proof. With one, a session started at 12:00
    // may change it until just before 12:05; then its owner has to sign in again.
    if (!account->email.empty() && !isProved) throw SignInError{WRONG, 401};
    return server.store.Edit<Account>(caller.userId);
}

// Or takes it away, when both are empty. What was open elsewhere ends.
void SignIn::SetPassword(const SignedIn& caller, const std::string& email, const std::string& hash) {
    // Runs inside the caller's commit, and throws before anything is changed.
    Account& account = EditAccount(caller);
    account.email = email;
    account.passwordHash = hash;
    // The key of the device stays: whoever forgets the password has nothing else. So does the session that
    // asks, which is in use until the answer is there.
    for (const std::string& id : server.store.List("sessions.user", {.scope = caller.userId})) {
        if (id == caller.sessionId) continue;
        server.store.Remove<AuthSession>(id);
        // Live connections are cut only once the change is stored. The id is copied, as the list
        // it comes from is gone by then.
        server.store.AfterCommit([this, id] { server.live->EndSession(id); });
    }
}

boost::asio::awaitable<Json> SignIn::Link(const Json& data, std::string accessToken) {
    const SignedIn caller = FindUser(accessToken);
    if (caller.userId.empty()) throw SignInError{WRONG, 401};
    if (data["provider"].ToText() != "password") throw SignInError{NO_SUCH_PROVIDER};
    const std::string email = ReadEmail(data);
    boost::asio::awaitable<std::string> hashing = Hash(ReadPassword(data));
    const std::string hash = co_await std::move(hashing);
    server.store.Commit([&] {
        const auto owners = server.store.List("accounts.email", {.scope = email, .limit = 1});
        // The caller's own address is let through, which is how a password is changed while the
        // address stays.
        if (!owners.empty() && owners[0] != caller.userId) throw SignInError{EMAIL_TAKEN};
        SetPassword(caller, email, hash);
    });
    co_return StartSession(caller.userId);
}

Json SignIn::Unlink(const Json& data, const std::string& accessToken) {
    const SignedIn caller = FindUser(accessToken);
    if (caller.userId.empty()) throw SignInError{WRONG, 401};
    if (data["provider"].ToText() != "password") throw SignInError{NO_SUCH_PROVIDER};
    server.store.Commit([&] { SetPassword(caller, "", ""); });
    // Describe reads the emptied account, so this answer already lists no provider.
    return StartSession(caller.userId);
}

Json SignIn::SignOut(const Json& data) {
    // The refresh token is enough, so signing out also works after the access token has expired.
    // Both end together, as they share one record.
    const std::string id = HashToken(data["refreshToken"].ToText());
    server.store.Commit([&] { server.store.Remove<AuthSession>(id); });
    server.live->EndSession(id);
    return Json::Record();
}

// Reads the account, so StartSession and Refresh call it within their commits. Without an e-mail
// address the list of providers is empty and the email entry is left out.
Json SignIn::Describe(
    const std::string& userId, const std::string& refreshToken, const std::string& accessToken) {
    const auto& account = server.store.Get<Account>(userId);
    Json providers = Json::List();
    if (!account.email.empty()) providers.Add("password");
    Json session = Json::Record(
        {{"userId", userId},
         {"accessToken", accessToken},
         {"expiresIn", int(ACCESS_SECONDS)},
         {"refreshToken", refreshToken},
         {"providers", providers}});
    if (!account.email.empty()) session.Set("email", account.email);
    return session;
}

}
