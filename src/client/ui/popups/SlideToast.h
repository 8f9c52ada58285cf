// One note that slides in place, such as a change of the leader; a few more may wait.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"

namespace Brastel {

struct SlideToastData {
    std::string text;
    std::function<void()> callback;  // runs when the note appears
};

class SlideToast final : public Component {
public:
    static constexpr size_t MAX_NOTES = 3;  // with the one that is seen; the oldest that waits gives way

    void Show(SlideToastData data);
    void Hide();  // at once, with all that wait

private:
    DESCRIBED_PRIVATELY(SlideToast)
    void ShowNext();

    Ref<AnimController> animController;  // "Show" brings the note and takes it away
    Ref<Label> label;

    std::vector<SlideToastData> queue;  // the first is seen
};
DESCRIBE(SlideToast, animController, label)

}
