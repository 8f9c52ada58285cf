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
// What the caller says in a chat, in one line. Only so many a second are taken.
std::string ReadChatMessage(const Call& call, const std::string& message);
// A name without the space around it. One of a wrong length is invalid data.
std::string ReadName(
    std::string_view text, int shortest, int longest, bool (*hasGoodCharacters)(std::string_view));

}
