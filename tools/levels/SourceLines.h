// A text as a tree of lines: what is indented further belongs to the line above it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Error.h"

namespace Brastel {

// Cuts a text into lines and makes a tree of them by their indentation; a single line can then be
// cut into words. ReadLines first lists the lines with their indents and numbers, then a recursive
// reader goes through that list with one shared position, each call taking the lines of one
// indent. Rows of maps are kept unparsed in raw. What is found are views into the given text,
// which therefore has to outlive the result.
struct SourceLine {
    std::string_view text;  // without its indentation
    int number = 0;
    std::vector<SourceLine> below;
    std::vector<std::string_view> raw;  // the lines below as they stand, four blanks taken off
};

// Words, parted by blanks. What stands in quotes, brackets or behind a "=" stays together.
inline std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    size_t start = std::string_view::npos;
    int depth = 0;
    bool quoted = false;
    for (size_t n = 0; n <= text.size(); ++n) {
        // A blank is imagined behind the end, so that the last word is stored too. "MOVE
        // position=(12, 9)" gives "MOVE" and "position=(12, 9)": the second blank is met at depth
        // 1 and parts nothing.
        char letter = n < text.size() ? text[n] : ' ';
        bool isBlank = letter == ' ' && depth == 0 && !quoted;
        if (isBlank && start != std::string_view::npos) {
            words.push_back(text.substr(start, n - start));
            start = std::string_view::npos;
        }
        if (isBlank) continue;
        if (start == std::string_view::npos) start = n;
        if (letter == '"') quoted = !quoted;
        if (quoted) continue;
        if (letter == '(' || letter == '[') ++depth;
        if (letter == ')' || letter == ']') --depth;
    }
    return words;
}

inline std::vector<SourceLine> ReadLines(std::string_view text) {
    struct Line {
        std::string_view text;
        size_t indent;
        int number;
    };
    std::vector<Line> lines;
    int number = 0;
    while (!text.empty()) {
        size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        while (line.ends_with(' ') || line.ends_with('\r')) line.remove_suffix(1);
        // With the blanks at its end gone, only an empty line has an indent as long as itself; the
        // reader knows empty lines by that.
        size_t indent = std::min(line.find_first_not_of(' '), line.size());
        lines.push_back({line, indent, ++number});
    }
    auto read = [&](auto& self, size_t& at, size_t indent) -> std::vector<SourceLine> {
        std::vector<SourceLine> found;
        while (at < lines.size()) {
            const Line& line = lines[at];
            if (line.indent == line.text.size()) {
                ++at;
                continue;
            }
            if (line.indent < indent) break;
            // After lines at 0 and 4, one at 2 ends the inner call and is then too deep for the
            // outer one.
            if (line.indent > indent)
                throw FormatError(std::to_string(line.number) + ": is indented too far");
            SourceLine& made = found.emplace_back();
            made.text = line.text.substr(indent);
            made.number = line.number;
            ++at;
            std::string_view first = made.text.substr(0, made.text.find(' '));
            bool isMap = first == "map" || first == "behind" || first == "front" || first == "under";
            if (isMap) {
                // Rows are taken here, before remarks are looked for, because a row may begin with
                // "#". Empty rows between others keep their place.
                for (; at < lines.size() && (lines[at].indent > indent || lines[at].text.empty()); ++at) {
                    made.raw.push_back(lines[at].text.size() > 4 ? lines[at].text.substr(4) : "");
                }
                while (!made.raw.empty() && made.raw.back().empty()) made.raw.pop_back();
            } else if (made.text.front() == '#') {
                found.pop_back();  // a remark
            } else {
                // Blank lines may stand before the first deeper line. The indent of that line is
                // what its siblings must have.
                size_t next = at;
                while (next < lines.size() && lines[next].indent == lines[next].text.size()) ++next;
                if (next < lines.size() && lines[next].indent > indent) {
                    at = next;
                    made.below = self(self, at, lines[next].indent);
                }
            }
        }
        return found;
    };
    size_t at = 0;
    return read(read, at, 0);
}

}
