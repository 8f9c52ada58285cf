// Finds players by their names, to pick one of them.
//
//     Dialogs::Get<SearchUserUI>().Open([](const SearchUser& user) { ... });
#pragma once

#include <functional>

#include "engine/controls/TextField.h"
#include "src/client/session/social/PlayerItem.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/client/ui/lists/PagedList.h"

namespace Brastel {

class SearchUserUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/search_user";
    using Callback = std::function<void(const SearchUser& user)>;

    // Calls back once, unless the player goes back. The last search is made again.
    void Open(Callback callback);
    void Select(const SearchUser& user);

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(SearchUserUI)
    using BaseUI::Open;
    void OnChangeDisplayName();
    void UpdateUI();
    PlayerItemData MakeRow(const SearchUser& user);

    Ref<TextField> displayNameInputField;
    Ref<PagedListView> userList;

    Callback callback;
    std::optional<PagedList<PlayerItem, PlayerItemData>> users;
};
DESCRIBE_DERIVED(SearchUserUI, BaseUI, displayNameInputField, userList, OnChangeDisplayName)

}
