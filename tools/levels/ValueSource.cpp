/*
 * Turns the text of one value into a value of a script, guided by the categories that its place
 * accepts. The first letter decides on variables, texts, vectors, lists and colours, a closing
 * bracket at the end on operations; what remains is tried as true or false, as a number and at
 * last as a name. Operands go through ReadValue again, each with the categories of its own place
 * but with the same names. What can't be read ends in a FormatError.
 */
#include "tools/levels/ValueSource.h"

#include <algorithm>

#include "src/shared/level/scripts/Easing.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

namespace {

using Category = RavuValueCategory;

std::string_view Trimmed(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

// The parts between commas that stand in no bracket.
std::vector<std::string_view> Parts(std::string_view text) {
    std::vector<std::string_view> parts;
    size_t start = 0;
    int depth = 0;
    bool quoted = false;
    for (size_t n = 0; n <= text.size(); ++n) {
        // A comma is imagined behind the end, which closes the last part whatever the depth. "1,
        // (2, 3)" gives "1" and "(2, 3)", since the inner comma is met at depth 1.
        char letter = n < text.size() ? text[n] : ',';
        if (letter == '"') quoted = !quoted;
        if (quoted && n < text.size()) continue;
        if (letter == '(' || letter == '[') ++depth;
        if (letter == ')' || letter == ']') --depth;
        if (letter != ',' || (depth != 0 && n < text.size())) continue;
        parts.push_back(Trimmed(text.substr(start, n - start)));
        start = n + 1;
    }
    // Empty brackets hold no parts rather than one empty part, so "[]" is a list without objects
    // and an operation may be written with "()".
    if (parts.size() == 1 && parts[0].empty()) parts.clear();
    return parts;
}

RavuValuePtr Constant(RavuValueType type) { return Create(type); }

class Reader {
public:
    Reader(const std::vector<Category>& categories, const SourceNames& names)
        : categories(categories), names(names) {}

    RavuValuePtr Read(std::string_view text) const {
        text = Trimmed(text);
        if (text.empty()) throw FormatError("a value is missing");
        if (text.front() == '$') return Variable(text.substr(1));
        if (text.front() == '"') return Text(text.substr(1, text.size() - 2));
        // Has to come before the test for a closing bracket, which "(1, 2)" would pass as well.
        if (text.front() == '(') return Vector(text);
        if (text.front() == '[') return Objects(Parts(text.substr(1, text.size() - 2)));
        if (text.front() == '#') return RavuValue::Color(Parse<Color>(text));
        if (text.ends_with(')')) return Operation(text);
        bool truth = false;
        if (Takes(Category::BOOL) && TryParse(text, truth)) return RavuValue::Bool(truth);
        int32_t whole = 0;
        // Where both kinds of number are accepted, "3" becomes a FLOAT; it is an INT only where
        // FLOAT is not accepted.
        if (Takes(Category::INT) && !Takes(Category::FLOAT) && TryParse(text, whole))
            return RavuValue::Int(whole);
        float number = 0;
        if (Takes(Category::FLOAT) && TryParse(text, number)) return RavuValue::Float(number);
        return Name(text);
    }

private:
    bool Takes(Category category) const {
        return std::ranges::find(categories, category) != categories.end();
    }

    RavuValuePtr Text(std::string_view text) const {
        // The place decides what a quoted text means: the same words name a sound in one place and
        // are a plain string in another. If several fit, the first in this order counts.
        RavuValueType type = Takes(Category::SOUND)    ? RavuValueType::SOUND_CONSTANT
                             : Takes(Category::MUSIC)  ? RavuValueType::MUSIC_CONSTANT
                             : Takes(Category::SPRITE) ? RavuValueType::SPRITE_CONSTANT
                                                       : RavuValueType::STRING_CONSTANT;
        RavuValuePtr value = Constant(type);
        value->stringValue = std::string(text);
        return value;
    }

    RavuValuePtr Vector(std::string_view text) const {
        std::vector<std::string_view> parts = Parts(text.substr(1, text.size() - 2));
        if (parts.size() != 2) throw FormatError(std::string(text) + " needs two numbers");
        float x = 0, y = 0;
        // Two plain numbers make a constant. Anything else, such as "(1, $speed)", is read as
        // "VECTOR_VALUES(1, $speed)", whose operands may be any values that fit there.
        if (TryParse(parts[0], x) && TryParse(parts[1], y)) return RavuValue::Vector({x, y});
        return Operation("VECTOR_VALUES" + std::string(text));
    }

    RavuValuePtr Objects(const std::vector<std::string_view>& parts) const {
        std::vector<int32_t> ids;
        for (std::string_view part : parts) ids.push_back(Find(names.objects, part, "object"));
        return RavuValue::ObjectSet(std::move(ids));
    }

    RavuValuePtr Variable(std::string_view name) const {
        // The order matters: the first category that the place accepts gives the type. Where FLOAT
        // and INT both fit, it is FLOAT_VARIABLE, in keeping with how Read treats numbers.
        static constexpr std::pair<Category, RavuValueType> TYPES[] = {
            {Category::BOOL, RavuValueType::BOOL_VARIABLE},
            {Category::FLOAT, RavuValueType::FLOAT_VARIABLE},
            {Category::INT, RavuValueType::INT_VARIABLE},
            {Category::STRING, RavuValueType::STRING_VARIABLE},
            {Category::COLOR, RavuValueType::COLOR_VARIABLE},
            {Category::VECTOR, RavuValueType::VECTOR_VARIABLE},
            {Category::OBJECT_SET, RavuValueType::OBJECT_SET_VARIABLE},
            {Category::OBJECT, RavuValueType::OBJECT_VARIABLE}};
        for (auto [category, type] : TYPES) {
            if (!Takes(category)) continue;
            RavuValuePtr value = Constant(type);
            // The value refers to the variable by its id, not by its name.
            value->intValue = Find(names.variables, name, "variable");
            return value;
        }
        throw FormatError("no variable fits here");
    }

    RavuValuePtr Operation(std::string_view text) const {
        size_t bracket = text.find('(');
        RavuValueType type{};
        if (!TryParseEnum(text.substr(0, bracket), type)) {
            throw FormatError("there is no kind of value " + std::string(text.substr(0, bracket)));
        }
        RavuValuePtr value = Create(type);
        // The first bracket is the outermost, so brackets of operands stay inside the parts.
        // "FLOAT_ADD($speed, 1)" has 20 letters and its bracket at 9, which leaves the 9 letters
        // "$speed, 1".
        std::vector<std::string_view> parts = Parts(text.substr(bracket + 1, text.size() - bracket - 2));
        if (parts.empty()) return value;
        const RavuValueSpec& spec = value->GetSpec();
        // Keeps the index below within the properties. Fewer operands are allowed; the others stay
        // as Create left them.
        if (parts.size() > spec.properties.size())
            throw FormatError(std::string(text) + " has too many operands");
        for (size_t n = 0; n < parts.size(); ++n) {
            (*value->subValues)[n] = ReadValue(parts[n], spec.properties[n].categories, names);
        }
        return value;
    }

    // Of an object, a layer, a script or an enumeration.
    RavuValuePtr Name(std::string_view text) const {
        // The first category that fits decides alone: where scripts and objects are both accepted,
        // a name is looked for among the scripts, and it is an error if it isn't there.
        if (Takes(Category::EASING)) return Numbered<EasingType>(RavuValueType::EASING_CONSTANT, text);
        if (Takes(Category::TRANSITION)) {
            // The place in this list is the number that is stored, CIRCLE being 3, so the order
            // must not change and new names belong at the end.
            static constexpr std::string_view NAMES[] = {
                "FADE",      "LINEAR_LEFT",      "LINEAR_RIGHT",      "CIRCLE",
                "RECTANGLE", "VERTICAL_CURTAIN", "HORIZONTAL_CURTAIN"};
            auto found = std::ranges::find(NAMES, text);
            if (found == std::end(NAMES)) throw FormatError("there is no transition " + std::string(text));
            return WithId(RavuValueType::TRANSITION_CONSTANT, int32_t(found - NAMES));
        }
        if (Takes(Category::SCRIPT))
            return WithId(RavuValueType::SCRIPT_CONSTANT, Find(names.scripts, text, "script"));
        if (Takes(Category::LAYER))
            return WithId(RavuValueType::LAYER_CONSTANT, Find(names.layers, text, "layer"));
        if (Takes(Category::OBJECT) || Takes(Category::OBJECT_SET)) {
            // A single name stays an OBJECT_CONSTANT even where a set is wanted; only the form in
            // square brackets makes a set.
            return WithId(RavuValueType::OBJECT_CONSTANT, Find(names.objects, text, "object"));
        }
        throw FormatError("can't read the value " + std::string(text));
    }

    template <class T>
    static RavuValuePtr Numbered(RavuValueType type, std::string_view text) {
        return WithId(type, int32_t(Parse<T>(text)));
    }
    static RavuValuePtr WithId(RavuValueType type, int32_t id) {
        RavuValuePtr value = Constant(type);
        value->intValue = id;
        return value;
    }
    static int32_t Find(
        const std::map<std::string, int32_t, std::less<>>& ids, std::string_view name,
        std::string_view kind) {
        // The maps compare with std::less<>, which lets a view be looked up without making a
        // string of it.
        auto found = ids.find(name);
        if (found == ids.end())
            throw FormatError("there is no " + std::string(kind) + " " + std::string(name));
        return found->second;
    }

    // Only references: a Reader must not outlive what it was made from. ReadValue makes one for a
    // single call.
    const std::vector<Category>& categories;
    const SourceNames& names;
};

}

RavuValuePtr ReadValue(
    std::string_view text, const std::vector<RavuValueCategory>& categories, const SourceNames& names) {
    return Reader(categories, names).Read(text);
}

}
