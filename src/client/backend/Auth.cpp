/*
 * Signs players in and out at the server and keeps their account in local files. Requests go
 * through Ask to Send, which first gets a token where the account itself is to change. A session
 * in the answer goes through TakeSession to SetUser, which saves it and raises onStateChanged if
 * the user is another one. That also raises `sessionNumber`: routines note it before they wait and
 * compare it afterwards, so that an answer meant for an earlier user is dropped.
 */
#include "src/client/backend/Auth.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/OrderedMap.h"
#include "engine/files/Base64.h"
#include "engine/files/Folders.h"
#include "engine/net/HttpCall.h"
#include "engine/net/NetworkError.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalFile.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(Auth)

namespace {

constexpr double REQUEST_TIMEOUT = 300;  // seconds; callers have shorter timeouts
constexpr double EARLY_RENEWAL = 300;    // seconds before a token ends
constexpr size_t DEVICE_KEY_SIZE = 32;

// One account for each server, by the server's name.
struct AuthAccounts {
    int32_t version = 1;
    OrderedMap<std::string, AuthAccount> servers;
};
DESCRIBE(AuthAccounts, version, servers)

// Players who lose the key of their device lose all they own, so it is kept twice.
constexpr LocalFileKind ACCOUNTS{"accounts", "accounts", "A", 1, 1},
    COPY{"accountsCopy", "copy of the accounts", "A", 1, 1};

// The copy is read only when the first file yields nothing. Null when neither does, which callers
// take as no accounts yet.
std::unique_ptr<AuthAccounts> LoadAccounts() {
    std::exception_ptr exception;
    std::unique_ptr<AuthAccounts> all = LocalFile(ACCOUNTS, Folders::Data()).Load<AuthAccounts>(exception);
    return all ? std::move(all) : LocalFile(COPY, Folders::Data()).Load<AuthAccounts>(exception);
}

HttpCall Post(const std::string& path, const std::string& body, const std::string& token) {
    HttpRequest request{
        .url = GetServerUrl() + "/auth/" + path,
        .headers = {{"Content-Type", "application/json"}},
        .body = body,
        .timeout = REQUEST_TIMEOUT};
    if (!token.empty()) request.headers.emplace_back("Authorization", "Bearer " + token);
    return HttpCall(std::move(request));
}

Json PasswordOf(const std::string& email, const std::string& password) {
    return Json::Record(
        {{"provider", Constants::PASSWORD_PROVIDER_ID}, {"email", email}, {"password", password}});
}

Json ProofOf(const std::string& provider, const std::string& proof, const std::string& nonce) {
    Json body = Json::Record({{"provider", provider}, {"token", proof}});
    // Left out when empty, so the server gets no nonce at all rather than an empty one.
    if (!nonce.empty()) body.Set("nonce", nonce);
    return body;
}

// Throws what stands in the way of an answer.
Json ReadAnswer(const HttpCall& call) {
    if (call.State() == HttpState::SUCCESS) return Json::Parse(call.Text());
    if (call.State() == HttpState::HTTP_ERROR) {
        // A code that AuthError has no name for isn't passed on as one; it ends as a NetworkError
        // below.
        const auto code = AuthError(Json::Parse(call.Text())["code"].ToInt32());
        if (!EnumName(code).empty()) throw AuthException(code);
    }
    throw NetworkError(call.Problem());
}

}

// Looks through nested exceptions from the outside in, and the first AuthException decides. `code`
// is NONE whenever the result is false.
bool TryGetAuthError(std::exception_ptr exception, AuthError& code) {
    code = AuthError::NONE;
    if (!exception) return false;
    try {
        std::rethrow_exception(exception);
    } catch (const AuthException& error) {
        code = error.code;
        return true;
    } catch (const std::nested_exception& outer) {
        return TryGetAuthError(outer.nested_ptr(), code);
    } catch (...) {
        return false;
    }
}

bool AuthUser::HasProvider(std::string_view provider) const {
    return std::ranges::find(providers, provider) != providers.end();
}

// Shared by Ask, which hands out the task, and Send, which ends it. `isForUser` asks for a token
// to be sent along, `isOfDevice` for the user in the answer to be noted as the device's own.
struct Auth::Request {
    std::string path, body;
    bool isForUser, isOfDevice;
    TaskSource<> source;
};

const AuthUser* Auth::CurrentUser() const {
    const std::optional<AuthUser>& user = GetAccount().user;
    return user ? &*user : nullptr;
}

// True while the current user is the one that the device's key opened.
bool Auth::IsOfDevice() const {
    const AuthAccount& own = GetAccount();
    return own.user && !own.device.empty() && own.user->userId == own.deviceUserId;
}

