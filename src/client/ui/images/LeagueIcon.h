// The badge of a league with its number. An unknown league hides it.
#pragma once

#include <string_view>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"

namespace Brastel {

class LeagueIcon final : public Component {
public:
    void InitializeLeague(std::string_view league);  // of a player; training has no badge
    void InitializeClubLeague(int32_t leagueNum);
    void InitializeCompetitiveLeague(int32_t leagueNum);

    // "2"; Roman ones are nothing but bars in this type.
    template <class T>
    static std::string NumberOf(const T& league) {
        return league.GetNumber() > 0 ? std::to_string(league.GetNumber()) : league.GetNumberString();
    }

private:
    DESCRIBED_PRIVATELY(LeagueIcon)
    template <class T>
    void Show(const T* league);

    Ref<Image> icon;
    Ref<StyledBox> plate;  // under the number, in the colour of the league
    Ref<Label> numberLabel;
};
DESCRIBE(LeagueIcon, icon, plate, numberLabel)

}
