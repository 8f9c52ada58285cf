// The rules of the game, its camera, its sounds, and what covers the screen.
#include <algorithm>
#include <cmath>

#include "engine/renderers/TransitionOverlay.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/GameScripts.h"
#include "src/shared/game/GameStage.h"
#include "src/shared/game/scripts/RavuScriptActionInstance.h"
#include "src/shared/level/scripts/TransitionType.h"

namespace Brastel {

namespace {

using Running = RavuScriptActionInstance;

// --- Rules

void FinishGame(Running& running, const GameFinishRavuScriptAction&) {
    running.GetGame().End();
    // An action that has only a start function must say itself that it is done; those with an
    // update leave that to FinishAfterDuration.
    running.finished = true;
}

void SetInputEnabled(Running& running, const SetInputEnabledRavuScriptAction& action) {
    running.GetGame().inputEnabled = action.enabled->GetBool(running.context);
    running.finished = true;
}

void SetTimerEnabled(Running& running, const SetTimerEnabledRavuScriptAction& action) {
    running.GetGame().timerEnabled = action.enabled->GetBool(running.context);
    running.finished = true;
}

// Without time no step would come that could bring it back. So a curve that swings too far stops before, and
// who asks for no time at all gets a little.
constexpr float LEAST_TIME_SCALE = 0.01f, LEAST_ON_THE_WAY = 0.1f;

void StartTimeScale(Running& running, const TimeScaleRavuScriptAction& action) {
    // The way starts from the scale in force now. Start, end, duration and easing are read once,
    // so variables that change later do not bend a change under way.
    running.startFloat = running.GetGame().timeScale;
    running.endFloat = action.timeScale->GetFloat(running.context);
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
}

void UpdateTimeScale(Running& running, const TimeScaleRavuScriptAction&) {
    const float start = running.startFloat, end = running.endFloat;
    const float scale = start + running.Progress() * (end - start);
    // From 1 to 0.5 the least is 0.1, so only a curve that swings far below its end is held. From
    // 1 to 0.05 it is 0.05, so the end can be reached. From 1 to 0 it is 0.01.
    const float least = std::max(std::min({LEAST_ON_THE_WAY, start, end}), LEAST_TIME_SCALE);
    // An infinite or undefined value is skipped and the last good scale stays, as it would
    // otherwise spread into everything that is timed by it.
    if (std::isfinite(scale)) running.GetGame().timeScale = std::max(scale, least);
    running.FinishAfterDuration();
}

// --- Texts

void SetCinematic(Running& running, const SetCinematicRavuScriptAction& action) {
    running.GetGame().cinematic = action.enabled->GetBool(running.context);
    running.finished = true;
}

void ShowGameText(Running& running, const GameTextShowRavuScriptAction& action) {
    std::string text = action.text->GetString(running.context).value_or("");
    // Used twice: the game gets it along with the text, and WaitForEnd measures the action by it.
    running.duration = action.duration->GetFloat(running.context);
    running.GetGame().SetGameText(std::move(text), running.duration);
}

void ShowDialog(Running& running, const DialogShowRavuScriptAction& action) {
    // A value of the wrong kind has been reported by GetString and shows as an empty text; the
    // action still runs for its duration.
    std::string text = action.text->GetString(running.context).value_or("");
    Vector2 position = action.position->GetVector(running.context);
    bool reverseDirection = action.reverseDirection->GetBool(running.context);
    running.duration = action.duration->GetFloat(running.context);
    running.GetGame().ShowDialog(text, position, reverseDirection, running.duration);
}

template <class Action>
void WaitForEnd(Running& running, const Action&) {
    // The start has done all the work; this only keeps the action unfinished until its time is
    // over.
    running.FinishAfterDuration();
}

// --- Camera. The game's own view and that of the screen, if there is one, go the same way, each from its
// place.

struct Views {
    // Built anew for each use, so the pointers are not kept from one step to the next. The second
    // one is null while the game has no stage.
    explicit Views(const Running& running)
        : views{
              &running.GetGame().view,
              running.GetGame().stage ? running.GetGame().stage->GetView() : nullptr} {}

