/*
 * Runs what the level editors share: opening, saving, test play and upload of one level.
 * LocalLevel is its entry in the player's list and LevelData its content, and both change together
 * in OpenLevel. SaveLevel counts changes and starts a delayed save in the background;
 * SavePendingLevel writes at once whatever isn't on file yet. Leaving a level, pausing the app and
 * uploading all go through the latter. An upload passes a chain of questions, each of which calls
 * the next step only on a good answer.
 */
#include "src/features/editor/LevelEditorScreen.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/object/Runtime.h"
#include "engine/platform/Application.h"
#include "src/client/audio/Audio.h"
#include "src/client/backend/calls/LevelService.h"
#include "src/client/backend/platform/Analytics.h"
#include "src/client/local/LocalData.h"
#include "src/client/local/LocalLevelList.h"
#include "src/client/session/Assets.h"
#include "src/client/session/Context.h"
#include "src/client/session/Screens.h"
#include "src/client/session/WhenAnswered.h"
#include "src/client/session/levels/AuthorRuns.h"
#include "src/client/session/levels/ErrorHandler.h"
#include "src/client/session/levels/LevelUtils.h"
#include "src/client/session/social/PresenceManager.h"
#include "src/client/ui/popups/AlertController.h"
#include "src/client/ui/popups/ToastController.h"
#include "src/shared/core/Colors.h"
#include "src/shared/core/Find.h"
#include "src/shared/game/CourseHash.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/levels/Level.h"
#include "src/shared/texts/Localization.h"

