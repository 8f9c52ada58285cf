/*
 * Without a library, each request is answered at once, before the call returns, with the same
 * problem, so no caller waits for a form.
 */
#include "src/client/backend/platform/Consent.h"

namespace Brastel {

namespace {

const Consent::Problem UNAVAILABLE{-1, "this program has no consent forms"};

}

void Consent::UpdateInformation(Callback callback) { callback(UNAVAILABLE); }
void Consent::ShowFormIfRequired(Callback callback) { callback(UNAVAILABLE); }
void Consent::ShowPrivacyOptions(Callback callback) { callback(UNAVAILABLE); }
std::optional<Consent::Problem> Consent::Reset() { return UNAVAILABLE; }

}
