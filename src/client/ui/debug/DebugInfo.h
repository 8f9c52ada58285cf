// What developers watch while the program runs: frames and memory, then drawing and what the screens tell of
// themselves. Their tools switch it on (src/features/debug).
//
//     if (DebugInfo* info = DebugInfo::Shown()) info->AddGeneralInfo("Ping: " + std::to_string(latency));
//
// What is added is seen for one frame: whoever has something to tell does so in each.
#pragma once

#include <string>
#include <string_view>

#include "engine/widgets/Label.h"
#include "src/client/ui/debug/DebugUtils.h"
#include "src/shared/core/Counter.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class CharacterEntity;

DESCRIBED_ENUM(DebugInfoMode, NONE, BASIC, ALL)

class DebugInfo final : public Singleton<DebugInfo> {
public:
    // The overlay while it shows at least that much, else null. So texts are only built for somebody to read.
    static DebugInfo* Shown(DebugInfoMode least = DebugInfoMode::BASIC);

    DebugInfoMode Mode() const { return mode; }
    void Toggle();  // to the next mode, and from the last one off
    void ResetCounters() { frameMillis.Reset(); }

    void AddGeneralInfo(std::string_view text);   // in the first line
    void AddDetailedInfo(std::string_view text);  // a line in mode ALL
    void AddDetailedInfo(const CharacterEntity& character);
    void AddDebugInfo(std::string_view text);  // a line in every mode; the last one stays

    void Update() override;
    void LateUpdate() override;

private:
    DESCRIBED_PRIVATELY(DebugInfo)
    friend void DebugUtils::DrawArrow(Vector2, Vector2, Color, float, float);
    void WriteGeneral();
    void WriteDetailed();

    Ref<Object> backgroundGo;
    Ref<Label> generalLabel, detailedLabel, debugLabel;
    Ref<DebugLines> lines;

    DebugInfoMode mode{};
    std::string general, detailed, debug;  // what others have added in this frame
    std::string text;
    Counter frameMillis{128};
};
DESCRIBE(DebugInfo, backgroundGo, generalLabel, detailedLabel, debugLabel, lines)

}
