/*
 * Shows a character's state as pose, effects, trails and sounds. Render compares the entity with
 * seen, the copy of what has been shown already, and reacts to the differences; the resets bring
 * seen up to date without playing them. Cosmetics arrive late and may be missing, so each is
 * tested before use and must be brought into the current look when it comes. Ghost, watched and
 * team settings change colours and layers on top of that, and decide how sounds are played.
 */
#include "src/client/render/character/CharacterEntityView.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/RichText.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SmoothMotion.h"
#include "engine/renderers/SortingGroup.h"
#include "src/client/render/GameDialog.h"
#include "src/client/render/ParticleEffects.h"
#include "src/client/render/entities/CourseMarkerViews.h"
#include "src/client/render/entities/PadViews.h"
#include "src/client/ui/debug/DebugUtils.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/Game.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/game/entities/Pads.h"
#include "src/shared/records/GameSettings.h"

namespace Brastel {

REGISTER_COMPONENT(CharacterEntityView)

namespace {

constexpr float TRAIL_AFTER_LANDING = 0.1f;  // seconds
constexpr Vector2 REVIVE_PLACE{0, 0.8f};
constexpr float REVIVE_ANGLE = 25, REVIVE_SCALE = 0.5f;
constexpr Color GHOST_COLOR{0.92f, 1, 1.12f, 0.6f};
constexpr float TEAM_GLOW = 0.5f;

// Whether the event happened again; one that was undone, by a jump back in time, is only taken over.
bool HappenedAgain(Sequence& seen, const Sequence& now) {
    // However often the counter rose between two frames, it counts as one event: from 5 to 7 gives
    // one sound. From 5 back to 3 gives none, but 3 is remembered, so a later 4 is new again.
    bool happened = seen.Value != now.Value && now.Newer(seen.Value);
    seen.Value = now.Value;
    return happened;
}

template <class T>
bool Changed(T& seen, const T& now) {
    // A change is reported once, as the new value is taken over at once. Callers that need the old
    // value must read it before.
    if (seen == now) return false;
    seen = now;
    return true;
}

// Light and rim are for players to find themselves in a level.
bool IsInMenu(int layer) { return layer == RenderLayerNamed("GamePreview"); }
void ShowRim(Object& part, bool value) {
    if (part.name == "rim") part.SetActive(value);
    for (Object* child : part.Children()) ShowRim(*child, value);
}

// Slightly cooler and half there, or as it was before. What it wears and its team can still be told.
void LookLikeGhost(Renderer& renderer, bool value) {
    constexpr Color G = GHOST_COLOR;
    const Color color = renderer.GetColor();
    // Dividing undoes the multiplication, so the two must alternate: tinted twice, an opacity of 1
    // would be 0.36 instead of 0.6. The limit is for an opacity set in between: 0.9 / 0.6 would
    // give 1.5.
    renderer.SetColor(
        value ? color * G
              : Color{color.r / G.r, color.g / G.g, color.b / G.b, std::min(color.a / G.a, 1.0f)});
}

float Lerp(float from, float to, float share) { return from + (to - from) * share; }
float Share(float value, float from, float to) {
    // Speed 5 between 2 and 8 gives 0.5, speed 1 gives 0 and speed 10 gives 1. The two ends must
    // differ.
    return std::clamp((value - from) / (to - from), 0.0f, 1.0f);
}

bool Has(const std::vector<std::string>& list, const std::string& id) {
    return std::ranges::find(list, id) != list.end();
}

}

// --- Start and resets

void CharacterEntityView::Initialize() {
    EntityView::Initialize();
    ShowAgain();
    ShowPose();  // while the camera flies to it, nothing else does
    nameLabel->SetText(entity->displayName);
}

void CharacterEntityView::Hide(bool nameToo) {
    containerGo->SetActive(false);
    if (nameToo) nameLabel->object->SetActive(false);
}

void CharacterEntityView::ShowAgain() {
    containerGo->SetActive(true);
    nameLabel->object->SetActive(!entity->displayName.empty());
}

void CharacterEntityView::Fade(float name, float body) {
    // A step that nobody sees isn't worth drawing anew.
    const auto set = [](Renderer& renderer, float alpha) {
        const Color color = renderer.GetColor();
        // Compared with the opacity last set, not last asked for, so the small steps of a slow
        // fade add up until they are drawn. The final one may stay up to 0.02 away.
        if (std::abs(color.a - alpha) > 0.02f) renderer.SetColor(color.WithAlpha(alpha));
    };
    set(*nameLabel, name);
    for (const Ref<SpriteRenderer>& part : bodyParts) {
        // A watched ghost stays fully visible, whatever fading is asked for.
        if (part) set(*part, watched ? 1 : body);
    }
}

void CharacterEntityView::ResetState() {
    // With the whole state taken over, nothing that happened before the reset is played in the
    // next frame.
    seen = *entity;
    disableTrailDuration = 0;
    directionTransform->SetLocalScale(Vector3(float(entity->direction), 1, 1));
    directionTransform->SetLocalAngle(entity->spriteRotation);
    offsetTransform->SetLocalPosition(Vector2());
    StandUp();
    if (character) {
        character->ResetState();
        // Needed after death too, since dying hides the medal effects.
        UpdateSkinEffects();
    }
    ClearTrail();
    if (hook) hook->ResetState();
    if (glider) glider->ResetState();
    ClearOwnTrails();
    HideRevival();
    iceParticles->StopAndClear();
    StopLoop(floatingZoneLoopAudioInstance);
    StopLoop(iceLoopAudioInstance);
    // After the transforms have been set, so that smoothing starts from the new pose instead of
    // sliding to it.
    SnapMotion();
}

void CharacterEntityView::ResetOnGameEnded() {
    StopLoop(floatingZoneLoopAudioInstance);
    StopLoop(iceLoopAudioInstance);
}

// What isn't taken over here shows in the next frame: where the jump went to, the character may have died or
// reached another checkpoint.
void CharacterEntityView::ResetOnReplaySeek() {
    // A jump ahead makes the counters newer, and without this the next frame would play their
    // effects although nobody saw the events.
    seen.jumpCounter = entity->jumpCounter;
    seen.bumperCounter = entity->bumperCounter;
    seen.switcherCounter = entity->switcherCounter;
    seen.doubleJumperCounter = entity->doubleJumperCounter;
    seen.hooked = entity->hooked;
    seen.usingSlingshot = entity->usingSlingshot;
    ClearTrail();
    if (hook) {
        hook->ResetState();
        // As hooked already counts as seen, ShowHook will notice no change; the hook has to be
        // opened here, and without its animation.
        if (entity->hooked) hook->OpenImmediate(entity->hookAnchor);
        if (entity->usingSlingshot) hook->OpenImmediate(entity->slingshotAnchor);
    }
    ClearOwnTrails();
    iceParticles->StopAndClear();
}

void CharacterEntityView::ResetOnInterpolationStart() {
    seen.jumpCounter = entity->jumpCounter;
    seen.bumperCounter = entity->bumperCounter;
    seen.switcherCounter = entity->switcherCounter;
    seen.doubleJumperCounter = entity->doubleJumperCounter;
    // Cleared but not stopped, unlike after a seek: what was drawn up to here goes, while a trail
    // in use carries on.
    if (trail) trail->Clear();
    floatingZoneTrail->Clear();
    dashTrail->Clear();
    iceParticles->Clear();
}

// --- The frame

void CharacterEntityView::Render() {
    ShowPose();
    // Before the jumps, because a return to NORMAL clears the trail: a jump in the same frame can
    // then start it again.
    ShowLogicState();
    ShowJumps();
    ShowBooster();
    ShowHook();
    if (HappenedAgain(seen.doubleJumperCounter, entity->doubleJumperCounter)) {
        ActivateClosest<DoubleJumperEntityView, DoubleJumperEntity>();
    }
    ShowLaps();
    ShowFan();
    ShowDash();
    ShowFloatingZone();
    ShowIce();
    ShowCheckpoint();
    if (HappenedAgain(seen.gravityPortalCounter, entity->gravityPortalCounter)) {
        ActivateClosest<GravityPortalEntityView, GravityPortalEntity>();
    }
    ShowSlingshot();
    if (HappenedAgain(seen.clearTrailCounter, entity->clearTrailCounter)) {
        ClearTrail();
        SnapMotion();
    }
    // Comes after the steps that start or keep the trail, so it judges what they have decided for
    // this frame.
    StopTrailOnceLanded();
    DebugUtils::DrawArrow(entity->pos, entity->velocity, {1, 0, 0}, 0.25f, 30);
}

void CharacterEntityView::ShowPose() {
    directionTransform->SetLocalScale(Vector3(float(entity->direction), 1, 1));
    directionTransform->SetLocalAngle(entity->spriteRotation);
    // The cosine of the slope, if both vectors have length 1: 1 on flat ground, 0.5 on a slope of
    // 60 degrees. The curve turns it into how deep the body is moved towards the ground.
    float steepness = Dot(entity->groundNormal, -entity->gravityDir);
    float depth = entity->onGround ? VERTICAL_OFFSET_FACTOR * verticalOffsetCurve.At(steepness) : 0;
    offsetTransform->SetLocalPosition(Vector2(0, -depth));
}

void CharacterEntityView::ShowLogicState() {
    // Read first, as Changed overwrites it.
    CharacterLogicState before = seen.logicState;
    if (!Changed(seen.logicState, entity->logicState)) return;
    // Whoever was dead comes back at another place, and the smoothing must not draw the way there.
    if (before == CharacterLogicState::DEAD || before == CharacterLogicState::REVIVE) SnapMotion();
    switch (entity->logicState) {
        case CharacterLogicState::NORMAL:
            StandUp();
            if (character) {
                character->ResetState();
                // Brings back the medal effects that were hidden at death.
                UpdateSkinEffects();
            }
            disableTrailDuration = 0;
            ClearTrail();
            HideRevival();
            // NORMAL is also entered from other states, for example after WON, and then there is
            // no revival to celebrate.
            if (before == CharacterLogicState::DEAD || before == CharacterLogicState::REVIVE) {
                reviveParticles->Play();
                PlaySound(reviveAudioPreset);
            }
            break;
        case CharacterLogicState::WON:
            if (auto* flag = FindClosestView<EndFlagEntityView, EndFlagEntity>()) {
                flag->ActivateFinish(ghost, noSound);
            }
            break;
        case CharacterLogicState::DEAD:
            if (character) character->Die();
            HideSkinEffects();
            // The renderer is switched off, not the object: whether the object is active depends
            // on team, watching and menu. StandUp switches the renderer on again.
            glowGo->GetInTree<Renderer>(true)->SetEnabled(false);
            if (glider) glider->ResetState();
            if (hook) hook->ResetState();
            if (trail) trail->StopTrail();
            disableTrailDuration = 0;
            // The dash trail isn't missing here: ShowDash ends it later in the same frame, since
            // IsOut now holds.
            floatingZoneTrail->StopTrail();
            StopLoop(floatingZoneLoopAudioInstance);
            StopLoop(iceLoopAudioInstance);
            break;
        case CharacterLogicState::REVIVE:
            // Shows the sprite again but leaves the skin marked as dead until NORMAL resets it.
            if (character) character->ReadyToRevive();
            // The body waits raised, tilted and at half size. StandUp undoes all three.
            characterTransform->SetLocalPosition(REVIVE_PLACE);
            characterTransform->SetLocalAngle(REVIVE_ANGLE);
            characterTransform->SetLocalScale(Vector3(REVIVE_SCALE, REVIVE_SCALE, REVIVE_SCALE));
            readyToReviveAnimatePosition->SetEnabled(true);
            readyToReviveGo->SetActive(true);
            break;
    }
}

void CharacterEntityView::ShowJumps() {
    if (HappenedAgain(seen.jumpCounter, entity->jumpCounter)) {
        StartTrail();
        PlaySound(jumpAudioPreset);
        // This is still the value of the frame before: by the time the jump shows, the character
        // may have let go.
        if (seen.onGrabber) PlaySound(grabberOffAudioPreset);
    }
    if (HappenedAgain(seen.bumperCounter, entity->bumperCounter)) {
        StartTrail();
        // The counter tells that a bumper was hit, not which one, so the closest is taken. The
        // other pads are found in the same way.
        ActivateClosest<BumperEntityView, BumperEntity>();
    }
    if (HappenedAgain(seen.switcherCounter, entity->switcherCounter)) {
        ActivateClosest<SwitcherEntityView, SwitcherEntity>();
    }
    // Taken over last, after the jump above has used the old value.
    seen.onGrabber = entity->onGrabber;
}

void CharacterEntityView::ShowBooster() {
    if (!character) return;
    // The squared length is compared, so a direction shorter than 0.00001 counts as none.
    bool boosted = entity->boosterDirection.LengthSquared() >= 1e-10f && entity->onGround;
    if (!boosted) {
        // The skin itself is asked, not seen: one that arrives during a boost isn't emitting yet
        // and so gets its particles started.
        if (character->BoosterEmitting()) character->StopBooster();
    } else if (!character->BoosterEmitting()) {
        bool along = Dot(entity->boosterDirection, entity->gravityNormal) >= 0;
        // The push is given relative to where the character faces: facing -1 and pushed against
        // gravityNormal, it gets 1, which is forwards.
        character->StartBooster(along ? entity->direction : -entity->direction);
    }
}

void CharacterEntityView::ShowHook() {
    // The change is used up even when no hook is loaded; the sounds are played all the same.
    if (!Changed(seen.hooked, entity->hooked)) return;
    if (hook) entity->hooked ? hook->Open(entity->hookAnchor) : hook->Close();
    PlaySound(entity->hooked ? hookOnAudioPreset : hookOffAudioPreset);
}

void CharacterEntityView::ShowSlingshot() {
    if (!Changed(seen.usingSlingshot, entity->usingSlingshot)) return;
    if (hook) entity->usingSlingshot ? hook->Open(entity->slingshotAnchor) : hook->Close();
    PlaySound(entity->usingSlingshot ? hookOnAudioPreset : hookOffAudioPreset);
}

void CharacterEntityView::ShowLaps() {
    int32_t before = seen.laps;
    // Fewer laps, as after a restart, are taken over in silence: from 2 to 0 shows nothing, and
    // the next rise to 1 does.
    if (!Changed(seen.laps, entity->laps) || entity->laps < before) return;
    if (auto* flag = FindClosestView<EndFlagEntityView, EndFlagEntity>()) flag->ActivateLap(ghost, noSound);
}

void CharacterEntityView::ShowFan() {
    if (Changed(seen.usingFan, entity->usingFan)) {
        // While time stands still an animation would get nowhere, so the glider jumps to its final
        // pose.
        bool timeRuns = GetClock().timeScale > 0;
        if (entity->usingFan) {
            if (glider) timeRuns ? glider->Open() : glider->OpenImmediate();
            if (trail) trail->StartTrail();
            PlaySound(fanOnAudioPreset);
        } else if (glider) {
            timeRuns ? glider->Close() : glider->CloseImmediate();
        }
    }
    // Repeated in each frame, as touching the ground would otherwise begin the countdown that ends
    // the trail.
    if (entity->usingFan) KeepTrail();
}

void CharacterEntityView::ShowDash() {
    float before = seen.dashDuration;
    // The value also changes while it runs down, and that must be taken over. A rise is what marks
    // a new dash: from 0.2 to 0.18 is the old one, from 0.05 to 0.3 another.
    if (Changed(seen.dashDuration, entity->dashDuration) && entity->dashDuration > before) {
        if (trail) trail->StartTrail();
        ActivateClosest<DasherEntityView, DasherEntity>();
    }
    bool dashes = entity->dashDuration > 0 && !IsOut();
    // Turned anew in each frame, because the velocity may change direction during the dash.
    if (dashes) dashTrail->object->SetLocalAngle(SignedAngle({1, 0}, entity->velocity));
    if (entity->dashDuration > 0) KeepTrail();
    // Compared with what the trail is doing, so it is started and stopped once, and also ends when
    // the character dies during a dash.
    if (dashes != dashTrail->Emitting()) dashes ? dashTrail->StartTrail() : dashTrail->StopTrail();
}

void CharacterEntityView::ShowFloatingZone() {
    if (Changed(seen.inFloatingZone, entity->inFloatingZone)) {
        if (entity->inFloatingZone) {
            PlaySound(floatingZoneEnterAudioPreset);
            floatingZonePitch = FLOATING_ZONE_START_PITCH;
            StartLoop(floatingZoneLoopAudioInstance, floatingZoneLoopAudioPreset, FLOATING_ZONE_FADE_IN_TIME);
            floatingZoneLoopAudioInstance.SetPitch(floatingZonePitch);
        } else {
            // Gives the loop away, so coming back during the fade starts a new one beside it.
            FadeOutLoop(floatingZoneLoopAudioInstance, FLOATING_ZONE_FADE_OUT_TIME);
        }
    }
    // Death ends the trail at once, even while the entity still counts as inside the zone.
    if (!entity->inFloatingZone || IsOut()) {
        if (floatingZoneTrail->Emitting()) floatingZoneTrail->StopTrail();
        return;
    }
    if (!floatingZoneTrail->Emitting()) floatingZoneTrail->StartTrail();
    // The speed is per second, so the pitch moves equally fast at every frame rate. It climbs on
    // the way up, sinks otherwise, and stops at the limits.
    float change = FLOATING_ZONE_PITCH_SPEED * GetClock().deltaTime;
    floatingZonePitch = std::clamp(
        floatingZonePitch + (entity->goingUpInFloatingZone ? change : -change), FLOATING_ZONE_MIN_PITCH,
        FLOATING_ZONE_MAX_PITCH);
    floatingZoneLoopAudioInstance.SetPitch(floatingZonePitch);
}

void CharacterEntityView::ShowIce() {
    bool otherGround = Changed(seen.onGround, entity->onGround);
    // A statement of its own, so that both values are taken over in this frame. Joined by a
    // logical or, the second would be skipped after the first had changed, and its change would
    // come a frame late.
    otherGround |= Changed(seen.groundFriction, entity->groundFriction);
    // Going from one icy friction to another counts as other ground too and begins the loop
    // afresh.
    if (otherGround && IsOnIce()) {
        StartLoop(iceLoopAudioInstance, iceLoopAudioPreset, ICE_FADE_IN_TIME);
    } else if (otherGround) {
        FadeOutLoop(iceLoopAudioInstance, ICE_FADE_OUT_TIME);
        iceParticles->StopEmitting();
    }
    if (!IsOnIce()) return;
    float speed = entity->velocity.Length();
    // On ice but slow, the loop plays on at its lowest pitch while the particles run out.
    SetParticlesPlay(*iceParticles, speed >= ICE_PITCH_MIN_SPEED);
    iceLoopAudioInstance.SetPitch(
        Lerp(ICE_MIN_PITCH, ICE_MAX_PITCH, Share(speed, ICE_PITCH_MIN_SPEED, ICE_PITCH_MAX_SPEED)));
    iceLoopAudioInstance.SetVolume(
        Lerp(ICE_MIN_VOLUME, ICE_MAX_VOLUME, Share(speed, ICE_VOLUME_MIN_SPEED, ICE_VOLUME_MAX_SPEED)));
}

void CharacterEntityView::ShowCheckpoint() {
    int32_t before = seen.checkpointEntityId;
    if (!Changed(seen.checkpointEntityId, entity->checkpointEntityId)) return;
    auto find = [&](int32_t id) -> CheckpointEntityView* {
        // An id of 0 stands for no checkpoint. For that, and for an id the game doesn't know, find
        // gives null and nothing is shown.
        auto* checkpoint = id ? entity->game->GetEntityWithId<CheckpointEntity>(id) : nullptr;
        return checkpoint ? checkpoint->Get<CheckpointEntityView>() : nullptr;
    };
    if (auto* left = find(before)) left->Deactivate(ghost);
    if (auto* reached = find(entity->checkpointEntityId)) reached->Activate(ghost, noSound);
}

void CharacterEntityView::StopTrailOnceLanded() {
    if (!trail) return;
    bool hangs = entity->inFloatingZone || entity->hooked || entity->usingSlingshot;
    bool touches = entity->onGround || entity->hasContact || entity->onGrabber;
    // Begins when the countdown is exactly 0, so a longer touch doesn't extend it. A finished one
    // may lie below 0; StartTrail and KeepTrail set it back to 0 for the next landing.
    if (trail->Emitting() && disableTrailDuration == 0 && touches) disableTrailDuration = TRAIL_AFTER_LANDING;
    // Hanging somewhere ends the trail without the delay that a landing gets.
    if (trail->Emitting() && hangs) {
        trail->StopTrail();
        disableTrailDuration = 0;
    }
    if (disableTrailDuration <= 0) return;
    disableTrailDuration -= GetClock().deltaTime;
    // With frames of 0.03 s, the 0.1 s go to 0.07, 0.04, 0.01 and -0.02, and the trail ends in the
    // fourth frame, the first being that of the landing.
    if (disableTrailDuration <= 0) trail->StopTrail();
}

// --- Small steps

void CharacterEntityView::StandUp() {
    characterTransform->SetLocalPosition(Vector2());
    characterTransform->SetLocalAngle(0);
    characterTransform->SetLocalScale(Vector3(1, 1, 1));
    glowGo->GetInTree<Renderer>(true)->SetEnabled(true);
}

void CharacterEntityView::HideRevival() {
    readyToReviveAnimatePosition->SetEnabled(false);
    readyToReviveGo->SetActive(false);
}

void CharacterEntityView::StartTrail() {
    // Called even when the trail is already emitting, while KeepTrail leaves a running one alone.
    // Both call off a countdown.
    if (trail) trail->StartTrail();
    disableTrailDuration = 0;
}

void CharacterEntityView::KeepTrail() {
    if (trail && !trail->Emitting()) trail->StartTrail();
    disableTrailDuration = 0;
}

void CharacterEntityView::ClearTrail() {
    if (!trail) return;
    // Stopped before it is cleared, so it doesn't go on drawing after the clearing.
    trail->StopTrail();
    trail->Clear();
}

void CharacterEntityView::ClearOwnTrails() {
    for (const auto& own : {floatingZoneTrail, dashTrail}) {
        own->StopTrail();
        own->Clear();
    }
}

// It was put somewhere else: nothing slides there.
void CharacterEntityView::SnapMotion() {
    for (Object* part : {object, directionTransform.Get()}) {
        if (auto* motion = part->Get<SmoothMotion>()) motion->Snap();
    }
}

bool CharacterEntityView::IsOut() const {
    return entity->logicState == CharacterLogicState::DEAD ||
           entity->logicState == CharacterLogicState::REVIVE;
}

bool CharacterEntityView::IsOnIce() const {
    return entity->onGround && entity->groundFriction >= ICE_EFFECT_FRICTION && !IsOut();
}

template <class View, class Kind>
View* CharacterEntityView::FindClosestView() const {
    Kind* closest = entity->GetClosestEntity<Kind>();
    // Null when the level has no such entity, or when the one found has no view of this type.
    return closest ? closest->template Get<View>() : nullptr;
}

template <class View, class Kind>
void CharacterEntityView::ActivateClosest() const {
    if (View* view = FindClosestView<View, Kind>()) view->Activate(ghost, noSound);
}

// --- Sounds

// A ghost is heard from where it is.
AudioInstance CharacterEntityView::PlaySound(const std::shared_ptr<const AudioPreset>& preset) const {
    // A silent character gets an empty instance, which StartLoop tests before it fades.
    return noSound ? AudioInstance() : Audio::PlaySound(preset, ghost ? object : nullptr);
}

void CharacterEntityView::StartLoop(
    AudioInstance& loop, const std::shared_ptr<const AudioPreset>& preset, float fadeIn) {
    // Otherwise the handle of a loop still playing would be overwritten, and nobody could stop it
    // any more.
    StopLoop(loop);
    loop = PlaySound(preset);
    if (!loop) return;
    // Silent before the fade begins, so the loop isn't heard at full volume first.
    loop.SetFadeVolume(0);
    Audio::FadeIn(loop, fadeIn);
}

// The member is empty afterwards, so later calls don't reach the ended sound.
void CharacterEntityView::StopLoop(AudioInstance& loop) { std::exchange(loop, {}).Stop(); }

void CharacterEntityView::FadeOutLoop(AudioInstance& loop, float seconds) {
    // The member is emptied at once, so a StopLoop during the fade no longer cuts it off.
    if (AudioInstance ending = std::exchange(loop, {})) Audio::FadeOut(ending, seconds);
}

// --- Looks

void CharacterEntityView::SetGhost(bool silent) {
    // Set before UpdateSpriteRenderers, which does its ghost part only when this holds. Cosmetics
    // loaded later get the look from Attach.
    ghost = true;
    noSound = silent;
    // SetTeamColor switches the glow on again, so for a ghost with a team it has to come after
    // this.
    glowGo->SetActive(false);
    UpdateSpriteRenderers(*object);
}

void CharacterEntityView::SetTeamColor(Color color) {
    inTeam = true;
    nameLabel->SetColor(color);
    glowGo->SetActive(true);
    glowGo->GetInTree<Renderer>()->SetColor({color.r, color.g, color.b, TEAM_GLOW});
}

void CharacterEntityView::SetWatched(bool value) {
    // The check for no change matters: LookLikeGhost multiplies or divides, and a repeated call
    // would shift the colours further.
    if (!ghost || watched == value) return;
    watched = value;
    std::vector<Renderer*> renderers;
    object->CollectInTree(renderers, true);
    for (Renderer* renderer : renderers) {
        if (!dynamic_cast<TextRenderer*>(renderer)) LookLikeGhost(*renderer, !watched);
    }
    ShowRim(*object, watched);
    // Without a watcher, the glow stays for those in a team, as it shows their colour.
    glowGo->SetActive(watched || inTeam);
}

void CharacterEntityView::SetLayer(int value) {
    // Kept for what is added later: Attach and ShowDialog put their new objects on it.
    layer = value;
    if (IsInMenu(layer)) glowGo->SetActive(false);
    object->SetRenderLayerInTree(value);
}

void CharacterEntityView::SetSkinNightMode(bool night) {
    if (character) character->SetNightMode(night);
}

void CharacterEntityView::UpdateSkinEffects() {
    const std::shared_ptr<GameSettings>& settings = GetGameSettings();
    // Without settings it isn't known which skins have earned an effect, so none is shown.
    if (!settings) return HideSkinEffects();
    goldEffectGo->SetActive(Has(settings->goldEffectSkins, skin));
    silverEffectGo->SetActive(Has(settings->silverEffectSkins, skin));
    bronzeEffectGo->SetActive(Has(settings->bronzeEffectSkins, skin));
}

void CharacterEntityView::HideSkinEffects() {
    for (const auto& effect : {goldEffectGo, silverEffectGo, bronzeEffectGo}) effect->SetActive(false);
}

// Ghosts run behind the player, cooler and half there; their names stay easy to read.
void CharacterEntityView::UpdateSpriteRenderers(Object& part) {
    // Own characters in a level and watched ghosts keep their rim.
    if ((ghost && !watched) || IsInMenu(layer)) ShowRim(part, false);
    if (!ghost) return;
    SortingLayer behind = SortingLayer::Named("Ghosts");
    std::vector<Renderer*> renderers;
    part.CollectInTree(renderers, true);
    for (Renderer* renderer : renderers) {
        // The layer also serves as a mark: a renderer already on it has been tinted, and a second
        // call must not tint it again.
        if (renderer->GetSortingLayer() == behind || dynamic_cast<TextRenderer*>(renderer)) continue;
        renderer->SetSortingLayer(behind);
        // A part that arrives while the ghost is watched keeps its own colours; SetWatched tints
        // it with the rest when the watching ends.
        if (!watched) LookLikeGhost(*renderer, true);
    }
    std::vector<SortingGroup*> groups;
    part.CollectInTree(groups, true);
    for (SortingGroup* group : groups) group->SetSortingLayer(behind);
}

void CharacterEntityView::ShowDialog(const std::string& text, float duration) {
    // A dialog for an inactive character is dropped, not kept until it is shown again.
    if (!object->IsActiveInTree()) return;
    Object* bubble = gameDialogPrefab->Instantiate(*dialogAnchorTransform);
    bubble->SetRenderLayerInTree(layer);
    // Escaped, so that tags within the text appear as written instead of styling the label.
    bubble->Get<GameDialog>()->Show(EscapeTags(text), duration);
}

}
