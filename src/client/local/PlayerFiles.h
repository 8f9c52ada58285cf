// The files on this device belong to one player, whom LocalData::userId names: medals that weren't sent yet,
// levels, replays, and what they have already seen. Who signs in next doesn't get them. They are put away in
// a folder of that player, and are back when the player is.
//
//     data/levels/local …                 whose turn it is
//     data/players/USER/levels/local …    of somebody who has left
#pragma once

#include <string>

namespace Brastel::PlayerFiles {

// At each sign-in: brings the player's own files, and puts away those of somebody else. What nobody owns yet
// goes to the first one. Settings of the device stay. Every server has accounts of its own: whoever only
// plays on another one keeps levels and replays.
//
// Throws what the disk refuses. Nothing is lost then, and the same call goes on where this one ended; before
// that the player must not play.
void GiveTo(const std::string& userId, const std::string& server);

// Leaves empty files that nobody owns.
void Delete();

}
