// A parsed template file. Only the content room includes this.
#pragma once

#include <pugixml.hpp>

#include "engine/files/Bytes.h"

namespace Brastel {

class TemplateFile {
public:
    // `name` is what problems call the file. Throws FormatError for what isn't XML.
    TemplateFile(std::string name, ByteSpan xml);

    const std::string& Name() const { return name; }
    pugi::xml_node Root() const { return document.document_element(); }
    // "views/shop.xml:12", for a message about an element.
    std::string Place(pugi::xml_node element) const;

private:
    int LineOf(ptrdiff_t offset) const;

    std::string name;
    pugi::xml_document document;
    std::vector<ptrdiff_t> lineEnds;
};

}
