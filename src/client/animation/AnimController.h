// Plays the named animations of an element: "Open", "Close", "Show".
//
//     <Surface id="window" component="AnimController">
//         <Object id="animationContainer">
//             <Object id="Open" component="AnimGroup"> ... </Object>
//             <Object id="Close" component="AnimGroup"> ... </Object>
//         </Object>
//     </Surface>
//
//     animController->PlayAnimation("Close", true, [] { ... });
//
// It counts real time, also that of a long frame or a pause of the program.
#pragma once

#include <functional>
#include <string>

#include "engine/data/OrderedMap.h"
#include "src/client/animation/AnimGroup.h"

namespace Brastel {

class AnimController final : public Component {
public:
    // Shows the object and plays from the start state. At the end the object is hidden, if that is wished,
    // and then the callback runs. It never runs when the play is cut short: by another one, a jump, Stop, or
    // because the object was hidden; nor when the parent is hidden, where only the end state is taken.
    void PlayAnimation(
        const std::string& name, bool disableOnFinish = false, std::function<void()> callback = nullptr);

    // Show the object in the first or last state of the animation, without playing.
    void SetAnimationInitialState(const std::string& name) { Jump(name, 0); }
    void SetAnimationFinalState(const std::string& name) { Jump(name, 1); }

    void Stop();  // where it stands

    bool IsPlaying() const { return isPlaying; }
    const std::string& LastAnimation() const { return lastAnimation; }  // played or jumped to

    void InitializeIfNecessary();
    const OrderedMap<std::string, Ref<AnimGroup>>& Animations();

    void OnDisable() override;

private:
    DESCRIBED_PRIVATELY(AnimController)
    AnimGroup* Find(const std::string& name);  // null: the log says so
    void Jump(const std::string& name, float progress);
    Routine Play(Ref<AnimGroup> group, std::function<void()> callback);

    Ref<Object> animationContainer;  // the groups are somewhere in it; by default in the own object
    bool useTimeScale = false;       // slower and faster with the game

    OrderedMap<std::string, Ref<AnimGroup>> animations;
    bool initialized = false;
    bool isPlaying = false, disableOnFinish = false;
    std::string lastAnimation;
};
DESCRIBE(AnimController, animationContainer, useTimeScale)

}
