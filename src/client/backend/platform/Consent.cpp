#include "src/client/backend/platform/Consent.h"

namespace Brastel {

namespace {

std::unique_ptr<Consent>& Current() {
    static std::unique_ptr<Consent> current = std::make_unique<Consent>();
    return current;
}

const Consent::Problem UNAVAILABLE{-1, "this program has no consent forms"};

}

void Consent::UpdateInformation(Callback callback) { callback(UNAVAILABLE); }
void Consent::ShowFormIfRequired(Callback callback) { callback(UNAVAILABLE); }
void Consent::ShowPrivacyOptions(Callback callback) { callback(UNAVAILABLE); }
std::optional<Consent::Problem> Consent::Reset() { return UNAVAILABLE; }

Consent& Consent::Instance() { return *Current(); }
void Consent::Set(std::unique_ptr<Consent> consent) {
    Current() = consent ? std::move(consent) : std::make_unique<Consent>();
}

}
