/*
 * Splits the text at semicolons and reads each part as one path, replacing `value` only after
 * every part has been read.
 */
#include "engine/geometry/Path.h"

#include "engine/object/FieldText.h"

namespace Brastel {

bool ParseField(std::string_view text, Paths& value) {
    Paths read;
    while (!text.empty()) {
        size_t end = text.find(';');
        Path path;
        if (!ParseField(text.substr(0, end), path)) return false;
        read.push_back(std::move(path));
        // A semicolon at the end adds no empty path.
        text = end == text.npos ? std::string_view() : text.substr(end + 1);
    }
    value = std::move(read);
    return true;
}

}
