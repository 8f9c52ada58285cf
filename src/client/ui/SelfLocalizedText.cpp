#include "src/client/ui/SelfLocalizedText.h"

#include "engine/widgets/Label.h"
#include "src/client/local/LocalData.h"
#include "src/shared/core/Find.h"

namespace Brastel {

REGISTER_COMPONENT(SelfLocalizedText)

void SelfLocalizedText::OnEnable() {
    // The tables may not be there yet: what counts is the setting.
    const Language language = LocalData::Instance().settings.general.language;
    const auto* entry = FindBy(strings, &SelfLocalizedTextEntry::key, EnumName(language));
    if (!entry) entry = FindBy(strings, &SelfLocalizedTextEntry::key, "EN");
    if (entry) Get<Label>()->SetText(entry->value);
}

}
