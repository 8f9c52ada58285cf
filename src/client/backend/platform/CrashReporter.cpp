/*
 * Keeps the program's one CrashReporter, at first the silent base class. Set destroys the former
 * one, so references from Instance mustn't outlive it.
 */
#include "src/client/backend/platform/CrashReporter.h"

namespace Brastel {

static std::unique_ptr<CrashReporter>& Current() {
    static std::unique_ptr<CrashReporter> current = std::make_unique<CrashReporter>();
    return current;
}

CrashReporter& CrashReporter::Instance() { return *Current(); }
void CrashReporter::Set(std::unique_ptr<CrashReporter> reporter) {
    Current() = reporter ? std::move(reporter) : std::make_unique<CrashReporter>();
}

}
