// The presentation of one running game: shows its entities through their views, and does what scripts ask
// for: sounds, music, texts, cinematic bars and pans of the camera.
//
// It compares what the game asks for with what it did last, so a run that is simulated again is shown again.
// The host calls:
//     Initialize()          once the level is built
//     ResetState()          after every Game::ResetState
//     Render(true)          in every frame; with false nothing that scripts ask for happens, say in a seek
//     ResetOnGameEnded()    at the end of a run
//     ResetOnReplaySeek()   after a jump in a replay
//     SkipSteps(steps)      for steps that nobody is to see
//     Shutdown()            before the game goes
// Who adds entities later calls AddEntityView, and RemoveEntityView before they are destroyed.
#pragma once

#include <functional>

#include "engine/content/Template.h"
#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/client/audio/AudioInstance.h"
#include "src/client/render/GameCamera.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/game/IEntityView.h"

namespace Brastel {

class CharacterEntity;
class CharacterEntityView;
class GameDialog;
class SmoothMotion;
struct LevelData;
struct ObjectTileData;

class GameRenderer final : public GameStage {
public:
    // What every screen does with its level, around its own work.
    void PrepareLevel(const std::shared_ptr<LevelData>& level);  // shows what lies behind it
    // Builds it, unless the screen before has left it, and gives the character at its start; null without.
    CharacterEntity* BuildLevel(const std::shared_ptr<LevelData>& level);
    // The level stays when the next screen shows the very same one.
    void LeaveLevel(const std::shared_ptr<LevelData>& nextScreenLevelData, CharacterEntity* character);

    // A character that somebody else moves, beside the own one and as a ghost. On levels of tiles it takes
    // over the settings of the one that the level has.
    CharacterEntityView& AddGhost(
        const std::string& displayName, bool noSound, const std::shared_ptr<const ObjectTileData>& tileData);

    void Initialize();
    void Shutdown();
    void ResetState();  // what the game asks for at this moment counts as done
    void ResetOnGameEnded();
    void ResetOnReplaySeek();
    void Render(bool updateState);
    // By which the clock of whoever plays or shows the game goes. Once the run is over no script can stop it.
    float ClockScale() const;
    // Has the game take steps unseen. What it asks for at once isn't done, but sounds without an end are
    // heard from then on.
    void SkipSteps(const std::function<void()>& steps);
    void StepUnseen();   // after each of them: what lasts is done all the same
    void GoOnPanning();  // after the last one: the camera may still be on its way
    void ShowEditorInfo();
    void HideEditorInfo();

    IEntityView* GetEntityView(const Entity& entity) const;  // null unless it is listed
    IEntityView* AddEntityView(const Entity& entity);
    IEntityView* GetOrAddEntityView(const Entity& entity);
    void RemoveEntityView(const Entity& entity);

    // What object scripts ask for at once
    GameView* GetView() override { return gameCamera.Get(); }
    void Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration) override;
    void PlaySound(const ScriptSound& sound) override;
    void StopSound(int32_t id, float fadeOut) override;
    void PlayMusic(const std::shared_ptr<const AudioPreset>& preset) override;
    void ShowDialog(
        const std::string& text, Vector2 position, bool reverseDirection, float duration) override;
    void ClearDialogs() override;
    void ShowMessage(const std::string& text) override;

    // Gives it cinematic bars and a panel for texts, as elements of the interface. Without, it shows neither.
    void AddOverlays(Object& parent);

    Ref<Game> game;
    Ref<GameCamera> gameCamera;
    std::shared_ptr<Template> gameDialogPrefab;
    Ref<AnimController> cinematicAnimController, gameTextAnimController;
    Ref<Label> gameTextLabel;

private:
    template <class Call>
    void ForViews(Call&& call);
    void HideOverlays();
    void UpdateState();
    void UpdateSound();
    void UpdateMusic();
    void UpdateCinematic();
    void UpdateCameraPan();
    void UpdateGameText();
    Routine ShowGameText(std::string text, float duration);
    void SmoothWhatMoves();
    void Smooth(Object& moving);
    void SnapMotions();

    std::vector<Ref<IEntityView>> entityViews;
    std::vector<Ref<SmoothMotion>> motions;  // of what has moved so far
    std::vector<Ref<GameDialog>> gameDialogs;
    std::vector<std::pair<int32_t, AudioInstance>> scriptSounds;  // by the game's own numbers
    bool isUnseen = false;
    std::vector<ScriptSound> unheardLoops;

    // What the game asked for when this last looked.
    std::string soundId, musicId, gameText;
    bool cinematic = false;
    int32_t panCameraToEntityId = 0;
    Vector2 panGoal;
    double panEnd = 0;  // when the camera is there, as the game's `elapsed`; 0: it goes nowhere
    RoutineHandle pan, gameTextRoutine;
};
DESCRIBE(GameRenderer, game, gameCamera, gameDialogPrefab)

}
