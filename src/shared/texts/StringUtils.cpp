/*
 * Builds the small texts of the interface: timers, sizes, timestamps and names changed from one
 * spelling to another. Timers are written digit by digit into one static buffer; GetTimerString
 * copies the result for callers that keep it. The spelling functions share two helpers, PartWords
 * for finding the words and WithFirst for changing the first character, and differ in the
 * separator and in what is capitalized.
 */
#include "src/shared/texts/StringUtils.h"

#include <algorithm>

#include "engine/base/Unicode.h"
#include "engine/data/Culture.h"
#include "engine/data/DateTime.h"
#include "engine/data/NumberText.h"
#include "engine/data/Text.h"

namespace Brastel::StringUtils {

namespace {

// Collects a text in a fixed array without allocating. Add doesn't check for room; the longest
// timer, such as "1000:00:00.000", takes 14 characters and the closing zero.
class TimerText {
public:
    void Add(char character) { text[length++] = character; }
    // Only the last digit of the number is written, so callers may pass a quotient as it is: for
    // 504 this adds '4'.
    void AddDigit(int64_t digit) { Add(char('0' + digit % 10)); }
    // The tens digit where there is one, or a zero in its place when `fill` says so.
    void AddTens(int64_t number, bool fill) {
        if (number >= 10 || fill) AddDigit(number / 10);
        AddDigit(number);
    }
    std::string_view End() {
        // The zero isn't counted in the length, so the view ends before it.
        text[length] = '\0';
        return {text, size_t(length)};
    }
    void Clear() { length = 0; }

private:
    char text[64];
    int length = 0;
};

// Applies `map` to the first character and leaves the rest as it is. The character is measured by
// what TakeFirst removes from `rest`, so one of several bytes, such as "é", reaches `map` whole.
// An empty text stays empty.
template <class Map>
std::string WithFirst(std::string_view text, Map&& map) {
    std::string_view rest = text;
    if (!rest.empty()) Unicode::TakeFirst(rest);
    return map(text.substr(0, text.size() - rest.size())) + std::string(rest);
}

// With a separator before every capital that follows a small letter.
std::string PartWords(std::string_view text, char separator) {
    std::string parted;
    char last = 0;
    for (char c : text) {
        // Capitals in a row and capitals after a digit start no word: "playerName" is parted,
        // "level2Boss" becomes "level2boss".
        if (last >= 'a' && last <= 'z' && c >= 'A' && c <= 'Z') parted += separator;
        parted += c;
        last = c;
    }
    return ToLower(Trim(parted));
}

}

std::string_view GetTimerStringNoAlloc(int64_t time, TimerFormat format, bool fillZeros, bool showMillis) {
    static TimerText text;
    text.Clear();
    // Negative times show as zero; the digits below rely on it, as a negative remainder would give
    // characters before '0'.
    time = std::max<int64_t>(time, 0);
    // `millis` keeps the seconds as well, up to 59999. For 3725042 the parts are 1, 2 and 5042,
    // shown as "1:02:05.042".
    const int64_t hours = time / 3600000, minutes = time / 60000 % 60, millis = time % 60000;

    const bool showHours = hours > 0 || format == TimerFormat::ALWAYS_SHOW_HOURS;
    if (showHours) {
        if (hours >= 1000) text.AddDigit(hours / 1000);
        if (hours >= 100) text.AddDigit(hours / 100);
        // From 100 hours on the tens are filled, or 105 would lose its middle zero.
        text.AddTens(hours, fillZeros || hours >= 100);
        text.Add(':');
    }
    // Hours bring the minutes with them even when those are 0, or "1:00:05" would read as "1:05".
    const bool showMinutes = showHours || minutes > 0 || format != TimerFormat::SHOW_NON_ZERO;
    if (showMinutes) {
        text.AddTens(minutes, showHours || fillZeros);
        text.Add(':');
    }
    // Seconds are padded only behind minutes or on request: "1:05", but "5" alone.
    text.AddTens(millis / 1000, showMinutes || fillZeros);
    if (showMillis) {
        text.Add('.');
        // AddDigit drops the higher digits: 5042 gives 50, 504 and 5042, hence "042".
        for (int64_t unit : {100, 10, 1}) text.AddDigit(millis / unit);
    }
    return text.End();
}

std::string_view GetRunTimeString(int64_t time) {
    return GetTimerStringNoAlloc(time, TimerFormat::SHOW_NON_ZERO, false, true);
}

std::string GetTimerString(int64_t time, TimerFormat format, bool fillZeros, bool showMillis) {
    return std::string(GetTimerStringNoAlloc(time, format, fillZeros, showMillis));
}

std::string GetTimestampString() { return DateTime::LocalNow().Format("yyyyMMddHHmmss"); }

std::string FormatByteSize(int64_t bytes) {
    static constexpr const char* BYTE_SUFFIXES[] = {"B", "KB", "MB", "GB", "TB"};
    double size = double(bytes);
    int suffix = 0;
    // Stops at the last suffix, so larger sizes stay in TB. 1536 is divided once and becomes
    // "1.5KB".
    for (; size >= 1024 && suffix < 4; ++suffix) size /= 1024;
    return FormatNumber(size, "0.#", Culture::Current().decimalMark) + BYTE_SUFFIXES[suffix];
}

std::string ByteArrayToString(ByteSpan bytes) {
    std::string text = "{";
    for (uint8_t byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
        text += ", ";
    }
    return text + "}";
}

bool TryParse(std::string_view text, float& result) {
    std::string pointed(text);
    std::ranges::replace(pointed, ',', '.');
    // Set before parsing, so that a text that can't be read doesn't leave the caller's old value.
    result = 0;
    return TryParseNumber(pointed, result);
}

std::string Capitalize(std::string_view text) { return WithFirst(text, ToUpper); }
std::string Uncapitalize(std::string_view text) { return WithFirst(text, ToLower); }

std::string SlugToCamel(std::string_view slug, bool capitalizeFirstWord) {
    std::string camel;
    for (bool first = true; !slug.empty(); first = false) {
        // Without another underscore find returns npos, and the word reaches to the end.
        size_t end = std::min(slug.find('_'), slug.size());
        std::string word = ToLower(slug.substr(0, end));
        // An empty word counts as the first too: "_name" becomes "Name" even without
        // capitalizeFirstWord.
        camel += first && !capitalizeFirstWord ? word : Capitalize(word);
        // The last word has no underscore behind it to skip, hence the limit.
        slug.remove_prefix(std::min(end + 1, slug.size()));
    }
    return camel;
}

std::string CamelToSlug(std::string_view text) { return PartWords(text, '_'); }
// PartWords returns small letters only, so the capital has to be set afterwards.
std::string NicifyCamel(std::string_view text) { return Capitalize(PartWords(text, ' ')); }

std::string NicifySlug(std::string_view slug) {
    std::string text = ToLower(slug);
    std::ranges::replace(text, '_', ' ');
    return Capitalize(text);
}

std::string Truncate(std::string_view text, int maxLength) {
    return std::string(Unicode::Part(text, 0, maxLength));
}

}