const AuthUser* Auth::EndedUser() const {
    const std::optional<AuthUser>& user = GetAccount().endedUser;
    return user ? &*user : nullptr;
}

void Auth::ForgetEndedUser() {
    GetAccount().endedUser.reset();
    Save();
}

Task<> Auth::SignInAnonymously() {
    AuthAccount& own = GetAccount();
    if (own.device.empty()) {
        own.device = ToBase64(Random::SecureBytes(DEVICE_KEY_SIZE));
        // Saved before the request goes out: if the answer is lost, the next try sends the same
        // key instead of a new one.
        Save();
    }
    return Ask("signIn", Json::Record({{"provider", "anonymous"}, {"device", own.device}}), false, true);
}

Task<> Auth::SignInWithPassword(const std::string& email, const std::string& password) {
    return Ask("signIn", PasswordOf(email, password), false);
}
Task<> Auth::Register(const std::string& email, const std::string& password) {
    return Ask("register", PasswordOf(email, password), false);
}
// Being for the user, this passes the checks at the start of Send before it is posted.
Task<> Auth::LinkPassword(const std::string& email, const std::string& password) {
    return Ask("link", PasswordOf(email, password), true);
}
Task<> Auth::SignInWithProof(
    const std::string& provider, const std::string& proof, const std::string& nonce) {
    return Ask("signIn", ProofOf(provider, proof, nonce), false);
}
Task<> Auth::LinkProof(const std::string& provider, const std::string& proof, const std::string& nonce) {
    return Ask("link", ProofOf(provider, proof, nonce), true);
}

Task<> Auth::Unlink(const std::string& provider) {
    return Ask("unlink", Json::Record({{"provider", provider}}), true);
}

void Auth::SignOut() {
    AuthAccount& own = GetAccount();
    // A copy, since SetUser below empties the one in the account.
    const std::string refreshToken = own.refreshToken;
    // The account of the device is left for good; else the next start would open it again. Whoever leaves
    // another one comes back to it.
    const std::optional<AuthUser>& leaving = own.user ? own.user : own.endedUser;
    if (leaving && leaving->userId == own.deviceUserId) {
        own.device.clear();
        own.deviceUserId.clear();
    }
    own.endedUser.reset();
    SetUser({}, "");
    // The device forgets the player whether or not the server hears of it.
    if (!refreshToken.empty()) Ask("signOut", Json::Record({{"refreshToken", refreshToken}}), false);
}

Task<> Auth::Ask(const std::string& path, const Json& body, bool isForUser, bool isOfDevice) {
    auto request = std::make_shared<Request>(Request{path, body.ToString(), isForUser, isOfDevice, {}});
    Run(Send(request));
    return request->source.GetTask();
}

Routine Auth::Send(std::shared_ptr<Request> request) {
    const int session = sessionNumber;
    std::string bearer;
    if (request->isForUser) {
        // The ways into an account are changed by whoever has just proved that it is theirs. On its own
        // device nobody has to be asked.
        if (IsOfDevice()) {
            // This request isn't for the user, so its own Send skips this branch and can't start
            // yet another proof.
            const Task<> proof = SignInAnonymously();
            Until proved([&] { return proof.HasEnded(); });
            co_await std::move(proved);
            const std::exception_ptr problem =
                session == sessionNumber
                    ? proof.Error()
                    : std::make_exception_ptr(CancelledError("the device opens another account now"));
            if (problem) {
                request->source.Fail(problem);
                co_return;
            }
        }
        const Task<std::string> permission = GetToken();
        Until ended([&] { return permission.HasEnded(); });
        co_await std::move(ended);
        if (!permission.Result()) {
            request->source.Fail(permission.Error());
            co_return;
        }
        bearer = *permission.Result();
    }
    const HttpCall call = Post(request->path, request->body, bearer);
    Until ended([&] { return call.HasEnded(); });
    co_await std::move(ended);
    // Whatever happens from here on, the source is completed or failed, as the caller's task ends
    // only with it.
    try {
        const Json answer = ReadAnswer(call);
        // Checked before TakeSession, which would otherwise put the earlier player's session in
        // place of the present one.
        if (session != sessionNumber) throw CancelledError("somebody else has signed in or out meanwhile");
        if (answer.Find("userId")) TakeSession(answer);
        // Has to follow TakeSession, as it notes the user just taken.
        if (request->isOfDevice) {
            GetAccount().deviceUserId = CurrentUser()->userId;
            Save();
        }
        request->source.Complete();
    } catch (...) {
        request->source.Fail(std::current_exception());
    }
}

