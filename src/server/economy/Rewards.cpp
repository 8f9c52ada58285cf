/*
 * Turns what a player claims into concrete items and books them in the inventory. RewardMaker
 * draws boxes, blueprints and materials into a list and leaves the inventory unchanged, while
 * things already in the list count as owned for the draws that follow. The Give that takes
 * finished items adds them through AddReward and trims the pending rewards; the other two fill a
 * RewardMaker and end in that one. Chances and box contents come from the server's numbers.
 */
#include "src/server/economy/Rewards.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/data/JsonBinding.h"
#include "src/server/Refusal.h"
#include "src/server/Server.h"
#include "src/shared/core/Find.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/economy/BoxBlueprints.h"
#include "src/shared/records/economy/Crafting.h"
#include "src/shared/records/players/UserInventory.h"

namespace Brastel {

namespace {

constexpr size_t MOST_PENDING_REWARDS = 100;

template <class T>
std::vector<std::string> IdsOf(const std::vector<T>& things, auto&& fits) {
    std::vector<std::string> ids;
    for (const T& thing : things) {
        if (fits(thing)) ids.push_back(thing.id);
    }
    return ids;
}

// Fills a reward, thing after thing: what came before counts as owned.
class RewardMaker {
public:
    // Both are kept as references, so they must outlive the maker.
    RewardMaker(const Json& numbers, const UserInventory& inventory)
        : numbers(numbers), inventory(inventory) {}

    void Add(const ClaimableReward& claimed, const std::string& chosenMaterialId) {
        using enum ClaimableRewardType;
        switch (claimed.type) {
            case BOX:
            case BIG_BOX:
            case MEGA_BOX:
            case MEGA_BOX_EPIC:
                // An amount below 1 still opens one box; the same holds for blueprints and the
                // default case.
                for (int n = 0; n < std::max(claimed.amount, 1); ++n) Open(EnumName(claimed.type));
                break;
            case BLUEPRINT_FROM_RARITY:
                for (int n = 0; n < std::max(claimed.amount, 1); ++n) AddBlueprint(claimed.subType);
                break;
            case CHOOSABLE_MATERIAL: {
                // The player must have an entry for the material. The choice comes from the
                // client, so it is checked before the amount is worked out from its rarity.
                if (!inventory.materials.Has(chosenMaterialId)) throw Refusal("CHOSEN_MATERIAL_LOCKED");
                const Material* material = GetCatalogues().FindMaterial(chosenMaterialId);
                const Rarity rarity = material ? material->rarity : Rarity::COMMON;
                Add(RewardItemType::MATERIAL, chosenMaterialId, GetChosenAmount(claimed.amount, rarity));
                break;
            }
            default: {
                // Other kinds have the same name in both enums, so the item type is found by name.
                RewardItemType type{};
                TryParseEnum(EnumName(claimed.type), type);
                Add(type, claimed.subType, std::max(claimed.amount, 1));
            }
        }
    }

    std::vector<RewardItem> items;

private:
    void Open(std::string_view kind) {
        const Json& box = numbers["boxes"]["kinds"][kind];
        const Json* last = box.Find("lastDraw");
        for (int left = box["draws"].ToInt32(); left > 0; --left) {
            // The fixed line replaces the final draw only: with 3 draws and a lastDraw, left runs
            // 3, 2, 1, and the first two are drawn by chance.
            const Json& line = last && left == 1 ? *last : Draw(box["chances"]);
            // Lines for blueprints and materials need a rarity, as it is dereferenced for them;
            // others can do without.
            const Json* rarity = line.Find("rarity");
            RewardItemType type = FromJson<RewardItemType>(line["type"]);
            if (type == RewardItemType::BLUEPRINT) {
                AddBlueprint(rarity->ToText());
                continue;
            }
            // The upper bound is exclusive, hence the 1: a line from 2 to 4 gives 2, 3 or 4.
            const int amount = Random::Int(line["from"].ToInt32(), line["to"].ToInt32() + 1);
            Add(type, type == RewardItemType::MATERIAL ? DrawMaterial(FromJson<Rarity>(*rarity)) : "",
                amount);
        }
    }

    // One that they lack; where none is left, one that is less rare, and at last coins.
    void AddBlueprint(const std::string& rarityName) {
        std::vector<std::string> missing = GetBlueprintsInBoxes(inventory, rarityName);
        // The inventory doesn't yet hold what this reward has drawn, so those blueprints are taken
        // out here.
        std::erase_if(missing, [&](const std::string& id) { return Owns(RewardItemType::BLUEPRINT, id); });
        if (!missing.empty()) {
            return Add(RewardItemType::BLUEPRINT, missing[Random::Int(0, int(missing.size()))], 1);
        }
        const std::string& instead = numbers["boxes"]["whenAllBlueprintsOwned"][rarityName].ToText();
        // The replacements in the numbers must arrive at COINS in the end, or this would go on
        // calling itself.
        if (instead != "COINS") return AddBlueprint(instead);
        Add(RewardItemType::CONVERTED_COINS, "", Constants::CONVERTED_COINS.At(RewardItemType::BLUEPRINT));
    }

