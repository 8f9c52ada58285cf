// A label that brings its own texts along, for what is shown before the language is loaded or is told nowhere
// else.
//
//     <Label>
//         <SelfLocalizedText>
//             <strings key="EN" value="Loading"/>
//             <strings key="DE" value="Lädt"/>
//         </SelfLocalizedText>
//     </Label>
#pragma once

#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace Brastel {

struct SelfLocalizedTextEntry {
    std::string key;  // the name of a language
    std::string value;
};
DESCRIBE(SelfLocalizedTextEntry, key, value)

class SelfLocalizedText final : public Component {
public:
    // In the selected language, else in English, else the label stays as it is.
    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(SelfLocalizedText)
    std::vector<SelfLocalizedTextEntry> strings;
};
DESCRIBE(SelfLocalizedText, strings)

}
