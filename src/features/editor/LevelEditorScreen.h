// What the screens of both editors have in common: the level that is edited, its life in the list of own
// levels, and the way to test play and back.
//
// The game is that of the screen on which levels are played: while one and the same level is shown, and
// nobody has edited it, it stays built from screen to screen. The history of its changes stays in any case.
//
// A change is written a second after it was made, together with all that came since, without holding up a
// frame; at once when the level, the editor or the program is left. What couldn't be written, say on a full
// disk, is tried again each time, and no other level takes its place before.
#pragma once

#include <optional>

#include "src/client/render/GameRenderer.h"
#include "src/client/session/Screen.h"
#include "src/features/editor/EditorCanvas.h"
#include "src/features/editor/EditorDialogs.h"
#include "src/features/editor/EditorUIBase.h"
#include "src/features/editor/LevelSettings.h"
#include "src/shared/game/Game.h"
#include "src/shared/level/LevelData.h"
#include "src/shared/level/LocalLevel.h"

namespace Brastel {

class LevelEditorScreen : public EditorScreenBase {
public:
    // The one that is open. For dialogs that serve both editors; MissingValueError while none is.
    static LevelEditorScreen& Current();
    static LevelEditorScreen* FindOpen();

    void Open() override;
    void Open(std::shared_ptr<Brastel::LocalLevel> localLevel, std::shared_ptr<Brastel::LevelData> levelData)
        override;
    void Close(
        const std::shared_ptr<Brastel::LevelData>& nextScreenLevelData,
        std::function<void()> callback = nullptr) override;
    void OnCreate() override;

    // --- The level
    void OpenLevel(
        std::shared_ptr<Brastel::LocalLevel> localLevel, std::shared_ptr<Brastel::LevelData> levelData);
    void NewLevel();
    void SaveLevel(bool setUpdateDate);  // within a second; with a new date when it was edited
    // Now, if the file isn't the level yet. False when that fails, which the player is told.
    bool SavePendingLevel();
    void SaveLevelAsNew();
    void DeleteLevel();  // the newest other that can be read opens in its place, or a new one
    bool CheckKind(bool isRavuLevel) const;  // whether such levels are of this editor; an alert says of which
    virtual bool CheckLevel();               // whether it may be played and uploaded; a toast says why not
    void UploadLevel();
    void UploadRankedLevel();
    // Whether the author's run is none for others: the level has changed since, or now allows the replays of
    // which it has none.
    bool HasOutdatedRun() const;
    void PlayLevel();

    // After a change of the settings.
    virtual void UpdateTheme();
    virtual void UpdateLevelProperties() = 0;
    // What the author has copied, if it is one terrain alone, whose look the settings can take over.
    virtual std::shared_ptr<RavuObjectData> CopiedTerrain() const { return nullptr; }

    // --- The history
    // Makes the changes since the last step one, under the key of the text that names it.
    virtual void RegisterChange(const std::string& key, bool save) = 0;
    // The settings are others than they were.
    virtual void RegisterSettingsChange(const LevelSettings& before) = 0;
    virtual bool CanUndo() const = 0;
    virtual bool CanRedo() const = 0;
    virtual void Undo() = 0;
    virtual void Redo() = 0;

    // --- The canvas
    virtual void ChangeToCameraPan() = 0;
    virtual void ShowEditorInfo() = 0;  // marks, areas and links that aren't part of the level
    virtual void HideEditorInfo() = 0;
    void StartThumbnailSelection() {
        if (EditorUIBase* ui = UI()) ui->StartThumbnailSelection();
    }
    void ResetZoom();
    void SetupTrajectory();  // shows the way of the last test play
    void ClearTrajectory();
    virtual void OnPointerDown(const PointerEvent& event) = 0;
    virtual void OnDrag(const PointerEvent& event) = 0;
    virtual void OnPointerUp(const PointerEvent& event) = 0;
    virtual void OnScroll(const PointerEvent& event) { canvas->Scroll(event); }

    std::shared_ptr<Brastel::LocalLevel> LocalLevel;
    std::shared_ptr<Brastel::LevelData> LevelData;

    Ref<Game> game;
    Ref<GameRenderer> gameRenderer;
    Ref<GameCamera> gameCamera;
    Ref<EditorCanvas> canvas;

protected:
    // --- What the editors do in their own ways
    virtual EditorUIBase* UI() = 0;                      // null where the program has no such view
    virtual ScriptEditorUIBase* OpenScriptEditor() = 0;  // null while it is closed
    virtual std::string& LastLevelId() = 0;              // in the local data
    virtual std::shared_ptr<Brastel::LevelData> CreateLevelData() = 0;
    virtual bool HasSelection() const = 0;
    virtual void ClearSelection() = 0;
    // The two halves of opening a level. The first forgets what belongs to another one.
    virtual void ResetState() = 0;
    virtual void InitializeState() = 0;
    virtual void HideMarks() = 0;  // of the selection, as the screen closes
    // Where the player went to try the level from, else around the start, if there is one.
    void PlaceView(const Vector2* start);

    // Ends what a pointer or a panel has under way, as if it had been released.
    virtual void EndGestures() = 0;
    virtual void PrepareToStore() {}  // before each save

    bool ShowsLevel() const { return game->levelData && game->levelData == LevelData; }
    void ShowStep(const std::string& text);  // a short note, also over the scripts
    // Names a step that was taken back or put in force again.
    void ShowHistoryStep(std::string_view icon, const std::string& key);
    void UpdateUI();
    void UpdateScriptEditor();

private:
    void Listen(bool value);
    bool LeaveLevel();  // false when it couldn't be saved
    void OpenLastLevel();
    void ShowOpened();
    Routine SaveSoon();
    using Uploader =
        void (*)(const Brastel::LocalLevel&, std::function<void()> end, std::function<void()> onOutdated);
    void UploadWith(Uploader upload, std::function<void()> end);  // or asks for another version
    void UploadAfterQuestions(std::function<void()> upload);
    void AskAboutRun(std::function<void()> upload);
    void ConfirmUpload(std::function<void()> upload);
    void LevelUploaded();
    void TellUploaded(int32_t version, int32_t newVersion);

    RoutineHandle pendingSave;
    int changeCount = 0, savedChangeCount = 0;  // equal when the file is the level
    bool isEdited = false;                      // since the game was built from it

    struct View {
        Vector2 position;
        float orthographicSize;
    };
    std::optional<View> leftView;  // until the player is back
};
DESCRIBE(LevelEditorScreen, game, gameRenderer, gameCamera, canvas)

}
