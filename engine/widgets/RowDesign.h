// Puts one row into a list that comes from a template: <ScrollList row="rows/friend"/>. The list's pool finds
// it there and copies it for more records.
#pragma once

#include "engine/content/Template.h"
#include "engine/object/Object.h"

namespace Brastel {

class RowDesign final : public Component {
public:
    void OnCopied() override;

private:
    DESCRIBED_PRIVATELY(RowDesign)

    std::shared_ptr<Template> row;
    bool isPlaced = false;  // copies of a list bring theirs
};
DESCRIBE(RowDesign, row, isPlaced)

}