// Hands out the token at hand while it has more than EARLY_RENEWAL left: at 1000 seconds one that
// ends at 1400 will do, one that ends at 1300 is renewed. Without a user the task fails at once.
Task<std::string> Auth::GetToken() {
    TaskSource<std::string> source;
    if (!CurrentUser()) {
        source.Fail(std::make_exception_ptr(AuthException(AuthError::INVALID_CREDENTIAL)));
    } else if (!token.empty() && GetClock().realTime + EARLY_RENEWAL < tokenEnd) {
        source.Complete(token);
    } else {
        // Callers that come during a renewal share its task, so the refresh token is sent only
        // once.
        if (!renewal || renewal->HasEnded()) {
            renewal = source.GetTask();
            Run(Renew(source));
        }
        return *renewal;
    }
    return source.GetTask();
}

// The source is held by value, as GetToken has returned long before the answer comes.
Routine Auth::Renew(TaskSource<std::string> source) {
    const int session = sessionNumber;
    const HttpCall call =
        Post("refresh", Json::Record({{"refreshToken", GetAccount().refreshToken}}).ToString(), "");
    Until ended([&] { return call.HasEnded(); });
    co_await std::move(ended);
    try {
        const Json answer = ReadAnswer(call);
        if (session != sessionNumber) throw CancelledError("somebody else has signed in or out meanwhile");
        TakeSession(answer);
        source.Complete(token);
    } catch (const AuthException& error) {
        source.Fail(std::current_exception());
        // Only a refusal of the refresh token itself signs the user out. Other failures, such as a
        // lost connection, leave the user signed in, and the next GetToken tries again.
        if (error.code == AuthError::INVALID_CREDENTIAL && session == sessionNumber) {
            // Has to come before SetUser, which clears `user`.
            GetAccount().endedUser = GetAccount().user;
            SetUser({}, "");
        }
    } catch (...) {
        source.Fail(std::current_exception());
    }
}

void Auth::TakeSession(const Json& session) {
    const std::string newToken = session["accessToken"].ToText();
    // With 3600 seconds to go at 100 on the clock, the end is 3700, and GetToken renews from 3400
    // on.
    const double end = GetClock().realTime + session["expiresIn"].ToDouble();
    auto newUser = FromJson<AuthUser>(session);
    // Thrown before anything is changed, so a faulty answer leaves the present session as it was.
    if (newUser.userId.empty()) throw InvalidDataError("the session names no user");
    SetUser(std::move(newUser), session["refreshToken"].ToText());
    // Set after SetUser, which clears the token when the user changes.
    token = newToken;
    tokenEnd = end;
}

// No user is given as an empty optional. For the same user, as after a renewal, only the account
// is saved; the session number stays, and nobody is told.
void Auth::SetUser(std::optional<AuthUser> newUser, const std::string& refreshToken) {
    AuthAccount& own = GetAccount();
    const std::string oldId = own.user ? own.user->userId : "";
    const std::string newId = newUser ? newUser->userId : "";
    own.user = std::move(newUser);
    own.refreshToken = refreshToken;
    // The user whose session had ended is back, so there is nothing left to tell about it.
    if (own.endedUser && own.endedUser->userId == newId) own.endedUser.reset();
    Save();
    if (oldId == newId) return;
    token.clear();
    ++sessionNumber;
    // A renewal still under way belongs to the earlier user; the next GetToken must start its own.
    renewal.reset();
    onStateChanged.Raise();
}

// Read from the files on first use and kept in memory from then on.
AuthAccount& Auth::GetAccount() const {
    if (!account) {
        const std::unique_ptr<AuthAccounts> all = LoadAccounts();
        const AuthAccount* kept = all ? all->servers.Find(GetServerName()) : nullptr;
        // An account kept under the server's old name is still found; the next Save writes it
        // under the present one.
        if (all && !kept) kept = all->servers.Find(GetOldServerName());
        account = kept ? *kept : AuthAccount();
        // Older versions of the game didn't write down whose it is. They knew no way to another account.
        const bool isOld = account->deviceUserId.empty() && !account->device.empty();
        if (isOld && account->user) account->deviceUserId = account->user->userId;
    }
    return *account;
}

// Another program may have signed in to another server with the same file.
void Auth::Save() const {
    // Reads the file anew and replaces only this server's entry. The account must be in memory by
    // now, so callers go through GetAccount first.
    std::unique_ptr<AuthAccounts> all = LoadAccounts();
    if (!all) all = std::make_unique<AuthAccounts>();
    all->servers.Set(GetServerName(), *account);
    LocalFile(ACCOUNTS, Folders::Data()).SaveOrTell(ToJson(*all));
    // A failure to write the copy ends here and isn't reported.
    std::exception_ptr exception;
    LocalFile(COPY, Folders::Data()).Save(ToJson(*all), exception);
}

}
