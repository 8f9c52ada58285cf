// A field of one colour. What lies behind it shows through as far as the colour lets it.
#pragma once

#include "engine/widgets/StyledBox.h"

namespace Brastel {

class ColorView final : public Component {
public:
    void Initialize(Color color) { colorImage->SetColor(color); }

private:
    DESCRIBED_PRIVATELY(ColorView)

    Ref<StyledBox> colorImage;
};
DESCRIBE(ColorView, colorImage)

}
