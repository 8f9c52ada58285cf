/*
 * Takes the program from its launch to the menu or the first lesson, and back to the beginning
 * again. StartGame is one long routine whose steps build on each other: texts, the folder lock,
 * terms and consent, servers, sign-in, assets, data, and last the notices before the first screen.
 * Restart and Logout stop it, take the session apart through Leave and run it anew. isLeaving
 * keeps the two from overlapping, from the request until the new StartGame begins, and what must
 * survive a round, such as the folder lock, is kept in members.
 */
#include "src/client/session/start/StartController.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/Folders.h"
#include "engine/platform/Application.h"
#include "engine/platform/Desktop.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/Auth.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/backend/ServerTime.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/backend/platform/Attribution.h"
#include "src/client/backend/platform/Consent.h"
#include "src/client/backend/platform/CrashReporter.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/PlayerFiles.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelLoaderController.h"
#include "src/client/session/platform/AdController.h"
#include "src/client/session/platform/LinkController.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/session/start/AppTrackingTransparencyUI.h"
#include "src/client/session/start/FirebaseManager.h"
#include "src/client/session/start/LanguageLoader.h"
#include "src/client/session/start/LoadingUI.h"
#include "src/client/session/start/SignInController.h"
#include "src/client/session/start/TermsUI.h"
#include "src/client/ui/dialogs/NavigationController.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/SpinnerController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Deployment.h"
#include "src/shared/records/GameEvent.h"
#include "src/shared/records/GameSettings.h"
#include "src/shared/records/players/User.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

REGISTER_COMPONENT(StartController)

namespace {

constexpr double LONGEST_WAIT_FOR_VERSION = 3;  // seconds

bool IsTooOld() {
    // Filled with nothing but the remote minimum, so that the version is compared by the same rule
    // as in the settings record; without a server the defaults stay.
    GameSettings settings;
    if (!GetServerUrl().empty()) {
        const RemoteConfig& config = FirebaseManager::Instance().remoteConfig;
        settings.minAndroidVersion = config.GetString(RemoteConfig::MIN_VERSION);
    }
    return settings.IsNewVersionRequired() || Session().GameSettings->IsNewVersionRequired();
}

void ShowUpdate(const char* text, std::vector<AlertButton> buttons) {
    const std::string& store = GetDeployment().storeUrl;
    if (!store.empty()) {
        buttons.insert(
            buttons.begin(),
            {"update", "", [] { Desktop::OpenWebAddress(GetDeployment().storeUrl); }, false});
    }
    AlertController::Instance().Open(
        Localization::Get(text), store.empty() ? Localization::Get("update_without_store") : "", buttons);
}

template <class T>
Until Closed(T& dialog) {
    // The reference may be empty by the time it is looked at; that counts as closed, so no routine
    // waits for a dialog that is gone.
    return Until([dialog = Ref<T>(&dialog)] { return !dialog || !dialog->IsOpen(); });
}

}

void StartController::OnStart() {
    GetClock().SetTimeScale(1);
    Auth::Instance().onStateChanged.Add(this, [this] { OnAccountChanged(); });
    Run(StartGame());
}

// In the middle of a session the server may say that it knows the account no longer: it was deleted on
// another device, for one.
void StartController::OnAccountChanged() {
    // Having no user isn't enough, as that is also so before signing in; the ended user tells that
    // a session was lost.
    const bool hasEnded = !Auth::Instance().CurrentUser() && Auth::Instance().EndedUser();
    // Before the data are loaded, StartGame itself deals with an ended account, in
    // OfferTheirAccount.
    if (isLeaving || !hasEnded || !Session().Initialized) return;
    ShowToast("signed_out");
    Restart();
}

