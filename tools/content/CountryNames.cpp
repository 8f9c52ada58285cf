/*
 * Writes one JSON file of region names for each language, taken from ICU, and an index.xml that
 * gives each file its address. BuildCountryNames collects the names through NamesIn and passes
 * every text to WriteIfChanged, so a second run with the same result touches no file.
 */
#include "tools/content/CountryNames.h"

#include <unicode/locdspnm.h>
#include <unicode/region.h>

#include <memory>
#include <nlohmann/json.hpp>

#include "engine/base/Error.h"
#include "engine/files/Files.h"

namespace Brastel {

namespace {

using OrderedJson = nlohmann::ordered_json;

OrderedJson NamesIn(const char* language) {
    // createInstance hands over ownership, hence the unique_ptr. The 2 is the length of the
    // contexts array and has to grow with it.
    const auto namesOfLength = [&](UDisplayContext length) {
        UDisplayContext contexts[] = {length, UDISPCTX_CAPITALIZATION_FOR_UI_LIST_OR_MENU};
        return std::unique_ptr<icu::LocaleDisplayNames>(
            icu::LocaleDisplayNames::createInstance(icu::Locale(language), contexts, 2));
    };
    const auto full = namesOfLength(UDISPCTX_LENGTH_FULL), brief = namesOfLength(UDISPCTX_LENGTH_SHORT);
    const auto name = [](const icu::LocaleDisplayNames& names, const char* code) {
        icu::UnicodeString text;
        std::string result;
        return names.regionDisplayName(code, text).toUTF8String(result);
    };

    // The ordered JSON keeps the codes in the order in which they were added, territories before
    // groupings.
    OrderedJson territories;
    for (URegionType type : {URGN_TERRITORY, URGN_GROUPING}) {  // the European Union is a grouping
        UErrorCode error = U_ZERO_ERROR;
        const std::unique_ptr<icu::StringEnumeration> codes(icu::Region::getAvailable(type, error));
        if (U_FAILURE(error)) throw MissingValueError("ICU has no list of countries");
        while (const char* code = codes->next(nullptr, error)) {
            const std::string fullName = name(*full, code), shortName = name(*brief, code);
            territories[code] = fullName;
            // Written only where it differs, so a reader has to fall back to the plain code when
            // there is no short name.
            if (shortName != fullName) territories[std::string(code) + "-alt-short"] = shortName;
        }
    }
    return territories;
}

// An unchanged file keeps its time of modification.
void WriteIfChanged(const std::string& path, const std::string& text) {
    if (!Files::Exists(path) || Files::ReadText(path) != text) Files::Write(path, text);
}

}

void BuildCountryNames(const std::vector<std::string>& languages, const std::string& outputFolder) {
    Files::MakeFolder(outputFolder);
    std::string index = "<Content>\n";
    for (const std::string& language : languages) {
        OrderedJson document;
        document["main"][language]["localeDisplayNames"]["territories"] = NamesIn(language.c_str());
        WriteIfChanged(outputFolder + "/" + language + ".json", document.dump(1));
        // The language goes into the XML and the file name as it is, so it must be a plain code
        // such as "fr".
        index += "  <File kind=\"text\" address=\"CountryNames/" + language + "\" file=\"" + language +
                 ".json\"/>\n";
    }
    WriteIfChanged(outputFolder + "/index.xml", index + "</Content>\n");
}

}
