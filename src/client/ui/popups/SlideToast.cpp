/*
 * Shows queued notes one by one. The front note stays queued while its animation plays; the end of
 * that removes it and starts the next.
 */
#include "src/client/ui/popups/SlideToast.h"

namespace Brastel {

REGISTER_COMPONENT(SlideToast)

void SlideToast::Show(SlideToastData data) {
    if (!queue.empty() && queue.back().text == data.text) return;
    queue.push_back(std::move(data));
    // Index 0 is on the screen: A, B, C and a new D become A, C, D.
    if (queue.size() > MAX_NOTES) queue.erase(queue.begin() + 1);
    if (!animController->IsPlaying()) ShowNext();
}

void SlideToast::ShowNext() {
    // A copy, since the note's callback may call Hide, which clears the queue.
    const SlideToastData note = queue.front();
    label->SetText(note.text);
    animController->PlayAnimation("Show", true, [this] {
        if (!queue.empty()) queue.erase(queue.begin());
        if (!queue.empty()) ShowNext();
    });
    if (note.callback) note.callback();
}

void SlideToast::Hide() {
    queue.clear();
    animController->Stop();
    animController->object->SetActive(false);
}

}
