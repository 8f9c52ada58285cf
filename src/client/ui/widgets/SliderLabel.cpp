/*
 * Writes the slider's value as text into the label on the same object, once at the start and after
 * each change.
 */
#include "src/client/ui/widgets/SliderLabel.h"

#include "engine/data/NumberText.h"
#include "engine/widgets/Label.h"

namespace Brastel {

REGISTER_COMPONENT(SliderLabel)

void SliderLabel::OnStart() {
    if (slider) slider->onChange.Add(this, [this](float) { UpdateLabel(); });
    UpdateLabel();
}

void SliderLabel::UpdateLabel() {
    auto* label = Get<Label>();
    if (label && slider) label->SetText(NumberText(slider->Value()));
}

}