namespace Brastel {

namespace {

constexpr float SAVE_DELAY = 1;  // seconds of real time from a change to its file

std::string YesOrNo(bool value) { return Localization::Get(value ? "yes" : "no"); }

std::string DescribeUpload(const LocalLevel& level, int32_t version) {
    return Localization::Get("level_upload_confirm", level.name, version, YesOrNo(level.privateLevel));
}

// For an author who has gone on with the level on another device, or has restored this one, and for whoever
// corrects what others have played: `goOn` gets the version that follows. Not all levels are in the list of
// uploaded ones.
void AskToFollowUploaded(const LocalLevel& level, std::function<void(int32_t)> goOn) {
    // The level is copied, since the answer comes later and another one may be open by then.
    const auto ask = [level, goOn = std::move(goOn)](const std::vector<Level>& uploaded) {
        const int32_t newest = uploaded.empty() ? 0 : uploaded.front().version;
        // One above both: local version 3 with 5 uploaded goes on as 6, with the text for an
        // outdated version. Local 3 with 3 or nothing uploaded goes on as 4, with the other text.
        const int32_t next = std::max(level.version, newest) + 1;
        const std::string problem = newest > level.version ? GetText(LevelServiceResult::INVALID_VERSION)
                                                           : Localization::Get("version_of_others");
        AlertController::Instance().Open(
            problem + "\n\n" + DescribeUpload(level, next),
            {AlertButton::Yes([=] { goOn(next); }), AlertButton::No()});
    };
    LevelService::GetSpecificLevels({level.id}, WhenAnswered(nullptr, ask));
}

}

LevelEditorScreen* LevelEditorScreen::FindOpen() {
    // Null too if a screen is open that is no level editor.
    return Screens::HasInstance() ? dynamic_cast<LevelEditorScreen*>(Screens::Instance().CurrentScreen())
                                  : nullptr;
}

LevelEditorScreen& LevelEditorScreen::Current() {
    if (LevelEditorScreen* open = FindOpen()) return *open;
    throw MissingValueError("no editor is open");
}

void LevelEditorScreen::OnCreate() {
    Application::Current().onPaused.Add(this, [this](bool paused) {
        // The system may end a paused app without notice, so the delayed save can't be waited for.
        if (paused) SavePendingLevel();
    });
}

// --- Opening and closing ----------------------------------------------------------------------------------

void LevelEditorScreen::Open() {
    Screen::Open();
    Listen(true);
    gameRenderer->Shutdown();
    game->Shutdown();
    game->ShowEditorBackground(GetColors().mountainsThemeBackgroundColor);
    if (UI()) UI()->Open();
    OpenLastLevel();
    ShowOpened();
}

void LevelEditorScreen::OpenLastLevel() {
    // If saving failed, the level in memory is the only one that is up to date, so it is opened
    // again instead of being loaded.
    if (!SavePendingLevel()) return OpenLevel(LocalLevel, LevelData);  // its file is older
    // From here on no level is open, and the pointer handlers of Listen ignore events until
    // OpenLevel sets one.
    LocalLevel = nullptr;
    LevelData = nullptr;
    const auto& levels = LocalData::Instance().GetLocalLevelList().localLevels;
    const auto* last = FindBy(levels, &Brastel::LocalLevel::id, LastLevelId());
    if (!last) return NewLevel();
    std::exception_ptr error;
    if (auto level = LevelDataSerializer::LoadLocalLevelData((*last)->id, error))
        return OpenLevel(*last, level);
    // A damaged file isn't the end: once the error is dealt with, a new level opens.
    ErrorHandler::HandleLevelFileError(error, [this] { NewLevel(); });
}

// Unlike the other Open, this leaves game and renderer as they are, so that a level they already
// show can be kept.
void LevelEditorScreen::Open(
    std::shared_ptr<Brastel::LocalLevel> localLevel, std::shared_ptr<Brastel::LevelData> levelData) {
    Screen::Open();
    Listen(true);
    if (UI()) UI()->Open();
    OpenLevel(std::move(localLevel), std::move(levelData));
    ShowOpened();
}

void LevelEditorScreen::ShowOpened() {
    SetupTrajectory();
    Audio::PlayMusic(AudioCollection::Current().FindMusic("chill_menu"));
    PresenceManager::Instance().SetPresence(PresenceState::EDITOR);
    Analytics::LogEvent(Analytics::EVENT_OPEN_EDITOR);
}

void LevelEditorScreen::Close(
    const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData, std::function<void()> callback) {
    Listen(false);
    if (UI()) UI()->StopCaptures();
    // Saves before the game is reset or shut down below.
    LeaveLevel();
    if (UI()) UI()->Close();
    // Compared by pointer: true only when the next screen gets the very level that is built here,
    // as in a test play.
    const bool isPlayed = game->levelData && game->levelData == nextScreenLevelData;
    // Kept for PlaceView, so that the author returns to the same view after the run.
    if (isPlayed) leftView = {canvas->CameraPosition(), canvas->OrthographicSize()};
    // What was edited is built anew, so that the run goes as it will for those who load the level from its
    // file.
    if (isPlayed && !std::exchange(isEdited, false)) {
        // Without edits, what is built can be reset and used again, which spares building it anew.
        // The flag is cleared only if the level is played.
        game->ResetState(false);
        gameRenderer->ResetState();
        HideEditorInfo();
    } else {
        gameRenderer->Shutdown();
        game->Shutdown();
    }
    gameCamera->Shutdown();
    HideMarks();
    canvas->Close();
    Screen::Close(nextScreenLevelData, std::move(callback));
}

void LevelEditorScreen::Listen(bool value) {
    PointerHandlerZone& zone = *canvas->pointerHandlerZone;
    // One table for adding and removing, so that both always deal with the same events.
    const std::pair<Event<PointerEvent&>&, void (LevelEditorScreen::*)(const PointerEvent&)> handlers[] = {
        {zone.onPointerHandlerDown, &LevelEditorScreen::OnPointerDown},
        {zone.onPointerHandlerUp, &LevelEditorScreen::OnPointerUp},
        {zone.onPointerHandlerDrag, &LevelEditorScreen::OnDrag},
        {zone.onPointerHandlerScroll, &LevelEditorScreen::OnScroll}};
    for (const auto& [event, handler] : handlers) {
        if (value) {
            event.Add(this, [this, handler = handler](PointerEvent& pointer) {
                // Tested at each event and not when listening starts, as the level can be missing
                // for a while in between.
                if (LevelData) (this->*handler)(pointer);
            });
        } else {
            event.Remove(this);
        }
    }
    // Only the opening is done here: Close hides the marks first and then closes the canvas
    // itself.
    if (value) canvas->Open();
}

// --- The level --------------------------------------------------------------------------------------------

// Whatever is under way belongs to the level that is left.
bool LevelEditorScreen::LeaveLevel() {
    // Gestures end first, so that whatever this still changes is part of the save. False means
    // that the level couldn't be written and must not be dropped.
    EndGestures();
    return SavePendingLevel();
}

// Puts a level in place of the open one. If that one can't be saved, the new one is dropped and
// the old one is set up again, so the code below must use the members and not the parameters.
void LevelEditorScreen::OpenLevel(
    std::shared_ptr<Brastel::LocalLevel> localLevel, std::shared_ptr<Brastel::LevelData> levelData) {
    if (UI()) UI()->StopCaptures();
    if (LeaveLevel()) {  // else it stays, as it would be lost
        LocalLevel = std::move(localLevel);
        LevelData = std::move(levelData);
    }
    LastLevelId() = LocalLevel->id;
    LocalData::Save();

    AuthorRuns::Adopt(*LocalLevel, *LevelData);
    // The remembered view and the edited flag belong to the level that the game shows; for another
    // one they mean nothing.
    if (!ShowsLevel()) {
        leftView.reset();
        isEdited = false;
    }
    const auto start = std::chrono::steady_clock::now();
    ResetState();
    InitializeState();
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    Log::Info(
        "opened level name=" + LocalLevel->name + " id=" + LocalLevel->id +
        " version=" + std::to_string(LocalLevel->version) + " serializationVersion=" +
        std::to_string(LevelData->serializationVersion) + " time=" + std::to_string(seconds.count()));
    // Without a new date: opening puts the level on file again, but doesn't count as an edit by
    // the author.
    SaveLevel(false);
}

void LevelEditorScreen::PlaceView(const Vector2* start) {
    // The camera stands 4 units below the start, or at the origin without one.
    canvas->PlaceCamera(start ? *start - Vector2(0, 4) : Vector2());
    if (!leftView) return;
    // The remembered view replaces this once and is then forgotten. Zoom comes before position,
    // because ApplyZoom moves the camera as well.
    canvas->ApplyZoom(leftView->orthographicSize);
    canvas->MoveCamera(leftView->position);
    leftView.reset();
}

void LevelEditorScreen::NewLevel() {
    if (!LeaveLevel()) return;
    Log::Info("new level");
    auto level = CreateLevelData();
    auto entry = std::make_shared<Brastel::LocalLevel>();
    entry->name = Localization::Get("new_level");
    entry->ravuLevel = level->ravuLevel;
    LocalLevelList& own = LocalData::Instance().GetLocalLevelList();
    // The entry joins the list before the level is written, and the level takes over its id: that
    // is how the two are found together later.
    own.localLevels.push_back(entry);
    own.Save();

    level->id = entry->id;
    level->UpdateLevelProperties(*entry);
    std::exception_ptr error;
    // A failure is only reported; the level opens all the same.
    if (!LevelDataSerializer::Save(*level, error)) {
        AlertController::Instance().Open(Localization::Get("save_level_error"), error, {AlertButton::Ok()});
    }
    OpenLevel(entry, level);
}

// Every change waits at most that long, however fast the next ones come.
void LevelEditorScreen::SaveLevel(bool setUpdateDate) {
    if (!LevelData) return;
    // Only real edits pass true: they set the date and make Close build the level anew before a
    // test play.
    if (setUpdateDate) {
        LocalLevel->updateDate = DateTime::Now();
        isEdited = true;
    }
    LevelData->UpdateLevelProperties(*LocalLevel);
    ++changeCount;
    // A save that is already waiting isn't started again. Changes at 0, 0.4 and 0.9 seconds all go
    // into the one at 1 second, while restarting would put it off for as long as the author keeps
    // working.
    if (pendingSave.HasEnded()) pendingSave = Run(SaveSoon());
}

Routine LevelEditorScreen::SaveSoon() {
    co_await RealSeconds(SAVE_DELAY);
    PrepareToStore();
    LevelData->UpdateLevelProperties(*LocalLevel);
    // Notes which change the written state belongs to. If change 8 comes while 7 is being written,
    // 7 is marked as saved and 8 stays pending. The maximum keeps a late answer from undoing the
    // mark of a newer save, and the Ref covers a screen that is gone by then.
    const auto saved = [self = Ref(this), count = changeCount] {
        if (self) self->savedChangeCount = std::max(self->savedChangeCount, count);
    };
    LevelUtils::SaveLevelInBackground(LocalLevel, *LevelData, saved);
}

bool LevelEditorScreen::SavePendingLevel() {
    LevelDataSerializer::FinishSaving();  // the level as it was before may still be on its way to the file
    // Nothing is pending, which counts as success.
    if (savedChangeCount == changeCount) return true;
    // The waiting save would only repeat what is written now.
    pendingSave.Stop();
    PrepareToStore();
    LevelData->UpdateLevelProperties(*LocalLevel);
    // On failure the counts stay different, so the next call tries again.
    if (!LevelUtils::SaveLevel(LocalLevel, *LevelData)) return false;
    savedChangeCount = changeCount;
    return true;
}

void LevelEditorScreen::SaveLevelAsNew() {
    // The original must be on file before its copy takes its place on the screen.
    if (!LeaveLevel()) return;
    LevelUtils::SaveLevelAsNew(*LocalLevel, LevelData, [this](auto localLevel, auto levelData) {
        leftView = {canvas->CameraPosition(), canvas->OrthographicSize()};
        OpenLevel(std::move(localLevel), std::move(levelData));
        ShowStep(Localization::Get("level_saved_as_new"));
    });
}

void LevelEditorScreen::DeleteLevel() {
    EndGestures();
    // A write that is still under way could otherwise put the file back after it is deleted.
    LevelDataSerializer::FinishSaving();
    pendingSave.Stop();
    savedChangeCount = changeCount;  // else it would be saved again as it is left
    LevelUtils::DeleteLevel(*LocalLevel);

    std::vector<std::shared_ptr<Brastel::LocalLevel>> others;
    for (const auto& level : LocalData::Instance().GetLocalLevelList().localLevels) {
        // Only levels of the same kind can follow in this editor.
        if (level->ravuLevel == LevelData->ravuLevel) others.push_back(level);
    }
    // The newest comes first; the loop then opens the first one that can be read.
    std::ranges::stable_sort(others, std::greater(), [](const auto& level) { return level->creationDate; });
    for (const auto& level : others) {  // one may be damaged
        std::exception_ptr error;
        const auto data = LevelDataSerializer::LoadLocalLevelData(level->id, error);
        if (data) return OpenLevel(level, data);
    }
    NewLevel();
}

bool LevelEditorScreen::CheckKind(bool isRavuLevel) const {
    if (LevelData->ravuLevel == isRavuLevel) return true;
    ShowAlert("level_of_other_editor", Localization::Get(isRavuLevel ? "level_editor" : "legacy_editor"));
    return false;
}

bool LevelEditorScreen::CheckLevel() {
    const auto& levels = LocalData::Instance().GetLocalLevelList().localLevels;
    // The entry has to be in the player's list still: it may have been deleted there while the
    // level stayed open.
    if (LocalLevel && FindBy(levels, &Brastel::LocalLevel::id, LocalLevel->id)) return true;
    ShowToast("level_not_found");
    return false;
}

void LevelEditorScreen::PlayLevel() {
    if (!CheckLevel()) return;
    // A step, behind which nothing can be redone. Without it the screen forgets the selection as it closes.
    if (HasSelection() && !CanRedo()) ClearSelection();
    LevelData->UpdateLevelInfo(*LocalLevel);
    // Hands on the same LevelData object, by which Close can tell that the open level is being
    // played.
    Screens::Instance().OpenGame(
        LevelData, Context::ForPractice(ContextOrigin::EDITOR, LocalLevel->id, LocalLevel->version));
}

void LevelEditorScreen::UpdateTheme() {
    game->UpdateTheme(*LevelData);
    game->ShowEditorBackground(LevelData->GetBackgroundColor());
    // Thin lines need more of it than large areas.
    const Color background = LevelData->GetBackgroundColor(), grid = LevelData->GetGridColor();
    // Four times the difference between the two colors, kept in range: with a background of 0.2
    // and a grid of 0.25 the line gets 0.4.
    auto strengthen = [](float from, float to) { return std::clamp(from + (to - from) * 4, 0.0f, 1.0f); };
    canvas->grid->SetColor(
        {strengthen(background.r, grid.r), strengthen(background.g, grid.g), strengthen(background.b, grid.b),
         1});
}

// --- Upload -----------------------------------------------------------------------------------------------

void LevelEditorScreen::UploadLevel() {
    // The uploader is called only after all questions, and LevelUploaded only once it reports
    // success.
    UploadAfterQuestions([this] { UploadWith(LevelUtils::UploadLevel, [this] { LevelUploaded(); }); });
}

// It goes on under the same version while its course stays the same.
void LevelEditorScreen::UploadRankedLevel() {
    UploadAfterQuestions([this] {
        UploadWith(LevelUtils::UploadRankedLevel, [this] {
            TellUploaded(LocalLevel->version, LocalLevel->version);
        });
    });
}

void LevelEditorScreen::UploadWith(Uploader upload, std::function<void()> end) {
    // Entry and content must carry the same version. It is written to the file first, then the
    // whole upload is tried again, with the same question if the version is refused once more.
    const auto goOn = [=, this](int32_t version) {
        LocalLevel->version = LevelData->version = version;
        SaveLevel(true);
        if (SavePendingLevel()) UploadWith(upload, end);
    };
    upload(*LocalLevel, end, [=, this] { AskToFollowUploaded(*LocalLevel, goOn); });
}

void LevelEditorScreen::UploadAfterQuestions(std::function<void()> upload) {
    // Levels marked as stock aren't uploaded, and this ends without a message.
    if (!CheckLevel() || LocalLevel->stock) return;
    // Version 1 is taken as not yet uploaded, so there is nothing to look up.
    if (LocalLevel->version == 1) return AskAboutRun(std::move(upload));
    const auto ask = [this, upload = std::move(upload)](const std::vector<Level>& uploaded) {
        // If the level is known to the server, it must be unlocked; CheckUnlocked decides that. An
        // empty answer goes on like a new level.
        if (uploaded.empty() || LevelUtils::CheckUnlocked(uploaded.front())) AskAboutRun(upload);
    };
    LevelService::GetSpecificLevels({LocalLevel->id}, WhenAnswered(nullptr, ask));
}

void LevelEditorScreen::AskAboutRun(std::function<void()> upload) {
    auto confirm = [this, upload = std::move(upload)] { ConfirmUpload(upload); };
    // At most one of these questions is asked, the first that applies. A missing run comes first,
    // as the other two only make sense with one.
    if (LocalLevel->authorRunId.empty()) return Ask("upload_no_replay_confirm", confirm);
    if (HasOutdatedRun()) return Ask("upload_old_replay_confirm", confirm);
    if (LevelData->disableReplays) return Ask("upload_without_replays_confirm", confirm);
    confirm();
}

void LevelEditorScreen::ConfirmUpload(std::function<void()> upload) {
    const std::string text = DescribeUpload(*LocalLevel, LocalLevel->version);
    AlertController::Instance().Open(
        text, {AlertButton::Yes([this, upload = std::move(upload)] {
                   // It stays in the list of runs, from which the author can choose it again.
                   if (HasOutdatedRun()) {
                       AuthorRuns::Set(*LocalLevel, nullptr);
                       // Counts as a change, so that SavePendingLevel below really writes the
                       // entry without its run.
                       SaveLevel(true);
                   }
                   // What is sent is read from its file.
                   if (SavePendingLevel()) upload();
               }),
               AlertButton::No()});
}

bool LevelEditorScreen::HasOutdatedRun() const {
    AuthorRuns::Adopt(*LocalLevel, *LevelData);  // it may have become again what it was
    // Either reason is enough: the run isn't recorded, or it was made on a course with another
    // hash.
    return AuthorRuns::IsUnrecorded(*LocalLevel, *LevelData) ||
           AuthorRuns::IsOutdated(*LocalLevel, GetCourseHash(*LevelData));
}

void LevelEditorScreen::LevelUploaded() {
    const int32_t uploaded = LocalLevel->version;
    // The editor goes on with the next version at once: after 3 is uploaded, the local level is 4,
    // and later edits don't pass for what others play.
    LocalLevel->version = LevelData->version = uploaded + 1;
    SaveLevel(true);
    // Asks first whether the list exists, as there is nothing to clear in one that was never made.
    if (Dialogs::Exists(EditorLevelListUIBase::VIEW)) {
        Dialogs::Get<EditorLevelListUIBase>().ClearUploadedLevels();
    }
    // The cached picture still shows the level as it was before this upload.
    Assets::Instance().levelThumbnailSpriteCache.RemoveSprite(LocalLevel->id);
    TellUploaded(uploaded, uploaded + 1);
    Analytics::LogEvent(Analytics::EVENT_UPLOAD_LEVEL);
}

// Ranked uploads pass the same number twice, as their version doesn't move on.
void LevelEditorScreen::TellUploaded(int32_t version, int32_t newVersion) {
    const std::string text =
        Localization::Get("level_upload_success", version, newVersion, YesOrNo(LocalLevel->privateLevel));
    AlertController::Instance().Open(text, {AlertButton::Ok()});
}

// --- The canvas -------------------------------------------------------------------------------------------

void LevelEditorScreen::ResetZoom() {
    canvas->ResetZoom();
    ShowStep(Localization::Get("zoom_reset"));
}

void LevelEditorScreen::SetupTrajectory() {
    std::deque<Vector2>& trajectory = Screens::Instance().Game().Trajectory;
    // With no new run, the canvas keeps what it shows.
    if (trajectory.empty()) return;
    canvas->ShowTrajectory({trajectory.begin(), trajectory.end()});
    // Cleared once the canvas has its own copy of the points, so that one run isn't shown again at
    // the next opening.
    trajectory.clear();
}

void LevelEditorScreen::ClearTrajectory() {
    canvas->HideTrajectory();
    ShowStep(Localization::Get("trajectory_cleared"));
}

// --- What lies over it ------------------------------------------------------------------------------------

void LevelEditorScreen::UpdateUI() {
    // A closed UI isn't refreshed.
    if (UI() && UI()->IsOpen()) UI()->UpdateUI();
}

void LevelEditorScreen::UpdateScriptEditor() {
    if (ScriptEditorUIBase* scripts = OpenScriptEditor()) scripts->UpdateUI();
}

void LevelEditorScreen::ShowStep(const std::string& text) {
    if (UI() && UI()->stepToast) UI()->stepToast->Show(text);
}

void LevelEditorScreen::ShowHistoryStep(std::string_view icon, const std::string& key) {
    // The icon is written as a sprite tag inside the text, so the toast shows it in the same line.
    const std::string text = "<sprite name=\"" + std::string(icon) + "\"> " + Localization::Get(key);
    ShowStep(text);
    ScriptEditorUIBase* scripts = OpenScriptEditor();
    // Shown in both places, since an open script editor has a toast of its own.
    if (scripts && scripts->stepToast) scripts->stepToast->Show(text);
}

}
