// The medal of a level; the two highest glitter.
#pragma once

#include "engine/widgets/Image.h"
#include "src/shared/level/MedalType.h"

namespace Brastel {

class MedalIcon final : public Component {
public:
    void Initialize(MedalType medalType);  // nothing is seen of NONE

private:
    DESCRIBED_PRIVATELY(MedalIcon)

    Ref<Image> medalImage;
    Ref<Object> authorMedalParticlesGo, championMedalParticlesGo;
};
DESCRIBE(MedalIcon, medalImage, authorMedalParticlesGo, championMedalParticlesGo)

}