    template <class Work>
    void ForEach(Work&& work) const {
        // A missing view is skipped but keeps its number, so that the stage's view goes with
        // targets[1] and never with the way of the game's view.
        for (size_t n = 0; n < std::size(views); ++n) {
            if (views[n]) work(*views[n], n);
        }
    }
    GameView* views[2];
};

// Begins a way for each view. There are always two: how much a script does must not hang on who looks.
template <class Start>
void StartWays(Running& running, Vector2 end, Start&& startOf) {
    running.targets.resize(2);
    // Both ways share the end but not the start: each view sets out from where it is, so neither
    // jumps at the first step.
    Views(running).ForEach([&](const GameView& view, size_t n) {
        running.targets[n].startVector = startOf(view);
        running.targets[n].endVector = end;
    });
}

Vector2 PlaceOnWay(const Running& running, size_t view) {
    const RavuActionTarget& way = running.targets[view];
    // From (0, 0) to (10, 4) with a progress of 0.5 this is (5, 2). A progress outside 0 to 1
    // would lead beyond the ends, and this does not hold it back.
    return way.startVector + (way.endVector - way.startVector) * running.Progress();
}

void StartPan(Running& running, const CameraPanRavuScriptAction& action) {
    StartWays(running, action.position->GetVector(running.context), [](const GameView& view) {
        return view.Position();
    });
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
    // Comes after all operands are read, so an error thrown by one of them leaves the camera
    // following as before.
    Views(running).ForEach([](GameView& view, size_t) { view.StopFollow(); });
}

void UpdatePan(Running& running, const CameraPanRavuScriptAction&) {
    Views(running).ForEach([&](GameView& view, size_t n) {
        Vector2 place = PlaceOnWay(running, n);
        // A place that is not finite is skipped and the view stays where it was. Bounds apply only
        // to a view that has them switched on, so the two views may end in different places.
        if (place.IsFinite()) view.SetPosition(view.Clamp ? view.ClampToBounds(place) : place);
        // Repeated in each step because another script may have started following in the meantime,
        // and both would then move the view. A pan under way thus wins over FollowPlayer.
        view.StopFollow();
    });
    running.FinishAfterDuration();
}

void FollowPlayer(Running& running, const CameraFollowPlayerRavuScriptAction&) {
    Views(running).ForEach([](GameView& view, size_t) { view.StartFollow(); });
    running.finished = true;
}

template <class Action>
void StartZoom(Running& running, const Action& action) {
    // Unlike a pan, there is one start for both views, taken from the game's own. The stage's view
    // gets that same size from the first step on.
    running.startFloat = running.GetGame().view.OrthographicSize();
    // One template serves both actions: the one that resets has no viewportSize, which is settled
    // when compiling, and so it goes to the default size.
    if constexpr (requires { action.viewportSize; }) {
        running.endFloat = action.viewportSize->GetFloat(running.context);
    } else {
        running.endFloat = GameView::DEFAULT_ORTHOGRAPHIC_SIZE;
    }
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
}

template <class Action>
void UpdateZoom(Running& running, const Action&) {
    float size = running.startFloat + running.Progress() * (running.endFloat - running.startFloat);
    // A size that is not finite is never set; the views keep the one from the step before.
    if (std::isfinite(size)) {
        Views(running).ForEach([size](GameView& view, size_t) { view.SetOrthographicSize(size); });
    }
    running.FinishAfterDuration();
}

template <class Action>
void StartOffset(Running& running, const Action& action) {
    Vector2 end;
    // The same choice as in StartZoom: an action without an offset of its own leads back to the
    // default one, which the game's view supplies for both.
    if constexpr (requires { action.offset; }) {
        end = action.offset->GetVector(running.context);
    } else {
        end = running.GetGame().view.GetDefaultCameraOffset();
    }
    StartWays(running, end, [](const GameView& view) { return view.Offset; });
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
}

template <class Action>
void UpdateOffset(Running& running, const Action&) {
    Views(running).ForEach([&](GameView& view, size_t n) {
        Vector2 offset = PlaceOnWay(running, n);
        if (offset.IsFinite()) view.Offset = offset;
    });
    running.FinishAfterDuration();
}

void StartCameraShake(Running& running, const CameraShakeRavuScriptAction& action) {
    float strength = action.strength->GetFloat(running.context);
    float roughness = action.roughness->GetFloat(running.context);
    float fadeIn = action.fadeIn->GetFloat(running.context);
    float fadeOut = action.fadeOut->GetFloat(running.context);
    running.duration = action.duration->GetFloat(running.context);
    // Only the shaking needs a stage. The operands above are evaluated in any case, so a script
    // reads the same values and takes the same time without one.
    if (const Ref<GameStage>& stage = running.GetGame().stage) {
        stage->Shake(strength, roughness, fadeIn, fadeOut, running.duration);
    }
}

// --- Sound

void PlaySound(Running& running, const PlaySoundRavuScriptAction& action) {
    // Set first because an unknown sound leaves early below, and the action would otherwise never
    // end.
    running.finished = true;
    std::shared_ptr<const AudioPreset> preset =
        AudioCollection::Current().FindSound(action.sound->GetSound(running.context).value_or(""));
    bool loop = action.loop->GetBool(running.context);
    float fadeIn = action.fadeIn->GetFloat(running.context);
    // An unknown sound ends here, before volume and pitch are evaluated and before an id is given
    // out, so the script's lastAudioInstanceId still names the sound before.
    if (!preset) return;
    ScriptSound sound{.preset = preset, .loop = loop, .fadeIn = fadeIn};
    sound.volume = action.volume->GetFloat(running.context);
    sound.pitch = action.pitch->GetFloat(running.context);
    // Whether or not anybody hears it.
    Game& game = running.GetGame();
    // Counts up once and stores the result twice: after 7, both this sound and the script's
    // context get 8. The script can later hand that number to StopSound.
    sound.id = running.context.scriptContext->lastAudioInstanceId = ++game.lastAudioInstanceId;
    game.AddAudioInstance(sound.id);
    if (game.stage) game.stage->PlaySound(sound);
}

void StopSound(Running& running, const StopSoundRavuScriptAction& action) {
    int32_t id = action.soundInstance->GetInt(running.context);
    float fadeOut = action.fadeOut->GetFloat(running.context);
    if (const Ref<GameStage>& stage = running.GetGame().stage) stage->StopSound(id, fadeOut);
    running.finished = true;
}

void PlayMusic(Running& running, const PlayMusicRavuScriptAction& action) {
    std::string id = action.music->GetMusic(running.context).value_or("");
    std::shared_ptr<const AudioPreset> preset = AudioCollection::Current().FindMusic(id);
    const Ref<GameStage>& stage = running.GetGame().stage;
    // A known piece or "_none" counts as a change, even with no stage to play it. Any other name
    // without a preset changes neither the flag nor the music.
    if (preset || id == "_none") running.GetGame().scripts->hasChangedMusic = true;
    // For "_none" the preset may be null, so PlayMusic of the stage has to accept that.
    if (stage && (preset || id == "_none")) stage->PlayMusic(preset);
    running.finished = true;
}

// --- Transitions

CoverPart PartOf(TransitionType type) {
    switch (type) {
        case TransitionType::FADE:
        case TransitionType::LINEAR_LEFT:
        case TransitionType::LINEAR_RIGHT:
            return CoverPart::FULL;
        case TransitionType::CIRCLE:
            return CoverPart::CIRCLE;
        case TransitionType::RECTANGLE:
        case TransitionType::VERTICAL_CURTAIN:
        case TransitionType::HORIZONTAL_CURTAIN:
            return CoverPart::RECTANGLE;
    }
    // Reached by numbers that TransitionType does not list, since GetTransition hands them on
    // unchecked.
    return CoverPart::NONE;
}

template <class Action>
void StartTransition(Running& running, const Action& action) {
    running.transitionType = action.transitionType->GetTransition(running.context);
    Color color = action.color->GetColor(running.context);
    running.duration = action.duration->GetFloat(running.context);
    running.easingType = action.easing->GetEasing(running.context);
    const Ref<TransitionOverlay>& overlay = running.GetGame().transitionOverlay;
    // All fields of the running action are set by now, so without an overlay it still lasts as
    // long as it would with one.
    if (!overlay) return;
    overlay->GetObject().SetActive(true);
    overlay->color = color;
    overlay->part = PartOf(TransitionType(running.transitionType));
    // Cover writes only what its own type needs. Without this, a circle after a linear transition
    // would stay shifted, and one after a rectangle would keep its turned hole.
    overlay->offset = {};
    overlay->holeAngle = 0;
    overlay->covers = std::is_same_v<Action, TransitionInRavuScriptAction>;
}

// Null while a later transition shows another part. Those of the same part move it together, and what one has
// uncovered, an older one may still cover.
TransitionOverlay* FindOverlay(const Running& running, bool covers) {
    TransitionOverlay* overlay = running.GetGame().transitionOverlay.Get();
    // A transition in may write to the overlay whatever its part, if the latest one to start was a
    // transition out. For example, a circle still closing goes on after a fade out has begun.
    if (!overlay || (covers && !overlay->covers)) return overlay;
    // Fades and linear transitions share CoverPart::FULL and so move the overlay together. A
    // circle gets null once a rectangle that covers has started, and its steps then change
    // nothing.
    return overlay->part == PartOf(TransitionType(running.transitionType)) ? overlay : nullptr;
}

// `coverage`: from 0, all can be seen, to 1.
void Cover(TransitionOverlay& overlay, TransitionType type, float coverage, float progress) {
    // Undoes what a fade or the end of a transition out has left; only FADE sets another value
    // below.
    overlay.opacity = 1;
    Vector2 size = overlay.Size();
    // With a size of (8, 6) the diagonal is 10, so a coverage of 0 opens 10, 0.25 opens 7.5 and 1
    // closes the hole.
    float open = size.Length() * (1 - coverage);  // wide enough for a hole at any angle
    switch (type) {
        case TransitionType::FADE:
            overlay.opacity = coverage;
            break;
        case TransitionType::LINEAR_LEFT:
            // With a width of 8 the offset runs from -8, just beside the screen, over -6 at a
            // quarter to 0, where all is covered. LINEAR_RIGHT mirrors this from 8 to 0.
            overlay.offset = {size.x * coverage - size.x, 0};
            break;
        case TransitionType::LINEAR_RIGHT:
            overlay.offset = {size.x - size.x * coverage, 0};
            break;
        case TransitionType::CIRCLE:
            overlay.holeSize = {open, open};
            break;
        case TransitionType::RECTANGLE:
            overlay.holeSize = {open, open};
            // Follows the progress and not the coverage, so the hole turns the same way whether it
            // opens or closes.
            overlay.holeAngle = -90 * progress;
            break;
        case TransitionType::VERTICAL_CURTAIN:
            // Only the height shrinks while the hole stays as wide as the screen;
            // HORIZONTAL_CURTAIN does the same with the width.
            overlay.holeSize = {size.x, size.y * (1 - coverage)};
            break;
        case TransitionType::HORIZONTAL_CURTAIN:
            overlay.holeSize = {size.x * (1 - coverage), size.y};
            break;
    }
}

void UpdateTransitionIn(Running& running, const TransitionInRavuScriptAction&) {
    float progress = running.Progress();
    if (TransitionOverlay* overlay = FindOverlay(running, true)) {
        Cover(*overlay, TransitionType(running.transitionType), progress, progress);
    }
    // The overlay stays as the last step left it, so the screen remains covered after the action
    // until something else changes it.
    running.FinishAfterDuration();
}

void UpdateTransitionOut(Running& running, const TransitionOutRavuScriptAction&) {
    auto type = TransitionType(running.transitionType);
    // The cover leaves on the other side: it keeps its way.
    if (type == TransitionType::LINEAR_LEFT) {
        // With a width of 8, LINEAR_LEFT came in from -8 to 0. Going out as LINEAR_RIGHT while the
        // coverage falls from 1 to 0, it moves on from 0 to 8 instead of turning back. Both have
        // the same part, so FindOverlay is not affected.
        type = TransitionType::LINEAR_RIGHT;
    } else if (type == TransitionType::LINEAR_RIGHT) {
        type = TransitionType::LINEAR_LEFT;
    }
    float progress = running.Progress();
    // Must come before the overlay is changed: the check of finished below has to know already in
    // this step that it is the last one.
    running.FinishAfterDuration();
    if (TransitionOverlay* overlay = FindOverlay(running, false)) {
        // Coverage runs backwards here, from 1 to 0, while the progress for the turning hole still
        // runs forwards.
        Cover(*overlay, type, 1 - progress, progress);
        if (running.finished) overlay->opacity = 0;  // a larger window would see its edges
    }
}

}

std::span<const RavuActionKind> ScreenActions() {
    using Type = RavuScriptActionType;
    // Static, because the span returned only points at the table. A row with one function acts
    // once at its start; a second function is the update. Templates appear once for each action
    // type they serve.
    static constexpr RavuActionKind KINDS[] = {
        Kind<FinishGame>(Type::GAME_FINISH),
        Kind<SetInputEnabled>(Type::SET_INPUT_ENABLED),
        Kind<SetTimerEnabled>(Type::SET_TIMER_ENABLED),
        Kind<StartTimeScale, UpdateTimeScale>(Type::TIME_SCALE),
        Kind<SetCinematic>(Type::SET_CINEMATIC),
        Kind<ShowGameText, WaitForEnd<GameTextShowRavuScriptAction>>(Type::GAME_TEXT_SHOW),
        Kind<ShowDialog, WaitForEnd<DialogShowRavuScriptAction>>(Type::DIALOG_SHOW),
        Kind<StartPan, UpdatePan>(Type::CAMERA_PAN),
        Kind<FollowPlayer>(Type::CAMERA_FOLLOW_PLAYER),
        Kind<StartZoom<CameraZoomRavuScriptAction>, UpdateZoom<CameraZoomRavuScriptAction>>(
            Type::CAMERA_ZOOM),
        Kind<StartZoom<CameraZoomResetRavuScriptAction>, UpdateZoom<CameraZoomResetRavuScriptAction>>(
            Type::CAMERA_ZOOM_RESET),
        Kind<StartOffset<CameraOffsetRavuScriptAction>, UpdateOffset<CameraOffsetRavuScriptAction>>(
            Type::CAMERA_OFFSET),
        Kind<StartOffset<CameraOffsetResetRavuScriptAction>, UpdateOffset<CameraOffsetResetRavuScriptAction>>(
            Type::CAMERA_OFFSET_RESET),
        Kind<StartCameraShake, WaitForEnd<CameraShakeRavuScriptAction>>(Type::CAMERA_SHAKE),
        Kind<PlaySound>(Type::PLAY_SOUND),
        Kind<StopSound>(Type::STOP_SOUND),
        Kind<PlayMusic>(Type::PLAY_MUSIC),
        Kind<StartTransition<TransitionInRavuScriptAction>, UpdateTransitionIn>(Type::TRANSITION_IN),
        Kind<StartTransition<TransitionOutRavuScriptAction>, UpdateTransitionOut>(Type::TRANSITION_OUT),
    };
    return KINDS;
}

}
