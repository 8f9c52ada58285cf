/*
 * Offers the rows of FriendRows::GetFriends for picking: Open gives them a select action in place
 * of their menu, and Select closes the dialog and calls back.
 */
#include "src/features/friends/SelectFriendUI.h"

#include "src/client/session/DataController.h"
#include "src/features/friends/FriendRows.h"
#include "src/shared/records/social/Friendship.h"

namespace Brastel {

REGISTER_COMPONENT(SelectFriendUI)

void SelectFriendUI::Open(Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    std::vector<PlayerItemData> friends = FriendRows::GetFriends();
    for (PlayerItemData& row : friends) {
        row.select = [this, userId = row.user.id] { Select(userId); };
        row.options = nullptr;
    }
    friendPool->Set(friends);
    noFriendsGo->SetActive(friends.empty());
}

// Its rows can still be tapped while it closes, and a friend may have gone meanwhile.
void SelectFriendUI::Select(const std::string& userId) {
    const auto& friendship = Session().UserFriendship;
    const Friendship* chosen = friendship ? friendship->friends.Find(userId) : nullptr;
    if (!IsOpen() || !chosen) return;
    // Copied before closing, as the pointer leads into the live record, which may change before
    // the callback has finished.
    const Friendship copy = *chosen;
    Close();
    std::exchange(callback, nullptr)(userId, copy);
}

}
