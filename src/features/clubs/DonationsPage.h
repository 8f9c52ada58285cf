// Materials that the members of a club ask each other for.
#pragma once

#include "src/features/clubs/ClubMaterialRequestItem.h"

namespace Brastel {

class DonationsPage final : public Component {
public:
    void UpdateUI();

    void OnCreate() override { requestPool.emplace(*requestList); }

private:
    DESCRIBED_PRIVATELY(DonationsPage)
    void OnClickCreateMaterialRequest();

    Ref<Label> limitLabel, refreshLabel;
    Ref<Object> newRequestGo, requestList, noRequestsGo;
    // Shows the player's own request, which UpdateUI keeps out of the pool.
    Ref<ClubMaterialRequestItem> ownRequestItem;

    // Empty until OnCreate, because the pool is built on requestList. UpdateUI uses it unchecked,
    // so it must not run earlier.
    std::optional<ItemPool<ClubMaterialRequestItem, UserClubMaterialRequest>> requestPool;
};
DESCRIBE(
    DonationsPage, limitLabel, refreshLabel, newRequestGo, requestList, noRequestsGo, ownRequestItem,
    OnClickCreateMaterialRequest)

}
