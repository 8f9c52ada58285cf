/*
 * Saws on an arm get the turn of their blade from the entity's direction; in editors the blade
 * stands still and a marker shows that direction.
 */
#include "src/client/render/entities/HazardViews.h"

#include <cmath>

namespace Brastel {

REGISTER_COMPONENT(SawEntityView)
REGISTER_COMPONENT(SpikeEntityView)

void SawEntityView::Initialize() {
    EntityView::Initialize();
    UpdateDirection();
}

void SawEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    animateRotation->SetEnabled(false);
    if (!entity->circular) return;
    UpdateDirection();
    positiveDirectionGo->SetActive(entity->direction > 0);
    negativeDirectionGo->SetActive(entity->direction < 0);
}

void SawEntityView::HideEditorInfo() {
    animateRotation->SetEnabled(true);
    if (!entity->circular) return;
    positiveDirectionGo->SetActive(false);
    negativeDirectionGo->SetActive(false);
}

// The blade turns the way in which the arm does.
void SawEntityView::UpdateDirection() {
    if (!entity->circular) return;
    float& turn = animateRotation->offset.z;
    // Replaces the sign and keeps the speed: -90 with direction 1 becomes 90, and a second call
    // changes nothing.
    turn = std::abs(turn) * float(entity->direction);
}

}
