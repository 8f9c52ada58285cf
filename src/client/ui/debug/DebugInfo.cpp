/*
 * Gathers texts from others during a frame and writes them to the overlay's labels at its end. The
 * Add methods append to buffers, Update measures the frame, and LateUpdate sets the labels and
 * then empties the buffers, so a text has to be added before LateUpdate to be seen in that frame.
 * The mode decides what is gathered and written, except for the debug text, which is taken in
 * every mode.
 */
#include "src/client/ui/debug/DebugInfo.h"

#include <algorithm>

#include "engine/data/NumberText.h"
#include "engine/object/Runtime.h"
#include "engine/platform/Device.h"
#include "src/client/ui/debug/DrawStats.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(DebugInfo)

DebugInfo* DebugInfo::Shown(DebugInfoMode least) {
    DebugInfo* info = HasInstance() ? &Instance() : nullptr;
    return info && info->mode >= least ? info : nullptr;
}

void DebugInfo::Toggle() {
    // Goes NONE, BASIC, ALL and back to NONE. The step by one and the comparison in Shown both
    // rely on the order of the enum.
    mode = mode == DebugInfoMode::ALL ? DebugInfoMode::NONE : DebugInfoMode(int(mode) + 1);
    // Otherwise the average would still hold frames from before the overlay was off.
    if (mode == DebugInfoMode::NONE) ResetCounters();
    backgroundGo->SetActive(mode != DebugInfoMode::NONE);
    detailedLabel->object->SetActive(mode == DebugInfoMode::ALL);
}

void DebugInfo::AddGeneralInfo(std::string_view added) {
    if (mode != DebugInfoMode::NONE) general.append(" ").append(added);
}

void DebugInfo::AddDetailedInfo(std::string_view added) {
    if (mode == DebugInfoMode::ALL) detailed.append("\n").append(added);
}

void DebugInfo::AddDetailedInfo(const CharacterEntity& character) {
    const auto add = [this](std::string_view name, float value) {
        AddDetailedInfo(std::string(name) + FormatNumber(value, "0.00"));
    };
    add("X: ", character.pos.x);
    add("Y: ", character.pos.y);
    AddDetailedInfo("State: " + std::string(EnumName(character.logicState)));
    add("VX: ", character.velocity.x);
    add("VY: ", character.velocity.y);
    add("V: ", character.velocity.Length());
    AddDetailedInfo(character.onGround ? "Ground: True" : "Ground: False");
}

void DebugInfo::AddDebugInfo(std::string_view added) {
    // The break goes between entries only. Detailed texts start with one instead, as they follow
    // the line of draw counts.
    if (!debug.empty()) debug += "\n";
    debug += added;
}

void DebugInfo::Update() {
    if (mode != DebugInfoMode::NONE) frameMillis.Add(GetClock().unscaledDeltaTime * 1000);
}

// After all others had their say.
void DebugInfo::LateUpdate() {
    if (mode != DebugInfoMode::NONE) WriteGeneral();
    if (mode == DebugInfoMode::ALL) WriteDetailed();
    // Set only when something was added, so the last text stays on the label although the buffer
    // is emptied each frame.
    if (!debug.empty()) debugLabel->SetText(debug);
    general.clear();
    detailed.clear();
    debug.clear();
}

void DebugInfo::WriteGeneral() {
    // Milliseconds per frame: an average of 20 gives 50.0 frames a second, and one of 0 is shown
    // as 0 instead of being divided by.
    const float average = frameMillis.GetAverage();
    text = "Fps: " + FormatNumber(average > 0 ? 1000 / average : 0, "0.0");
    text += " FT: " + FormatNumber(average, "0.0") + " (" +
            FormatNumber(std::max(frameMillis.max, 0.0f), "0.0") + ")";
    text += " Mem: " + std::to_string(Device::UsedMemory() >> 20);
    text += general;
    generalLabel->SetText(text);
}

void DebugInfo::WriteDetailed() { detailedLabel->SetText(DrawStats() + detailed); }

}
