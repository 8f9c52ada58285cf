// The form that asks players, where the law wants it, what advertisements may know of them. It comes from the
// library of its maker; without it there is no form, and no consent.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "src/client/backend/platform/OutsideService.h"

namespace Brastel {

class Consent : public OutsideService<Consent> {
public:
    struct Problem {
        int code = 0;
        std::string message;
    };
    using Callback = std::function<void(std::optional<Problem>)>;

    virtual void UpdateInformation(Callback callback);   // whether a form is needed here
    virtual void ShowFormIfRequired(Callback callback);  // called back when the player is done
    virtual bool CanRequestAds() const { return false; }

    // Where players may change their mind, the settings offer it.
    virtual bool ArePrivacyOptionsRequired() const { return false; }
    virtual void ShowPrivacyOptions(Callback callback);

    // Forgets what the player has chosen, for developers: the form asks again.
    virtual std::optional<Problem> Reset();
};

}
