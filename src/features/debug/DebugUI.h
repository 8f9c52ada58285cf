// A page of buttons by which developers try accounts, reports of errors and restarts on a real device.
#pragma once

#include "engine/controls/Button.h"
#include "src/client/ui/dialogs/BaseUI.h"

namespace Brastel {

class DebugUI final : public BaseUI {
public:
    static constexpr std::string_view VIEW = "views/debug";

    // The games account of the device
    void OnClickGooglePlayLogin() { SignInElsewhere(false); }
    void OnClickGooglePlayLoginSilently() { SignInElsewhere(true); }
    void OnClickGooglePlayLogout();
    void OnClickLoginGooglePlay();  // to the servers with it
    void OnClickLinkGooglePlay();
    void OnClickUnlinkGooglePlay();

    void OnClickTestException();             // is caught and shown
    void OnClickTestExceptionCrashlytics();  // is also told to the developers, as those of players are
    void OnClickTestExceptionUncaught();     // isn't caught; the program has to go on
    void OnClickRestart();
    void OnClickLogout();

    void OnClickToggleCleanInterface();
    void OnClickToggleEditorNewLevelPerformanceTest();
    void OnClickToggleEditorSerializationPerformanceTest();
    void OnClickResetGDPRConsent();  // players are asked again what advertisements may know

    // Pressed by the automated tests.
    Ref<Button> testExceptionButton, testExceptionUncaughtButton;

private:
    static void SignInElsewhere(bool silently);
};
DESCRIBE_DERIVED(
    DebugUI, BaseUI, testExceptionButton, testExceptionUncaughtButton, OnClickGooglePlayLogin,
    OnClickGooglePlayLoginSilently, OnClickGooglePlayLogout, OnClickLoginGooglePlay, OnClickLinkGooglePlay,
    OnClickUnlinkGooglePlay, OnClickTestException, OnClickTestExceptionCrashlytics,
    OnClickTestExceptionUncaught, OnClickRestart, OnClickLogout, OnClickToggleCleanInterface,
    OnClickToggleEditorNewLevelPerformanceTest, OnClickToggleEditorSerializationPerformanceTest,
    OnClickResetGDPRConsent)

}