Routine StartController::StartGame() {
    // From here on Restart and Logout work again; after either of them, Leave has put the old
    // session away by now.
    isLeaving = false;
    Log::Info("startup time: " + std::to_string(GetClock().realTime));
    Localization::InitializeSelectedLanguage();
    while (!Localization::IsInitialized()) {
        Routine loading = Localization::Initialize();
        co_await std::move(loading);
    }
    if (!KeepFolder()) {
        Routine farewell = TellThatItRunsAlready();
        co_await std::move(farewell);
        co_return;
    }
    // It takes longest, and nobody has to be known for it: it goes on while the player is asked and signed
    // in.
    Assets& assets = Assets::Instance();
    // Logout leaves the assets alone, so they may still be there; an empty handle then takes the
    // place of the load.
    RoutineHandle loadingAssets = assets.IsInitialized() ? RoutineHandle() : assets.Initialize();

    if (!LocalData::Instance().termsAccepted) {
        auto& terms = Dialogs::Get<TermsUI>();
        terms.Open();
        Until accepted = Closed(terms);
        co_await std::move(accepted);
    }
    auto& loading = Dialogs::Get<LoadingUI>();
    loading.Open();
    // Has to come before the advertisements are set up below, which need its answer in
    // hasUserConsent.
    Routine consent = AskForConsent();
    co_await std::move(consent);
    if (Attribution::Instance().NeedsPermission()) {
        Routine tracking = AskForTracking();
        co_await std::move(tracking);
    }
    // Comes after the question about tracking, so the player's decision is known when it starts.
    StartAttribution();

    if (const ServerProblem& problem = GetServerProblem(); !problem.text.empty()) {
        AlertController& alert = AlertController::Instance();
        alert.Open(Localization::Get(problem.text), problem.detail, {AlertButton::Ok()});
        Until told = Closed(alert);
        co_await std::move(told);
    }
    // Without a server, the levels of the game can still be played.
    if (!GetServerUrl().empty()) {
        RoutineHandle servers = FirebaseManager::Instance().Initialize();
        co_await servers;
        // Counts from here, with the fetch under way since Initialize: set at 10 seconds of clock
        // time, it lets RequireVersion wait until 13.
        latestVersion = GetClock().realTime + LONGEST_WAIT_FOR_VERSION;
        loading.ShowLoadingStep(LoadingStep::LOGIN);
        Routine signIn = SignIn();
        co_await std::move(signIn);
    }

    loading.ShowLoadingStep(LoadingStep::LOAD_ASSETS);
    co_await loadingAssets;
    // The early load may have ended without success; it is repeated until it works, as the steps
    // below build on the assets.
    while (!assets.IsInitialized()) {
        loadingAssets = assets.Initialize();
        co_await loadingAssets;
    }
    loading.ShowLoadingStep(LoadingStep::LOAD_DATA);
    DataController& data = Session();
    while (!data.Initialized) {
        RoutineHandle initializing = data.Initialize();
        co_await initializing;
        Routine signIn = SignIn();  // once more, when the server has forgotten who was signed in
        co_await std::move(signIn);
    }
    AdController::Instance().Initialize(hasUserConsent);

    loading.ShowLoadingStep(LoadingStep::LOAD_GLOBAL_ASSETS);
    // The season comes from the loaded data, so these assets can't be fetched along with the
    // others.
    RoutineHandle globalAssets = assets.LoadGlobalAssets(data.SeasonNumber());
    co_await globalAssets;
    Routine update = AskForUpdate();
    co_await std::move(update);
    Routine penalties = ShowPenalties();
    co_await std::move(penalties);
    loading.ShowLoadingStep(LoadingStep::DONE);
    co_await RealSeconds(0.1);
    OpenFirstScreen();
}

