// An account that players have elsewhere and by which they can sign in here: the games account of their
// device, Apple, Google. Each needs the library of its maker; without it, nobody can sign in that way.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Brastel {

class OutsideAccount {
public:
    // The proof for our servers; empty, perhaps with a reason, when there is none.
    using Callback = std::function<void(const std::string& proof, const std::string& problem)>;

    virtual ~OutsideAccount() = default;

    virtual bool IsAvailable() const { return false; }
    // Silently: without asking the player anything. The nonce is a hash that the proof will contain.
    virtual void SignIn(bool silently, const std::string& nonce, Callback callback);
    virtual void SignOut() {}

    // By the ids that Constants.h has for providers.
    static OutsideAccount& Of(std::string_view provider);
    static void Set(std::string_view provider, std::unique_ptr<OutsideAccount> account);
};

}
