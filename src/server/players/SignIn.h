// Accounts: who somebody is, and the tokens that prove it.
#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/thread_pool.hpp>
#include <string>
#include <string_view>
#include <unordered_map>

#include "src/server/Server.h"
#include "src/server/net/RateLimits.h"

namespace Brastel {

struct SignedIn {
    std::string userId, sessionId;  // empty for an unknown or expired token
};

class SignIn {
public:
    explicit SignIn(Server& server) : server(server) {}

    SignedIn FindUser(std::string_view accessToken);

    // Answers a request to /auth/…; the address is that of another machine, or empty.
    boost::asio::awaitable<CallAnswer> Answer(
        std::string operation, std::string body, std::string accessToken, std::string otherMachine);

private:
    boost::asio::awaitable<Json> SignInWith(const Json& data, const std::string& otherMachine);
    boost::asio::awaitable<Json> Register(const Json& data);
    boost::asio::awaitable<std::string> Hash(std::string password);
    boost::asio::awaitable<Json> Link(const Json& data, std::string accessToken);
    Json Refresh(const Json& data);
    Json Unlink(const Json& data, const std::string& accessToken);
    Json SignOut(const Json& data);
    Json StartSession(const std::string& userId);
    Account& EditAccount(const SignedIn& caller);
    void SetPassword(const SignedIn& caller, const std::string& email, const std::string& hash);
    Json Describe(const std::string& userId, const std::string& refreshToken, const std::string& accessToken);

    Server& server;
    // By session: when its owner proved who they are, as the steady clock has it. Only those of a moment ago.
    std::unordered_map<std::string, DateTime> proofs;
    // Wrong passwords count for address and machine together, so that no stranger locks the owner out.
    RateLimits passwords{10, 10 / 900.0}, machines{60, 1};
    // A password takes 90 ms; everybody else goes on meanwhile.
    boost::asio::thread_pool worker{1};
};

}