Routine StartController::SignIn() {
    if (GetServerUrl().empty()) {
        // Without a server the last known player goes on with their files. An empty userId means
        // there is nobody to give them to.
        const LocalData& data = LocalData::Instance();
        if (data.userId.empty()) co_return;
        Routine files = GiveFilesTo(data.userId, data.server);
        co_await std::move(files);
        co_return;
    }
    Routine version = RequireVersion();
    co_await std::move(version);
    // One attempt can end without a user, after a refused account for one. The id read further
    // down needs somebody to be signed in.
    while (!Auth::Instance().CurrentUser()) {
        Routine login = SignInController::Instance().Login();
        co_await std::move(login);
    }
    Routine offer = OfferTheirAccount();
    co_await std::move(offer);
    const std::string userId = Auth::Instance().CurrentUser()->userId;
    LocalData& data = LocalData::Instance();
    // Replaced before the files are given over, so that both speak of the server by its present
    // name.
    if (data.server == GetOldServerName()) data.server = GetServerName();
    Routine files = GiveFilesTo(userId, GetServerName());
    co_await std::move(files);
    CrashReporter::Instance().SetUserId(userId);
    Analytics::SetUserId(userId);
}

// With the files of somebody else nobody plays: the disk may be full.
Routine StartController::GiveFilesTo(std::string userId, std::string server) {
    for (;;) {
        // Kept outside the handler because C++ allows no co_await inside a catch block; the alert
        // is shown and awaited after it.
        std::exception_ptr problem;
        try {
            PlayerFiles::GiveTo(userId, server);
            co_return;
        } catch (...) {
            Log::Error("the files of a player can't be moved: " + Log::CurrentException());
            problem = std::current_exception();
        }
        AlertController& alert = AlertController::Instance();
        alert.Open(Localization::Get("save_local_data_error", "U"), problem, {AlertButton::Retry()});
        Until answered = Closed(alert);
        co_await std::move(answered);
    }
}

// The server has ended the session of an account that has an address, and the device has opened its own.
// Whoever says no goes on as somebody else. Who signs in leaves this start for another one.
Routine StartController::OfferTheirAccount() {
    Auth& auth = Auth::Instance();
    if (auth.EndedUser() && auth.EndedUser()->providers.empty()) {
        // Only this device could open that account. So the same player goes on, whose account the server has
        // lost.
        LocalData::Instance().userId.clear();
        // Once forgotten, the ended user no longer sets off the question below.
        auth.ForgetEndedUser();
    }
    while (auth.EndedUser()) {
        Ask("sign_in_again_confirm", [] { Dialogs::Get<LoginUIBase>().Open(); });
        Until answered = Closed(AlertController::Instance());
        co_await std::move(answered);
        // An open login dialog is how the answer is told: yes opened it, no didn't. Whoever closes
        // it without signing in is asked again, as long as the ended user is still there.
        auto* login = Dialogs::FindOpen<LoginUIBase>();
        if (!login) {
            auth.ForgetEndedUser();
            co_return;
        }
        Until closed = Closed(*login);
        co_await std::move(closed);
    }
}

// Two programs with the same files would undo what the other one saves.
bool StartController::KeepFolder() {
    try {
        // Held in a member and taken once, so a restart within the same program keeps its own lock
        // instead of meeting it as somebody else's.
        if (!folderLock) folderLock = std::make_unique<FolderLock>(Folders::Data());
    } catch (const FolderInUseError& error) {
        Log::Error("the game runs already: " + std::string(error.what()));
        return false;
    } catch (const FileError&) {  // nobody can write there, so nobody can do harm
    }
    return true;
}

Routine StartController::TellThatItRunsAlready() {
    AlertController& alert = AlertController::Instance();
    alert.Open(Localization::Get("already_running"), Folders::Data(), {AlertButton::Ok()});
    Until closed = Closed(alert);
    co_await std::move(closed);
    Application::Current().Quit();
}

