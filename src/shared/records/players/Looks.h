// Name and looks of a player. Many records keep a copy of them, under the same names.
#pragma once

namespace Brastel {

// What both records have of them.
template <class To, class From>
void CopyLooks(To& to, const From& from) {
    to.displayName = from.displayName;
    to.clubName = from.clubName;
    to.country = from.country;
    to.playerIcon = from.playerIcon;
    to.skin = from.skin;
    if constexpr (requires { to.trail = from.trail; }) {
        to.gliderSkin = from.gliderSkin;
        to.hookSkin = from.hookSkin;
        to.trail = from.trail;
        to.secondaryTrail = from.secondaryTrail;
    }
    if constexpr (requires { to.trophies = from.trophies; }) {
        to.trophies = from.trophies;
        to.league = from.league;
    }
}

}
