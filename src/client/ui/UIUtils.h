// Questions about text fields that many screens ask.
#pragma once

#include <vector>

namespace Brastel {

class TextField;

namespace UIUtils {

// The player types: keys aren't shortcuts then.
bool IsInputFieldFocused();

// Prepares fields for numbers. With useDefault phones show their usual keyboard, else the one for numbers.
void InitializeNumericFields(bool useDefault, const std::vector<TextField*>& inputFields);

}
}
