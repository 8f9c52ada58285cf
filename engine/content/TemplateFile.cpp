/*
 * Parses the XML of a template with pugixml and turns byte offsets into line numbers for its
 * messages.
 */
#include "engine/content/TemplateFile.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace Brastel {

TemplateFile::TemplateFile(std::string name, ByteSpan xml) : name(std::move(name)) {
    // Comes before the parse, as a parse error already needs the line ends.
    for (size_t n = 0; n < xml.size(); ++n) {
        if (xml[n] == '\n') lineEnds.push_back(static_cast<ptrdiff_t>(n));
    }
    pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    if (!result) {
        throw FormatError(
            this->name + ":" + std::to_string(LineOf(result.offset)) + ": " + result.description());
    }
}

std::string TemplateFile::Place(pugi::xml_node element) const {
    return name + ":" + std::to_string(LineOf(element.offset_debug()));
}

int TemplateFile::LineOf(ptrdiff_t offset) const {
    return static_cast<int>(std::ranges::lower_bound(lineEnds, offset) - lineEnds.begin()) + 1;
}

}