Routine StartController::AskForConsent() {
    Log::Info("gdpr update consent information");
    // Empty means undecided. It is shared with the callbacks, which may come at once or long after
    // this routine was stopped.
    auto answer = std::make_shared<std::optional<bool>>();
    Consent::Instance().UpdateInformation([answer](std::optional<Consent::Problem> problem) {
        if (problem) {
            Log::Info(
                "gdpr consent update error code=" + std::to_string(problem->code) +
                " message=" + problem->message);
            *answer = false;
            return;
        }
        // The form comes only after the information has been updated. A problem in either step
        // ends as no consent.
        Consent::Instance().ShowFormIfRequired([answer](std::optional<Consent::Problem> problem) {
            if (problem) {
                Log::Info(
                    "gdpr show consent form error code=" + std::to_string(problem->code) +
                    " message=" + problem->message);
            }
            *answer = !problem && Consent::Instance().CanRequestAds();
            if (!problem) Log::Info(std::string("gdpr can request ad ") + (**answer ? "true" : "false"));
        });
    });
    if (!*answer) {
        Until answered([answer] { return answer->has_value(); });
        co_await std::move(answered);
    }
    hasUserConsent = **answer;
}

Routine StartController::AskForTracking() {
    const int status = Attribution::Instance().GetTrackingStatus();
    Log::Info("app tracking authorization status: " + std::to_string(status));
    // Any other status ends here, and neither the explanation nor the system's question appears.
    if (status != 0) co_return;
    auto& explanation = Dialogs::Get<AppTrackingTransparencyUI>();
    explanation.Open();
    Until read = Closed(explanation);
    co_await std::move(read);
    auto decision = std::make_shared<std::optional<int>>();
    Attribution::Instance().RequestTracking([decision](int newStatus) { *decision = newStatus; });
    Until decided([decision] { return decision->has_value(); });
    co_await std::move(decided);
    LocalData::Instance().appTrackingTransparencyStatus = **decision;
    LocalData::Save();
}

void StartController::StartAttribution() {
    const std::string& token = GetDeployment().attributionToken;
    // StartGame runs again after each restart, but attribution is started once. Without a token it
    // isn't started at all.
    if (attributionStarted || token.empty()) return;
    attributionStarted = true;
    Attribution::Instance().Start(token, [](const std::string& json, const std::string& campaign) {
        LocalData::Instance().attribution = {json, campaign};
        LocalData::Save();
        Log::Info("received attribution");
    });
}

// What the servers say to a game that is too old may be beyond it, so it learns that before all else.
Routine StartController::RequireVersion() {
    const RemoteConfig& config = FirebaseManager::Instance().remoteConfig;
    // Once the deadline has passed, later calls go straight through, even if the fetch is still
    // running; the check then works with what is there.
    Until known([&] { return !config.IsFetching() || GetClock().realTime > latestVersion; });
    co_await std::move(known);
    // Another message may take the place of this one; it comes back until there is a newer version.
    while (IsTooOld()) {
        ShowUpdate("required_app_update", {});
        Until closed = Closed(AlertController::Instance());
        co_await std::move(closed);
    }
}

Routine StartController::AskForUpdate() {
    // Checked again because the loaded data may demand more than the remote settings did. A
    // required version takes precedence over a suggested one.
    Routine version = RequireVersion();
    co_await std::move(version);
    if (!Session().GameSettings->IsNewVersionAvailable()) co_return;
    ShowUpdate("suggested_app_update", {{"later", "", nullptr}});
    Until closed = Closed(AlertController::Instance());
    co_await std::move(closed);
}

Routine StartController::ShowPenalties() {
    while (Dialogs::Exists(PenaltyUIBase::VIEW)) {
        const std::vector<UserPenalty>& penalties = Session().User->penalties;
        const auto blocking = std::ranges::find_if(penalties, [](const UserPenalty& penalty) {
            // A current ban matches even when seen, so its notice comes back until the ban is
            // over; other penalties pass once they are seen.
            return !penalty.seen || penalty.IsCurrentlyBanned(ServerTime::Now());
        });
        if (blocking == penalties.end()) co_return;
        auto& notice = Dialogs::Get<PenaltyUIBase>();
        notice.Open(*blocking);
        Until closed = Closed(notice);
        co_await std::move(closed);
    }
}

