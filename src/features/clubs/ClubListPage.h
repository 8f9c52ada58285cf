// Lists of clubs: all that fit the search, those that the player has asked to join, and those that invite the
// player.
#pragma once

#include "engine/controls/TextField.h"
#include "engine/controls/Toggle.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/social/ClubItem.h"
#include "src/client/ui/lists/PagedList.h"

namespace Brastel {

class ClubListPage final : public Component {
public:
    void Show(ClubTab tab);   // always asks anew
    void Renew(ClubTab tab);  // the same, at the same place of the list

    void OnCreate() override;

private:
    DESCRIBED_PRIVATELY(ClubListPage)
    using ClubPages = Pages<ClubItemData>;
    void OnChangeFilter();
    void OnClickCreateClub();
    std::shared_ptr<ClubPages> GetPages(ClubTab tab) const;
    std::shared_ptr<ClubPages> FindClubs() const;

    Ref<Object> filters, createGo;
    Ref<TextField> nameInputField;
    Ref<Toggle> openOnlyToggle, hideFullToggle;
    Ref<PagedListView> clubList;

    std::optional<PagedList<ClubItem, ClubItemData>> clubs;
};
DESCRIBE(
    ClubListPage, filters, createGo, nameInputField, openOnlyToggle, hideFullToggle, clubList, OnChangeFilter,
    OnClickCreateClub)

}
