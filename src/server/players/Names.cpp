/*
 * Checks and tidies what players write before others see it. ReadChatMessage cleans a message,
 * then checks it and counts it against the caller's limit; ReadName trims a name and leaves the
 * choice of characters to a function of the caller. Text that fails is refused, not shortened.
 */
#include "src/server/players/Names.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/data/Text.h"
#include "src/server/Call.h"
#include "src/shared/records/Constants.h"

namespace Brastel {

namespace {

// Characters that show nothing, and those that only change their neighbours.
bool IsInvisible(char32_t c) {
    // Both ends belong to a range. The space is in the first one, so a text of spaces alone shows
    // nothing.
    constexpr std::pair<char32_t, char32_t> RANGES[] = {
        {0, 0x20},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
        {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},
        {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
        {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        RANGES, [c](const auto& range) { return c >= range.first && c <= range.second; });
}

// True for an empty text, too.
bool ShowsNothing(std::string_view text) {
    while (!text.empty()) {
        if (!IsInvisible(Unicode::TakeFirst(text))) return false;
    }
    return true;
}

}

bool HasRefusedWord(const Server& server, std::string_view text) {
    const std::string lower = ToLower(text);
    return std::ranges::any_of(server.numbers["refusedWords"].GetElements(), [&](const Json& word) {
        const std::string refused = ToLower(word.ToText());
        // An empty entry would be found in every text. Others also match inside longer words.
        return !refused.empty() && lower.find(refused) != std::string::npos;
    });
}

std::string Cleaned(std::string text) {
    // Without the cast, bytes of UTF-8 above 0x7F would be negative where char is signed, and
    // would be erased as control characters.
    std::erase_if(text, [](char c) { return (uint8_t(c) < ' ' && c != '\n') || c == '\x7F'; });
    return text;
}

std::string ReadChatMessage(const Call& call, const std::string& message) {
    std::string text = Cleaned(message);
    std::ranges::replace(text, '\n', ' ');  // one message doesn't fill the others' screens
    Require(!ShowsNothing(text) && Unicode::Length(text) <= Constants::MAX_CHAT_MESSAGE_LENGTH);
    // Comes last, so that a message refused above uses up none of the limit.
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
