/*
 * Keeps the accounts of outside providers by name in the current Runtime. A provider that nobody
 * has set gets the base class, whose SignIn fails at once.
 */
#include "src/client/backend/platform/OutsideAccount.h"

#include "engine/data/OrderedMap.h"
#include "engine/object/Runtime.h"

namespace Brastel {

namespace {

struct OutsideAccounts {
    OrderedMap<std::string, std::shared_ptr<OutsideAccount>> byProvider;
};

}

void OutsideAccount::SignIn(bool, const std::string&, Callback callback) { callback("", "Not initialized"); }

OutsideAccount& OutsideAccount::Of(std::string_view provider) {
    std::shared_ptr<OutsideAccount>& account =
        Runtime::Current().Service<OutsideAccounts>().byProvider[provider];
    // Looking up an unknown provider leaves an empty entry, which is filled here. The same happens
    // after Set with null.
    if (!account) account = std::make_shared<OutsideAccount>();
    return *account;
}

void OutsideAccount::Set(std::string_view provider, std::unique_ptr<OutsideAccount> account) {
    Runtime::Current().Service<OutsideAccounts>().byProvider.Set(provider, std::move(account));
}

}
