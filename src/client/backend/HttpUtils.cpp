/*
 * Writes and reads the query part of an address. Both directions treat names and values alike,
 * with '+' for a space and %xx for a byte, so what GetQueryString has written ParseQuery reads
 * back.
 */
#include "src/client/backend/HttpUtils.h"

#include <charconv>

namespace Brastel::HttpUtils {

namespace {

constexpr std::string_view ESCAPED = "@&;:<>=?\"'/\\!#%+$,{}|^[]`";

// Works byte by byte, so a UTF-8 letter of two bytes becomes two %xx groups. "a&b c" becomes
// "a%26b+c".
std::string Escape(std::string_view text) {
    static constexpr char DIGITS[] = "0123456789abcdef";
    std::string escaped;
    for (char c : text) {
        const auto byte = uint8_t(c);
        if (c == ' ') {
            escaped += '+';
        } else if (byte < 32 || byte > 126 || ESCAPED.find(c) != std::string_view::npos) {
            escaped += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
        } else {
            escaped += c;
        }
    }
    return escaped;
}

// A '%' without two hexadecimal digits behind it stays as it is: "5%" and "%zz" come back
// unchanged.
std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t n = 0; n < text.size(); ++n) {
        uint8_t byte = 0;
        const char* digits = text.data() + n + 1;
        if (text[n] == '+') {
            plain += ' ';
        } else if (
            text[n] == '%' && n + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            plain += char(byte);
            n += 2;
        } else {
            plain += text[n];
        }
    }
    return plain;
}

}

std::string GetQueryString(const OrderedMap<std::string, std::string>& parameters) {
    std::string query;
    for (const auto& [name, value] : parameters) {
        query += (query.empty() ? "?" : "&") + Escape(name) + "=" + Escape(value);
    }
    return query;
}

OrderedMap<std::string, std::string> ParseQuery(std::string_view address) {
    OrderedMap<std::string, std::string> parameters;
    // The fragment goes first, else it would end up in the last value.
    address = address.substr(0, address.find('#'));
    size_t start = address.find('?');
    while (start != std::string_view::npos) {
        const size_t end = address.find('&', start + 1);
        // Behind the last pair `end` is npos; the count is then huge, substr stops at the end of
        // the text, and the loop ends.
        const std::string_view pair = address.substr(start + 1, end - start - 1);
        // Only the first '=' separates: "a=b=c" gives "a" the value "b=c".
        const size_t equals = pair.find('=');
        if (equals != std::string_view::npos) {
            parameters.Set(Unescape(pair.substr(0, equals)), Unescape(pair.substr(equals + 1)));
        }
        start = end;
    }
    return parameters;
}

}
