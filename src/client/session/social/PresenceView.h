// Tells on a player's row what that player is doing now: "In a race", "Offline for 2h", in the colour of the
// state. It follows the presences of friends and club mates that the session knows.
#pragma once

#include <string>

#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"

namespace Brastel {

class PresenceView final : public Component {
public:
    // Of a player whose presence isn't known the text is empty, or hidden altogether.
    void Initialize(const std::string& userId, bool hideIfMissing);
    void UpdateUI();
    void Clear();

    void OnEnable() override;

private:
    DESCRIBED_PRIVATELY(PresenceView)
    Routine Refresh();

    // Each may be missing.
    Ref<Label> presenceLabel;
    Ref<StyledBox> presenceDot;
    Ref<FadeGroup> portrait;  // pale while the player is offline

    std::string userId;
    bool hideIfMissing = false;
    RoutineHandle refreshing;
};
DESCRIBE(PresenceView, presenceLabel, presenceDot, portrait)

}
