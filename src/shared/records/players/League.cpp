/*
 * Derives the picture, number and name of a league from its id alone. ParseTier splits the id into
 * a tier word and a number and rejects what doesn't fit, and the name helpers turn a rejected id
 * into an empty text. League handles two ids without a number before parsing; GenericLeague knows
 * only numbered tiers.
 */
#include "src/shared/records/players/League.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "src/shared/texts/Localization.h"
#include "src/shared/texts/Texts.h"

namespace Brastel {

namespace {

// "gold_3"
struct Tier {
    // Word and number are set together: an empty word comes with number 0.
    std::string word;  // empty for an id that is none
    int number = 0;
};

Tier ParseTier(std::string_view id) {
    static constexpr std::array WORDS{"bronze", "silver", "gold", "diamond", "master", "grandmaster"};
    // Without a "_" this is npos and the whole id becomes the word; the number stays empty and the
    // id is rejected.
    size_t end = id.find('_');
    std::string_view word = id.substr(0, end);
    std::string_view number = end == std::string_view::npos ? "" : id.substr(end + 1);
    // The length is tested first because texts compare by character: "10" lies between "1" and "3"
    // too. So "gold_3" passes, while "gold_10", "gold_4" and "gold_" don't.
    bool isTier =
        std::ranges::find(WORDS, word) != WORDS.end() && number.size() == 1 && number >= "1" && number <= "3";
    return isTier ? Tier{std::string(word), number[0] - '0'} : Tier{};
}

// "gold_3" and "gold_1" share "league_gold". An id without "_" is used whole, which gives
// "league_professional". The id isn't checked against the known tiers.
std::string SpriteOf(std::string_view id) {
    return UiSprite("leagues", "league_" + std::string(id.substr(0, id.find('_'))));
}

// For "gold_3" the text "league_gold_x" receives "III"; repeating the letter works because numbers
// end at 3.
std::string NameOf(const Tier& tier) {
    return tier.word.empty() ? ""
                             : Localization::Get("league_" + tier.word + "_x", std::string(tier.number, 'I'));
}

std::string NameWithoutNumberOf(const Tier& tier) {
    return tier.word.empty() ? "" : Localization::Get("league_" + tier.word);
}

// These ids have no number, so ParseTier would reject them and their names would be empty.
bool IsSingle(std::string_view id) { return id == "training" || id == "professional"; }

}

std::string League::GetSprite() const { return id == "training" ? "" : SpriteOf(id); }
int League::GetNumber() const { return ParseTier(id).number; }
std::string League::GetNumberString() const {
    // An id without a number, "training" included, gives 0 repetitions and so an empty text.
    return id == "professional" ? "P" : std::string(GetNumber(), 'I');
}
std::string League::GetName() const {
    return IsSingle(id) ? Localization::Get("league_" + id) : NameOf(ParseTier(id));
}
std::string League::GetNameWithoutNumber() const {
    return IsSingle(id) ? Localization::Get("league_" + id) : NameWithoutNumberOf(ParseTier(id));
}

// No exception for "training" here, unlike in League.
std::string GenericLeague::GetSprite() const { return SpriteOf(id); }
int GenericLeague::GetNumber() const { return ParseTier(id).number; }
// Empty for an id that ParseTier rejects.
std::string GenericLeague::GetNumberString() const { return std::string(GetNumber(), 'I'); }
// Even "professional" has no name here, as only League treats it apart.
std::string GenericLeague::GetName() const { return NameOf(ParseTier(id)); }
std::string GenericLeague::GetNameWithoutNumber() const { return NameWithoutNumberOf(ParseTier(id)); }

}
