/*
 * Plays an advertisement as a page whose buttons decide the result. FakeAdService makes the
 * advertisement, Show opens the page with a callback, and End turns the chosen result into the
 * events a real one would raise.
 */
#include "src/features/debug/FakeAdUI.h"

#include "src/client/ui/dialogs/Dialogs.h"

namespace Brastel {

REGISTER_COMPONENT(FakeAdUI)

namespace {

class FakeAd final : public Ad {
public:
    explicit FakeAd(Events events) : events(std::move(events)) {}

    void Load() override { events.loaded(0); }
    bool IsReady() const override { return true; }
    void Show() override {
        // The events are copied into the callback, which therefore doesn't need the FakeAd to be
        // still there.
        Dialogs::Get<FakeAdUI>().Open([events = events](AdResult result, const std::string& message) {
            // The reward is reported before the dismissal; a cancelled one is dismissed without
            // it.
            if (result == AdResult::SUCCESS) events.earnedReward();
            if (result == AdResult::SUCCESS || result == AdResult::CANCELED) return events.dismissed();
            events.failedToShow(message);
        });
    }

private:
    const Events events;
};

}

std::unique_ptr<Ad> FakeAdService::Make(AdKind, const std::string&, Ad::Events events) {
    return std::make_unique<FakeAd>(std::move(events));
}

void FakeAdUI::Open(Callback newCallback) {
    callback = std::move(newCallback);
    BaseUI::Open();
}

void FakeAdUI::End(AdResult result, const std::string& message) {
    Close();
    // The callback is taken out before it runs, so it can't be called twice and may itself open
    // the page again.
    if (const Callback ended = std::exchange(callback, nullptr)) ended(result, message);
}

}
