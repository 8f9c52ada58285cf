/*
 * Turns JSON text into a tree of `Json` values and back, and gives checked access to what the tree
 * holds. `Json::Parse` first mends text that the parser would refuse over broken characters, then
 * has nlohmann's SAX parser call `TreeBuilder`, which puts each value straight into its final
 * place. `Writer` walks a finished tree recursively and appends to one string. The accessors read
 * the variant inside `Json`; where the kind doesn't fit they end in `RefuseKind`, so a caller gets
 * a `JsonError` instead of a default value. Members sit in a vector in the order they came, so
 * looking one up is a linear search.
 */
#include "engine/data/Json.h"

#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/base/Unicode.h"

namespace Brastel {

namespace {

// Counts the containers open at once: 128 are accepted and the 129th is refused. `Writer::Write`
// and the destruction of a tree recurse once per level, so this also bounds their use of the stack
// for parsed trees.
constexpr size_t DEEPEST = 128;

// Builds the tree while the parser reads.
class TreeBuilder : public nlohmann::json_sax<nlohmann::json> {
public:
    // The first value goes to the root through `next`, because `open` is still empty then and
    // `Place` couldn't ask it for a list.
    explicit TreeBuilder(Json& root) : next(&root) {}

    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(number_integer_t value) override { return Put(value); }
    // The tree holds whole numbers as int64_t only. 9223372036854775808, one above the largest,
    // therefore becomes a double and may lose its last digits; stored as an integer it would turn
    // negative.
    bool number_unsigned(number_unsigned_t value) override {
        return value <= uint64_t(INT64_MAX) ? Put(value) : Put(double(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return Put(value); }
    bool string(string_t& value) override { return Put(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(Json::Record()); }
    bool start_array(size_t) override { return Open(Json::List()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    // The member is added with a null value and `next` points into the vector. The pointer holds
    // because the parser delivers this member's value before the next key of the same record. A
    // repeated name adds a second member, and `Find` then returns the first.
    bool key(string_t& name) override {
        Json::Members& members = open.back()->GetMembers();
        members.push_back({std::move(name), {}});
        next = &members.back().value;
        return true;
    }
    // Throwing here is what lets `Parse` ignore the result of `sax_parse`: a half-built tree never
    // gets out. The library starts its messages with an identifier in square brackets, which is
    // cut off.
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override {
        std::string_view message = error.what();
        throw JsonError("the text is not valid JSON: " + std::string(message.substr(message.find("] ") + 2)));
    }

private:
    // Taking `next` also clears it, so one key receives exactly one value. Without a pending key
    // the innermost container must be a list, which grows by one element.
    Json& Place() {
        if (next) return *std::exchange(next, nullptr);
        return open.back()->GetElements().emplace_back();
    }
    bool Put(Json value) {
        Place() = std::move(value);
        return true;
    }
    // The address kept in `open` is that of the slot inside the parent. It stays valid while this
    // container is open, since the parent gets no further element or member until `Close`.
    bool Open(Json container) {
        if (open.size() == DEEPEST) throw JsonError("the text nests too deeply");
        Json& place = Place();
        place = std::move(container);
        open.push_back(&place);
        return true;
    }
    bool Close() {
        open.pop_back();
        return true;
    }

    std::vector<Json*> open;  // the containers around the current place; they grow only at their ends
    Json* next;               // where the next value goes, unless it is the next element of a list
};

// Tells whether the text begins with an escape from one half of the surrogates: third digit 8 to b
// for the first half of a pair, c to f for the second. Setting bit 0x20 lowers letters and leaves
// the digits 8 and 9 as they are.
bool IsHalfPair(std::string_view escape, char first, char last) {
    return escape.size() >= 6 && escape.starts_with("\\u") && (escape[2] | 0x20) == 'd' &&
           (escape[3] | 0x20) >= first && (escape[3] | 0x20) <= last;
}

// Other programs cut texts in the middle of a character and write its half as an escape. Such halves become
// replacement characters; they are no reason to refuse an answer.
std::string WithoutHalfPairs(std::string text) {
    for (size_t n = text.find('\\'); n != std::string::npos && n + 1 < text.size(); n = text.find('\\', n)) {
        std::string_view rest = std::string_view(text).substr(n);
        bool high = IsHalfPair(rest, '8', 'b'), low = IsHalfPair(rest, 'c', 'f');
        // `high` guarantees at least six characters, so `substr(6)` can't throw. A complete pair
        // is skipped as twelve characters and stays as it was.
        if (high && IsHalfPair(rest.substr(6), 'c', 'f')) {
            n += 12;
        } else if (high || low) {
            // Six characters replace six, so the rest of the text doesn't move.
            text.replace(n, 6, "\\ufffd");
            n += 6;
        } else {
            n += 2;
        }
    }
    return text;
}

// A quick test that spares most texts the copy and the repair. It may say no to a good text, such
// as one with a complete pair; `Parse` then finds that the repair changed nothing.
bool IsPlain(std::string_view text) {
    return text.find("\\ud") == std::string_view::npos && text.find("\\uD") == std::string_view::npos &&
           Unicode::IsValid(text);
}

// Appends to `text` as it goes down the tree; one writer serves one call of `ToString`.
class Writer {
public:
    explicit Writer(bool indented) : indented(indented) {}

    void Write(const Json& json) {
        switch (json.GetKind()) {
            case Json::Kind::NONE:
                text += "null";
                break;
            case Json::Kind::BOOL:
                text += json.ToBool() ? "true" : "false";
                break;
            case Json::Kind::INTEGER:
                text += std::to_string(json.ToInt64());
                break;
            // A float is kept apart from a double so that its shortest form is sought among
            // floats: 0.1f gives 0.1, while the same number widened to a double would give
            // 0.10000000149011612.
            case Json::Kind::FLOAT:
                WriteReal(json.ToFloat());
                break;
            case Json::Kind::DOUBLE:
                WriteReal(json.ToDouble());
                break;
            case Json::Kind::TEXT:
                WriteText(json.ToText());
                break;
            case Json::Kind::LIST:
                WriteAll('[', json.GetElements(), ']', [this](const Json& element) { Write(element); });
                break;
            case Json::Kind::RECORD:
                WriteAll('{', json.GetMembers(), '}', [this](const Json::Member& member) {
                    WriteText(member.name);
                    text += indented ? ": " : ":";
                    Write(member.value);
                });
                break;
        }
    }

    std::string text;

private:
    // The depth goes up before the items and down before the closing bracket, which thus lines up
    // with the line that opened it. An empty container stays on one line, as [] or {}.
    template <class List, class WriteOne>
    void WriteAll(char first, const List& list, char last, WriteOne&& writeOne) {
        text += first;
        ++depth;
        for (const auto& item : list) {
            if (&item != list.data()) text += ',';
            BreakLine();
            writeOne(item);
        }
        --depth;
        if (!list.empty()) BreakLine();
        text += last;
    }
    void BreakLine() {
        if (indented) text.append("\n").append(depth * 2, ' ');
    }

    // The shortest form that reads back the same, always with a point or an exponent.
    template <class Real>
    void WriteReal(Real value) {
        // JSON has no literal for these, so they are written as texts, in the exact spelling that
        // `Special` reads back.
        if (!std::isfinite(value)) {
            text += std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
            return;
        }
        Real size = std::abs(value);
        // From 0.00001 up to, but not including, 1e15 a number is written without an exponent.
        // Keeping huge numbers out of the fixed form also keeps the digits within the buffer, as a
        // large double could need more than 300.
        bool plain = size == 0 || (size >= Real(1e-5) && size < Real(1e15));
        char digits[64];
        char* end = std::to_chars(
                        digits, std::end(digits), value,
                        plain ? std::chars_format::fixed : std::chars_format::scientific)
                        .ptr;
        std::string_view written(digits, end);
        text += written;
        // The shortest form of 2.0 is "2", which would be parsed as an integer; "2.0" comes back
        // as a double.
        if (plain && written.find('.') == std::string_view::npos) text += ".0";
    }

    // Copies stretches that need no escape in one piece, and breaks them only at quotes,
    // backslashes and control characters.
    void WriteText(std::string_view written) {
        text += '"';
        size_t next = 0;  // the first that isn't written yet
        for (size_t n = 0; n < written.size(); ++n) {
            const char c = written[n];
            // Without the cast, the bytes of UTF-8 characters could be negative where char is
            // signed, and would be escaped as control characters.
            if (uint8_t(c) >= 0x20 && c != '"' && c != '\\') continue;
            text.append(written, next, n - next);
            next = n + 1;
            WriteEscaped(c);
        }
        text.append(written, next);
        text += '"';
    }

    void WriteEscaped(char c) {
        switch (c) {
            case '"':
                text += "\\\"";
                break;
            case '\\':
                text += "\\\\";
                break;
            case '\n':
                text += "\\n";
                break;
            case '\r':
                text += "\\r";
                break;
            case '\t':
                text += "\\t";
                break;
            case '\b':
                text += "\\b";
                break;
            case '\f':
                text += "\\f";
                break;
            default:
                text += "\\u00";
                text += char('0' + (c >> 4));
                text += "0123456789abcdef"[c & 15];
        }
    }

    bool indented;
    size_t depth = 0;
};

// The names stand in the order of `Json::Kind`, which is also the order of the variant's
// alternatives. A new kind needs its entry in the same position.
[[noreturn]] void RefuseKind(const Json& json, const char* expected) {
    static constexpr const char* NAMES[] = {"null",     "a truth value", "a number", "a number",
                                            "a number", "a text",        "a list",   "a record"};
    throw JsonError(std::string("expected ") + expected + ", found " + NAMES[int(json.GetKind())]);
}

template <class T>
T Special(const Json& json) {
    if (json.GetKind() != Json::Kind::TEXT) RefuseKind(json, "a number");
    if (json.ToText() == "NaN") return std::numeric_limits<T>::quiet_NaN();
    if (json.ToText() == "Infinity") return std::numeric_limits<T>::infinity();
    if (json.ToText() == "-Infinity") return -std::numeric_limits<T>::infinity();
    RefuseKind(json, "a number");
}

}

Json Json::List(Elements elements) {
    Json json;
    json.value = std::move(elements);
    return json;
}

// The values are copied, since an initializer list gives only const access. Names aren't checked
// for repetition.
Json Json::Record(std::initializer_list<std::pair<std::string_view, Json>> members) {
    Json json;
    json.value = Members();
    for (const auto& [name, value] : members) json.GetMembers().push_back({std::string(name), value});
    return json;
}

bool Json::ToBool() const {
    if (const bool* found = std::get_if<bool>(&value)) return *found;
    RefuseKind(*this, "a truth value");
}

int64_t Json::ToInt64() const {
    if (const int64_t* found = std::get_if<int64_t>(&value)) return *found;
    if (GetKind() != Kind::FLOAT && GetKind() != Kind::DOUBLE) RefuseKind(*this, "a number");
    double real = ToDouble();
    if (std::trunc(real) != real || std::abs(real) >= 0x1p63) throw JsonError("expected a whole number");
    return int64_t(real);
}

// The cast wraps, so a number that doesn't fit comes back different: 3000000000 would become
// -1294967296 and is refused.
int32_t Json::ToInt32() const {
    int64_t whole = ToInt64();
    if (whole != int32_t(whole)) throw JsonError(std::to_string(whole) + " doesn't fit 32 bits");
    return int32_t(whole);
}

double Json::ToDouble() const {
    switch (GetKind()) {
        case Kind::INTEGER:
            return double(std::get<int64_t>(value));
        case Kind::FLOAT:
            return std::get<float>(value);
        case Kind::DOUBLE:
            return std::get<double>(value);
        default:
            return Special<double>(*this);
    }
}

float Json::ToFloat() const {
    switch (GetKind()) {
        case Kind::INTEGER:
            return float(std::get<int64_t>(value));
        case Kind::FLOAT:
            return std::get<float>(value);
        case Kind::DOUBLE:
            return float(std::get<double>(value));
        default:
            return Special<float>(*this);
    }
}

const std::string& Json::ToText() const {
    if (const std::string* found = std::get_if<std::string>(&value)) return *found;
    RefuseKind(*this, "a text");
}

const Json::Elements& Json::GetElements() const {
    if (const Elements* found = std::get_if<Elements>(&value)) return *found;
    RefuseKind(*this, "a list");
}

const Json::Members& Json::GetMembers() const {
    if (const Members* found = std::get_if<Members>(&value)) return *found;
    RefuseKind(*this, "a record");
}

// The constness is added only to share the checks above; the object itself isn't const here, so
// casting it away is allowed.
Json::Elements& Json::GetElements() { return const_cast<Elements&>(std::as_const(*this).GetElements()); }
Json::Members& Json::GetMembers() { return const_cast<Members&>(std::as_const(*this).GetMembers()); }

const Json* Json::Find(std::string_view name) const {
    const Members* members = std::get_if<Members>(&value);
    if (!members) return nullptr;
    auto found = std::ranges::find(*members, name, &Member::name);
    return found == members->end() ? nullptr : &found->value;
}

const Json& Json::operator[](std::string_view name) const {
    // Called only for its check: something that isn't a record is reported as such, and not as a
    // record without this member.
    GetMembers();
    if (const Json* found = Find(name)) return *found;
    throw JsonError("the member is missing", std::string(name));
}

// The returned reference points into the vector of members, so it lasts only until a member is
// added or removed.
Json& Json::Set(std::string_view name, Json newValue) {
    Members& members = GetMembers();
    auto found = std::ranges::find(members, name, &Member::name);
    if (found == members.end()) {
        members.push_back({std::string(name), std::move(newValue)});
        return members.back().value;
    }
    found->value = std::move(newValue);
    return found->value;
}

// Removes every member of that name, where `Find` and `Set` stop at the first. Throws when this
// isn't a record.
bool Json::Remove(std::string_view name) {
    return std::erase_if(GetMembers(), [&](const Member& member) { return member.name == name; }) > 0;
}

Json Json::Parse(std::string_view text) {
    if (!IsPlain(text)) {
        std::string repaired = WithoutHalfPairs(Unicode::Repaired(std::string(text)));
        // The comparison ends the recursion: a text with a complete pair never counts as plain,
        // but once the repair leaves it unchanged it goes on to the parser.
        if (repaired != text) return Parse(repaired);
    }
    Json root;
    TreeBuilder builder(root);
    nlohmann::json::sax_parse(text, &builder);
    return root;
}

std::string Json::ToString(bool indented) const {
    Writer writer(indented);
    writer.Write(*this);
    // A member of a local object isn't moved on return by itself, so without the move the whole
    // text would be copied.
    return std::move(writer.text);
}

}
