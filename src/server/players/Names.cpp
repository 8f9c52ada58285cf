#include "src/server/players/Names.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

bool HasRefusedWord(const Server& server, std::string_view text) {
    const std::string lower = ToLower(text);
    return std::ranges::any_of(server.numbers["refusedWords"].GetElements(), [&](const Json& word) {
        return lower.find(word.ToText()) != std::string::npos;
    });
}

std::string Cleaned(std::string text) {
    std::erase_if(text, [](char c) { return (uint8_t(c) < ' ' && c != '\n') || c == '\x7F'; });
    return text;
}

std::string ReadChatMessage(const Call& call, const std::string& message) {
    std::string text = Cleaned(message);
    std::ranges::replace(text, '\n', ' ');  // one message doesn't fill the others' screens
    Require(!Trim(text).empty() && Unicode::Length(text) <= Constants::MAX_CHAT_MESSAGE_LENGTH);
    if (!call.server.chatLimits.Take(call.userId, call.now)) throw Refusal("INTERNAL_ERROR", 429);
    return text;
}

std::string ReadName(
    std::string_view text, int shortest, int longest, bool (*hasGoodCharacters)(std::string_view)) {
    std::string name(Trim(text));
    const int length = Unicode::Length(name);
    Require(length >= shortest && length <= longest && hasGoodCharacters(name));
    return name;
}

}
