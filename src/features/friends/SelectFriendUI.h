// Lets the player pick one of their friends.
#pragma once

#include <functional>

#include "src/client/session/social/PlayerItem.h"
#include "src/client/ui/dialogs/Dialogs.h"

namespace Brastel {

struct Friendship;

class SelectFriendUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/select_friend";
    using Callback = std::function<void(const std::string& userId, const Friendship& friendship)>;

    void Open(Callback callback);  // which is called once, unless the player goes back
    void Select(const std::string& userId);

    void OnCreate() override { friendPool.emplace(*friendList); }

private:
    DESCRIBED_PRIVATELY(SelectFriendUI)
    using BaseUI::Open;

    Ref<Object> friendList, noFriendsGo;

    Callback callback;
    std::optional<PlayerItemPool> friendPool;
};
DESCRIBE_DERIVED(SelectFriendUI, BaseUI, friendList, noFriendsGo)

}
