// The banner that asks whether to accept an invitation. A bar shows how long it still waits; who doesn't
// answer has rejected it.
#pragma once

#include <functional>
#include <string>

#include "engine/controls/Slider.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/shared/core/Singleton.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class InvitationPopupController : public Singleton<InvitationPopupController> {
public:
    static constexpr float DURATION = 15;  // seconds of real time
    using Callback = std::function<void(bool accepted)>;

    // Calls back once. An invitation that was shown before is replaced, and never answered.
    virtual void Show(const std::string& text, Callback callback);
    virtual bool IsOpen() const { return isOpen; }
    void Hide();  // without an answer
    void Accept() { Answer(true); }
    void Reject() { Answer(false); }

    void OnClickAccept() { Accept(); }
    void OnClickReject() { Reject(); }

private:
    DESCRIBED_PRIVATELY(InvitationPopupController)
    void Answer(bool accepted);
    Routine CountDown();

    Ref<AnimController> animController;
    Ref<Label> label;
    Ref<Slider> timeSlider;
    std::shared_ptr<const AudioPreset> invitationAudioPreset;

    bool isOpen = false;
    Callback callback;
    RoutineHandle countdown;
};
DESCRIBE(
    InvitationPopupController, animController, label, timeSlider, invitationAudioPreset, OnClickAccept,
    OnClickReject)

}
