// The levels that the player has uploaded, as a source of the level picker.
#pragma once

#include "src/client/session/levels/LevelListView.h"

namespace Brastel {

// It stands beside an EditorUploadedLevelListView, which has them.
class OwnLevelListView final : public LevelListView {
public:
    void Initialize() override;
    void UpdateUI() override;
};
DESCRIBE_DERIVED(OwnLevelListView, LevelListView)

}