void StartController::OpenFirstScreen() {
    Log::Info("first screen: " + std::to_string(GetClock().realTime));
    const UserTutorial& tutorial = Session().User->tutorial;
    const std::vector<StockLevel>& lessons = GetCatalogues().levels.tutorialLevels;
    if (tutorial.complete || lessons.empty()) return Screens::Instance().OpenMenu();
    // With 3 lessons and 1 complete this is index 1, the second; with 5 complete it stays at index
    // 2, the last. The callback below keeps its own copy.
    const StockLevel lesson = lessons[std::min(size_t(tutorial.levelsComplete), lessons.size() - 1)];
    LevelLoaderController::Instance().LoadLevel(
        lesson.id, lesson.version,
        [this, lesson](LevelLoaderResult result, std::shared_ptr<LevelData> level, std::exception_ptr error) {
            // The load may finish after a restart or logout has begun; opening the game then would
            // cut across Leave.
            if (isLeaving) return;
            if (result != LevelLoaderResult::SUCCESS) {
                return ErrorHandler::HandleLevelLoaderError(result, error, [this] { OpenFirstScreen(); });
            }
            level->UpdateLevelInfo(lesson);
            Screens::Instance().OpenGame(
                level, Context::ForPractice(ContextOrigin::FIRST_LAUNCH, lesson.id, lesson.version));
        });
}

void StartController::Restart() {
    if (isLeaving) return;
    isLeaving = true;
    // A start that is still running must not go on into a session that is being taken apart.
    StopRoutines();
    Log::Info("restart app");
    // Unlike Logout, this shuts down the assets and texts as well, so that StartGame loads them
    // afresh.
    Leave([] {
        Session().Shutdown();
        Assets::Instance().Shutdown();
        Localization::Shutdown();
    });
}

void StartController::Logout(bool signOut) {
    if (isLeaving) return;
    isLeaving = true;
    StopRoutines();
    Log::Info(std::string("logout logoutFirebase=") + (signOut ? "True" : "False"));
    SpinnerController::Instance().Open();
    // Goes out before the sign-out; the rest waits for its callback, so that the one can't
    // overtake the other.
    PresenceManager::Instance().SetPresence(PresenceState::OFFLINE, nullptr, true, [this, signOut] {
        Leave([signOut] {
            const Auth& auth = Auth::Instance();
            // When the server has ended the session there is no current user, and the ended one
            // tells whose account it was.
            const AuthUser* account = auth.CurrentUser() ? auth.CurrentUser() : auth.EndedUser();
            const std::string& owner = LocalData::Instance().userId;
            const bool isAnother = account && account->userId != owner;
            // Nobody else can open the account of a device. What belongs to others waits for them.
            const bool canReturn = account && !account->providers.empty() && !owner.empty();
            // The answers above are worked out beforehand, since signing out changes what Auth
            // knows.
            if (signOut) SignInController::Instance().SignOut();
            // An account without providers can't be opened again, so signing out deletes its
            // files; with a provider and a known owner they stay.
            if (signOut && !canReturn) PlayerFiles::Delete();
            // Logout(false) with the same account keeps the accepted terms; a different account
            // has to accept them again.
            if (signOut || isAnother) {
                LocalData::Instance().termsAccepted = false;
                LocalData::Save();
            }
            Session().Shutdown();
            Session().RankedPosition = -1;  // stays for the same player alone
        });
    });
}

void StartController::Leave(const std::function<void()>& work) {
    Audio::StopMusic();
    LinkController::Instance().StopProcessingLinks();
    game->ShowMenuBackground(true);
    NavigationController::Instance().CloseAllUIs();
    Screens::Instance().Close([&] {
        work();
        // Stops whatever was begun while the screen was closing, so that the new StartGame doesn't
        // run beside leftovers of the old session.
        StopRoutines();
        Run(StartGame());
    });
}

}
