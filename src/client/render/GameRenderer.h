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
//     Shutdown()            before the game goes
// Who adds entities later calls AddEntityView, and RemoveEntityView before they are destroyed.
#pragma once

#include "engine/widgets/Label.h"
#include "src/client/animation/AnimController.h"
#include "src/client/render/GameCamera.h"
#include "src/shared/game/IEntityView.h"

namespace Brastel {

class SmoothMotion;

class GameRenderer final : public Component {
public:
    void Initialize();
    void Shutdown();
    void ResetState();  // what the game asks for at this moment counts as done
    void ResetOnGameEnded();
    void ResetOnReplaySeek();
    void Render(bool updateState);
    void ShowEditorInfo();
    void HideEditorInfo();

    IEntityView* GetEntityView(const Entity& entity) const;  // none that is listed
    IEntityView* AddEntityView(const Entity& entity);
    IEntityView* GetOrAddEntityView(const Entity& entity);
    void RemoveEntityView(const Entity& entity);

    // Gives it cinematic bars and a panel for texts, as elements of the interface. Without, it shows neither.
    void AddOverlays(Object& parent);

    Ref<Game> game;
    Ref<GameCamera> gameCamera;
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

    // What the game asked for when this last looked.
    std::string soundId, musicId, gameText;
    bool cinematic = false;
    int32_t panCameraToEntityId = 0;
    RoutineHandle gameTextRoutine;
};
DESCRIBE(GameRenderer, game, gameCamera)

}
