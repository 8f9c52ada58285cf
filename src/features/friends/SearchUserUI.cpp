/*
 * Searches players by name and hands the picked one to the callback given to Open. A change of the
 * text makes a new Pages object, whose loader asks UserService page by page and turns what is
 * found into rows. A tap on a row ends in Select, which closes the dialog and calls back.
 */
#include "src/features/friends/SearchUserUI.h"

#include "engine/data/Text.h"
#include "src/client/backend/calls/UserService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/session/WhenAnswered.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

REGISTER_COMPONENT(SearchUserUI)

void SearchUserUI::OnCreate() { users.emplace(*userList); }

void SearchUserUI::Open(Callback newCallback) {
    BaseUI::Open();
    callback = std::move(newCallback);
    UpdateUI();
}

void SearchUserUI::OnChangeDisplayName() {
    // The text may change while the dialog is closed; that starts no search, as Open makes one
    // itself.
    if (IsOpen()) UpdateUI();
}

// Every change starts another list, so what comes for an older one is not seen.
void SearchUserUI::UpdateUI() {
    const bool isEmpty = displayNameInputField->Text().empty();
    userList->object->SetActive(!isEmpty);
    if (isEmpty) return;
    const std::string name(Trim(displayNameInputField->Text()));
    users->Show(std::make_shared<Pages<PlayerItemData>>([this, name](const auto& known, auto answer) {
        // The last known row marks where the next page goes on; for the first page its id and name
        // are empty.
        const BasicUser last = known.empty() ? BasicUser() : known.back().user;
        UserService::GetUsers(
            name, last.id, last.displayName,
            [=, this](UserServiceResult result, const std::vector<SearchUser>& found) {
                std::vector<PlayerItemData> rows;
                for (const SearchUser& user : found) rows.push_back(MakeRow(user));
                // A page that is not full is the last: if the constant were 20, 19 players would
                // end the list, and 20 would let it ask again.
                answer(result, rows, found.size() < size_t(Constants::USER_ENTRY_COUNT));
                // Only the first page counts as a search; scrolling on is not logged.
                if (known.empty() && result == UserServiceResult::SUCCESS) {
                    Analytics::LogEvent(Analytics::EVENT_SEARCH_USERS);
                }
            });
    }));
}

PlayerItemData SearchUserUI::MakeRow(const SearchUser& user) {
    PlayerItemData row{.league = user.league, .trophies = user.trophies};
    row.user.id = user.id;
    row.user.displayName = user.displayName;
    row.user.clubName = user.clubName;
    row.user.playerIcon = user.playerIcon;
    row.user.skin = user.skin;
    row.select = [this, user] { Select(user); };
    return row;
}

// Its rows can still be tapped while it closes.
void SearchUserUI::Select(const SearchUser& user) {
    if (!IsOpen()) return;
    Close();
    // The callback is emptied before it runs, so it may open this dialog again and set a new one.
    std::exchange(callback, nullptr)(user);
}

}