    bool Owns(RewardItemType type, const std::string& id) const {
        if (std::ranges::any_of(
                items, [&](const RewardItem& item) { return item.type == type && item.subType == id; })) {
            return true;
        }
        // IsOwned belongs to ClaimableReward, so the type is carried over by name. A type without
        // a counterpart there counts as not owned.
        ClaimableReward reward{.subType = id};
        return TryParseEnum(EnumName(type), reward.type) && reward.IsOwned(inventory);
    }

    void Add(RewardItemType type, const std::string& id, int amount) {
        // A second copy of something that can be owned once becomes coins. Materials are left out,
        // as they pile up.
        if (Constants::CONVERTED_COINS.Has(type) && type != RewardItemType::MATERIAL && Owns(type, id)) {
            return Add(RewardItemType::CONVERTED_COINS, "", Constants::CONVERTED_COINS.At(type));
        }
        // The same thing drawn twice becomes one item: amounts of 3 and 5 end as 8.
        for (RewardItem& item : items) {
            if (item.type == type && item.subType == id) {
                item.amount += amount;
                return;
            }
        }
        items.push_back({type, id, amount});
    }

    static std::string DrawMaterial(Rarity rarity) {
        const std::vector<std::string> ids = IdsOf(GetCatalogues().materials, [&](const Material& material) {
            return material.boxEnabled && material.rarity == rarity;
        });
        if (ids.empty()) throw MissingValueError("no material can drop from a box");
        return ids[Random::Int(0, int(ids.size()))];
    }

    const Json& numbers;
    const UserInventory& inventory;
};

}

const Json& Draw(const Json& lines) {
    double left = Random::Float(0, 1);
    for (const Json& line : lines.GetElements()) {
        left -= line["chance"].ToDouble();
        if (left < 0) return line;
    }
    // Reached when the chances add up to less than 1, be it by rounding; the list must not be
    // empty.
    return lines.GetElements().back();
}

// A gift that names a rarity gets a random material of it, so reading the same entry twice may
// give different rewards.
ClaimableReward ReadReward(const Json& json) {
    auto reward = FromJson<ClaimableReward>(json);
    reward.id = Random::Guid();
    if (reward.amount < 1) reward.amount = 1;
    if (const Json* rarity = json.Find("rarity")) {
        const std::vector<std::string> ids = IdsOf(GetCatalogues().materials, [&](const Material& material) {
            return material.boxEnabled && material.rarity == FromJson<Rarity>(*rarity);
        });
        // With no fitting material, the subType stays as it was read.
        if (!ids.empty()) reward.subType = ids[Random::Int(0, int(ids.size()))];
    }
    return reward;
}

int ServerSession::SeasonNumber() const { return server.SeasonNumber(); }
DateTime ServerSession::Now() const { return server.clock.Now(); }

Reward Give(
    Server& server, UserInventory& inventory, ClaimableRewardType claimed, std::vector<RewardItem> items) {
    // The client takes platinum trophies that wait for the season's reset.
    if (claimed == ClaimableRewardType::PLATINUM_TROPHIES) claimed = ClaimableRewardType::COINS;
    Reward reward{.id = Random::Guid(), .claimableRewardType = claimed, .items = std::move(items)};
    ServerSession session(server);
    inventory.AddReward(reward, session);
    std::vector<Reward>& pending = inventory.pendingRewards;
    // The front one goes: of 101 rewards, 100 stay.
    if (pending.size() > MOST_PENDING_REWARDS) pending.erase(pending.begin());
    return reward;
}

Reward Give(
    Server& server, UserInventory& inventory, const ClaimableReward& claimed,
    const std::string& chosenMaterialId) {
    RewardMaker maker(server.numbers, inventory);
    maker.Add(claimed, chosenMaterialId);
    return Give(server, inventory, claimed.type, std::move(maker.items));
}

// Makes one reward out of several. They share a maker, so a blueprint from the first counts as
// owned for the second. The reward bears the type of the first, and an empty list throws.
Reward Give(Server& server, UserInventory& inventory, const std::vector<ClaimableReward>& claimed) {
    RewardMaker maker(server.numbers, inventory);
    for (const ClaimableReward& each : claimed) maker.Add(each, "");
    return Give(server, inventory, claimed.at(0).type, std::move(maker.items));
}

}
