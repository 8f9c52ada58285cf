// The badge of a league with its number. An unknown league hides it.
#pragma once

#include <string_view>

#include "engine/widgets/Image.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class LeagueIcon final : public Component {
public:
    void InitializeLeague(std::string_view league);  // of a player; training has no badge
    void InitializeClubLeague(int32_t leagueNum);
    void InitializeCompetitiveLeague(int32_t leagueNum);

private:
    DESCRIBED_PRIVATELY(LeagueIcon)
    template <class T>
    void Show(const T* league);

    Ref<Image> icon;
    Ref<Label> numberLabel;
};
DESCRIBE(LeagueIcon, icon, numberLabel)

}
