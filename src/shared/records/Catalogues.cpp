/*
 * Fills the catalogues from JSON texts and decides which ones a caller gets. A table links each
 * address to the function that reads its text into one member of Catalogues, so Addresses and Read
 * share one list. GetCatalogues gives those set for the running thread by CataloguesInUse, or else
 * the common ones that SetCatalogues replaces.
 */
#include "src/shared/records/Catalogues.h"

#include "engine/data/JsonBinding.h"
#include "src/shared/core/Find.h"

namespace Brastel {

namespace {

// Most keep their entries in one list.
template <auto member>
void ReadAll(const Json& document, Catalogues& catalogues) {
    FromJson(document["all"], catalogues.*member = {});
}

// Things that differ in rarity keep a list for each.
template <auto member>
void ReadByRarity(const Json& document, Catalogues& catalogues) {
    (catalogues.*member).clear();
    // The list is emptied once, before the loop, as each rarity adds to what is there. The order
    // here is the order of the list.
    for (Rarity rarity : {Rarity::COMMON, Rarity::RARE, Rarity::EPIC}) {
        FromJson(document[EnumName(rarity)], catalogues.*member);
    }
}

template <auto member>
void ReadWhole(const Json& document, Catalogues& catalogues) {
    FromJson(document, catalogues.*member = {});
}

// After the last one they begin again with the first.
void ReadPasses(const Json& document, Catalogues& catalogues) {
    constexpr int SEASONS = 100;  // 15 years
    OrderedMap<int, Pass>& passes = catalogues.passes = {};
    FromJson(document, passes);
    std::vector<Pass> made;
    for (const auto& [season, pass] : passes) made.push_back(pass);
    // Without a single pass the loop below does not run at all, which also keeps it from dividing
    // by a size of zero.
    const int last = made.empty() ? SEASONS : made.back().season;
    for (int season = last + 1; season <= SEASONS; ++season) {
        // If 12 passes end with season 12, season 13 repeats the first of them and season 25 does
        // so again. The copy still carries its old season, which has to be overwritten.
        Pass pass = made[size_t(season - last - 1) % made.size()];
        pass.season = season;
        passes.Set(season, std::move(pass));
    }
}

// A new catalogue needs an entry here; without one its address is neither listed nor read.
const OrderedMap<std::string, void (*)(const Json&, Catalogues&)> READERS{
    {"data/levels", ReadWhole<&Catalogues::levels>},
    {"data/blueprints", ReadByRarity<&Catalogues::blueprints>},
    {"data/materials", ReadByRarity<&Catalogues::materials>},
    {"data/playerIcons", ReadAll<&Catalogues::playerIcons>},
    {"data/skins", ReadByRarity<&Catalogues::skins>},
    {"data/gliderSkins", ReadAll<&Catalogues::gliderSkins>},
    {"data/hookSkins", ReadAll<&Catalogues::hookSkins>},
    {"data/trophyRoad", ReadWhole<&Catalogues::trophyRoad>},
    {"data/passes", ReadPasses},
    {"data/clubIcons", ReadAll<&Catalogues::clubIcons>},
    {"data/scienceUpgrades", ReadAll<&Catalogues::scienceUpgrades>},
    {"data/profileBackgrounds", ReadAll<&Catalogues::profileBackgrounds>},
    {"data/skinInteractions", ReadAll<&Catalogues::skinInteractions>}};

thread_local const Catalogues* ofThisThread = nullptr;

// Made at the first call, so it can be used while other static objects are still being set up.
Catalogues& Current() {
    static Catalogues catalogues;
    return catalogues;
}

}

std::vector<std::string> Catalogues::Addresses() {
    std::vector<std::string> addresses;
    for (const auto& [address, read] : READERS) addresses.push_back(address);
    return addresses;
}

void Catalogues::Read(std::string_view address, std::string_view text) {
    READERS.At(address)(Json::Parse(text), *this);
}

const Blueprint* Catalogues::FindBlueprint(std::string_view id) const {
    return FindBy(blueprints, &Blueprint::id, id);
}
const Material* Catalogues::FindMaterial(std::string_view id) const {
    return FindBy(materials, &Material::id, id);
}
const Skin* Catalogues::FindSkin(std::string_view id) const { return FindBy(skins, &Skin::id, id); }
const GliderSkin* Catalogues::FindGliderSkin(std::string_view id) const {
    return FindBy(gliderSkins, &GliderSkin::id, id);
}
const HookSkin* Catalogues::FindHookSkin(std::string_view id) const {
    return FindBy(hookSkins, &HookSkin::id, id);
}

const Catalogues& GetCatalogues() { return ofThisThread ? *ofThisThread : Current(); }
// Pointers that the Find methods gave out before point into the replaced lists and must not be
// used after this.
void SetCatalogues(Catalogues catalogues) { Current() = std::move(catalogues); }

// Keeps only the address, so the catalogues must outlive this object. Nested ones have to end in
// reverse order, on the thread that made them.
CataloguesInUse::CataloguesInUse(const Catalogues& catalogues)
    : previous(std::exchange(ofThisThread, &catalogues)) {}
CataloguesInUse::~CataloguesInUse() { ofThisThread = previous; }

}
