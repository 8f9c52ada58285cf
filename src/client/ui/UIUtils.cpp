/*
 * Tells whether text is being edited and sets up text fields for numbers.
 */
#include "src/client/ui/UIUtils.h"

#include "engine/controls/Pointers.h"
#include "engine/controls/TextField.h"

namespace Brastel::UIUtils {

bool IsInputFieldFocused() { return Pointers::Current().IsEditingText(); }

// The flag changes just the keyboard: either way each field takes a single line of standard
// content.
void InitializeNumericFields(bool useDefault, const std::vector<TextField*>& inputFields) {
    for (TextField* field : inputFields) {
        field->multiLine = false;
        field->contentKind = ContentKind::STANDARD;
        field->keyboardKind = useDefault ? KeyboardKind::DEFAULT : KeyboardKind::NUMBERS_AND_PUNCTUATION;
    }
}

}
