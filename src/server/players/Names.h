// What players may call themselves, their clubs, lobbies and levels.
#pragma once

#include <string>
#include <string_view>

namespace Brastel {

class Server;
struct Call;

// Whether it holds a word that offends, whatever the case.
bool HasRefusedWord(const Server& server, std::string_view text);
// A text for others to read, without control characters; lines stay.
std::string Cleaned(std::string text);
// The member "text" of a call that says something in a chat. Only so many lines a second are taken.
std::string ReadChatMessage(const Call& call);
// A name without the space around it. One of a wrong length is invalid data.
std::string ReadName(const Call& call, std::string_view member, int shortest, int longest,
                     bool (*hasGoodCharacters)(std::string_view));

}
