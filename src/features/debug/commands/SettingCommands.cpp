// Settings that no page shows, and the local data as a text that can be edited.
#include "engine/data/TextFormat.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/PlainLocalData.h"
#include "src/client/session/EnableForAdmin.h"
#include "src/features/debug/commands/DebugCommands.h"

namespace Brastel {

namespace {

// Looks the record up anew at each call. A reference kept from one command to the next could
// outlive the record it points into.
LocalSettings& Settings() { return LocalData::Instance().settings; }

// `field` finds the setting in the record of now, which a sign-out replaces.
template <class Field>
void AddSetting(
    LogConsole& console, const std::string& name, const std::string& title, Field field,
    void (*apply)() = nullptr) {
    using Value = std::remove_cvref_t<decltype(field())>;
    // One name is registered twice: without an argument it reads the setting, with one argument it
    // writes it.
    console.Add(name, "Get " + title, {}, [field] { return field(); });
    // The argument is named after the last part of the path: "settings.net.requestDelay" gives
    // "requestDelay". Without a dot, rfind returns npos, adding 1 wraps to 0 and the whole name is
    // used. The capture is by value because the handler outlives this call and its reference
    // parameters.
    console.Add(name, "Set " + title, {name.substr(name.rfind('.') + 1)}, [=](Value value) {
        field() = value;
        LocalData::Save();
        // Comes after the assignment, so that the function finds the new value in the record.
        if (apply) apply();
        std::string text;
        AppendValue(text, Json(value));
        Log::Info(name + " set to " + text);
    });
}

}

// The lambdas spell out their reference return types because AddSetting assigns through field(),
// and takes from it the type of the argument: `float&` makes a command that expects a float.
void AddSettingCommands(LogConsole& console) {
    AddSetting(console, "settings.net.requestDelay", "test delay for backend requests", []() -> float& {
        return Settings().net.requestDelay;
    });
    AddSetting(
        console, "settings.game.maxLocalRunHistorySize", "max local run history size",
        []() -> int32_t& { return Settings().game.maxLocalRunHistorySize; });
    AddSetting(
        console, "settings.game.maxUnfinishedLocalRunHistorySize", "max unfinished local run history size",
        []() -> int32_t& { return Settings().game.maxUnfinishedLocalRunHistorySize; });
    AddSetting(console, "settings.game.showInputDuringReplay", "show input during replay", []() -> bool& {
        return Settings().game.showInputDuringReplay;
    });
    // The one setting here with a function to run after each change, since others must react to
    // the flag at once.
    AddSetting(
        console, "settings.general.cleanInterface", "the clean interface flag",
        []() -> bool& { return Settings().general.cleanInterface; }, EnableForAdmin::InitializeAll);

    // Success is logged only if the call returns true; this handler adds no message of its own
    // otherwise. The same goes for encryptLocalData, which leads back.
    console.Add("decryptLocalData", "Decrypt local data files", {}, [] {
        if (PlainLocalData::Write()) Log::Info("local data decrypted");
    });
    console.Add("encryptLocalData", "Encrypt local data files", {}, [] {
        if (PlainLocalData::TakeOver()) Log::Info("local data encrypted");
    });
}

}
