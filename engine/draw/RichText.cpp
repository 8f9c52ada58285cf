/*
 * Splits a text with tags into plain letters and spans that say how they look. ParseTags copies
 * everything up to a "<" and offers what stands between the brackets to Parser::Take; what Take
 * refuses stays as letters. The parser keeps the open colours and sizes on two stacks, and Begin
 * starts a span at the current end of the text with the top of both.
 */
#include "engine/draw/RichText.h"

#include <charconv>

#include "engine/draw/TextSprite.h"
#include "engine/object/FieldText.h"

namespace Brastel {

namespace {

constexpr std::string_view OBJECT_CHARACTER = "\uFFFC";

// Takes `name=value` or `name="value"` off the front; false when the text begins otherwise.
bool TakeAttribute(std::string_view& text, std::string_view& name, std::string_view& value) {
    size_t equals = text.find('=');
    if (equals == std::string_view::npos) return false;
    name = text.substr(0, equals);
    text.remove_prefix(equals + 1);
    bool quoted = text.starts_with('"');
    if (quoted) text.remove_prefix(1);
    size_t end = text.find(quoted ? '"' : ' ');
    if (quoted && end == std::string_view::npos) return false;
    value = text.substr(0, end);
    // From name="coin" tint=1 this leaves tint=1 for the next call: the closing quote goes with
    // the value, the spaces after it here.
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
    while (text.starts_with(' ')) text.remove_prefix(1);
    return true;
}

class Parser {
public:
    explicit Parser(RichText& result) : result(result) {
        result.text.clear();
        // Begin looks at the last span, so there has to be one from the start.
        result.spans.assign(1, {});
        // The stacks are shared by all parsers, so only one may be at work at a time. Tags that
        // the text before left open are still in them.
        colors.clear();
        scales.clear();
    }

    // Acts on what stands between "<" and ">"; false when that isn't a tag.
    bool Take(std::string_view tag) {
        if (tag == "br") {
            result.text += '\n';
            return true;
        }
        if (tag == "/color") return Close(colors);
        if (tag == "/size") return Close(scales);
        std::string_view name, value;
        if (tag.starts_with("sprite ")) {
            tag.remove_prefix(7);
            return TakeSprite(tag);
        }
        // A colour or size with anything behind its value is no tag.
        if (!TakeAttribute(tag, name, value) || !tag.empty()) return false;
        if (name == "color") {
            Color color;
            if (!value.starts_with('#') || !ParseField(value, color)) return false;
            colors.push_back(color);
        } else if (name == "size") {
            float percent = 0;
            auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), percent);
            if (error != std::errc() || std::string_view(end, value.data() + value.size()) != "%")
                return false;
            // from_chars also reads "nan", which fails every comparison; asked this way round, the
            // test refuses it too.
            if (!(percent > 0 && percent <= LARGEST_PERCENTAGE)) return false;
            // Sizes don't multiply: 50% inside of 200% is 0.5, and closing it brings back 2.
            scales.push_back(percent / 100);
        } else {
            return false;
        }
        Begin();
        return true;
    }

private:
    static constexpr float LARGEST_PERCENTAGE = 1000;

    template <class T>
    bool Close(std::vector<T>& open) {
        // A closing tag with nothing to close is refused and so stays in the text.
        if (open.empty()) return false;
        open.pop_back();
        Begin();
        return true;
    }

    bool TakeSprite(std::string_view attributes) {
        const TextSprite* sprite = nullptr;
        bool tinted = false;
        std::string_view name, value;
        while (!attributes.empty()) {
            if (!TakeAttribute(attributes, name, value)) return false;
            if (name == "name") sprite = FindTextSprite(value);
            if (name == "tint") tinted = value == "1";
        }
        // Nothing has been written up to here, so a tag with an unknown picture can still be
        // refused. Attributes with other names are passed over.
        if (!sprite) return false;
        // The reference holds only until the next Begin, which may move the spans. That second
        // Begin ends the picture's span after its one character.
        TextSpan& span = Begin();
        span.sprite = sprite;
        span.tinted = tinted;
        result.text += OBJECT_CHARACTER;
        Begin();
        return true;
    }

    TextSpan& Begin() {
        auto offset = static_cast<uint32_t>(result.text.size());
        // Tags that follow each other without a letter between them share one span, so no span but
        // the last can be empty.
        if (result.spans.back().offset != offset) result.spans.emplace_back();
        TextSpan& span = result.spans.back();
        span = {offset, scales.empty() ? 1 : scales.back(), !colors.empty(), {}, nullptr, true};
        if (span.colored) span.color = colors.back();
        return span;
    }

    RichText& result;
    // Kept from text to text, so that a label that changes every frame allocates nothing.
    static inline std::vector<Color> colors;
    static inline std::vector<float> scales;
};

}

void ParseTags(std::string_view source, RichText& result) {
    Parser parser(result);
    while (!source.empty()) {
        size_t open = std::min(source.find('<'), source.size());
        result.text += source.substr(0, open);
        source.remove_prefix(open);
        if (source.empty()) return;
        // A second "<" before any ">" means that the first one opens nothing: in "a < b" followed
        // by a tag, the first bracket is a letter and the tag still counts.
        size_t close = source.find_first_of("<>", 1);
        if (close != std::string_view::npos && source[close] == '>' &&
            parser.Take(source.substr(1, close - 1))) {
            source.remove_prefix(close + 1);
        } else {
            // Only the bracket is used up; the rest of the refused tag is copied in the next
            // round.
            result.text += '<';
            source.remove_prefix(1);
        }
    }
}

std::string EscapeTags(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        escaped += c;
        if (c == '<') escaped += "\u2060";  // invisible, and no tag begins with it
    }
    return escaped;
}

}
