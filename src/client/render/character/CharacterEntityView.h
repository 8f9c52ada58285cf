// Shows a character: the player's own one, a ghost, or one in a preview.
//
// It compares the character with what it saw in the last frame and turns each difference into something to
// see and hear, answers of the pads that were used included. What the character wears is chosen by id and
// comes when it is loaded; CharacterCosmetics.cpp does that.
#pragma once

#include "engine/content/AssetHandle.h"
#include "engine/content/Template.h"
#include "engine/data/Curve.h"
#include "engine/renderers/SpriteRenderer.h"
#include "engine/text/TextRenderer.h"
#include "src/client/render/character/Character.h"
#include "src/client/render/character/Glider.h"
#include "src/client/render/character/Hook.h"
#include "src/client/render/character/Trail.h"
#include "src/client/render/entities/EntityView.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

class CharacterEntityView final : public EntityView<CharacterEntity> {
public:
    static constexpr float VERTICAL_OFFSET_FACTOR = 0.2f;  // how deep it sinks into slopes
    static constexpr float FLOATING_ZONE_START_PITCH = 1.5f;
    static constexpr float FLOATING_ZONE_MIN_PITCH = 1.5f, FLOATING_ZONE_MAX_PITCH = 2.5f;
    static constexpr float FLOATING_ZONE_PITCH_SPEED = 2;
    static constexpr float FLOATING_ZONE_FADE_IN_TIME = 0.3f, FLOATING_ZONE_FADE_OUT_TIME = 0.2f;
    static constexpr float ICE_MIN_PITCH = 0.5f, ICE_MAX_PITCH = 1;
    static constexpr float ICE_PITCH_MIN_SPEED = 0.2f, ICE_PITCH_MAX_SPEED = 45;
    static constexpr float ICE_MIN_VOLUME = 0, ICE_MAX_VOLUME = 1;
    static constexpr float ICE_VOLUME_MIN_SPEED = 0.2f, ICE_VOLUME_MAX_SPEED = 30;
    static constexpr float ICE_FADE_IN_TIME = 0.1f, ICE_FADE_OUT_TIME = 0.1f;
    static constexpr float ICE_EFFECT_FRICTION = 0.9f;  // ground from there on is ice

    void Initialize() override;
    void ResetState() override;
    void ResetOnGameEnded() override;
    void ResetOnReplaySeek() override;
    void ResetOnInterpolationStart();  // of a ghost that starts anew between the snapshots it gets
    void Render() override;

    // How it is shown. This holds for what it comes to wear later as well.
    void SetGhost(bool noSound);  // for good
    void SetTeamColor(Color color);
    void SetWatched(bool value);  // a ghost that the camera follows is shown as a player's own character
    void SetLayer(int layer);     // a render layer
    bool Ghost() const { return ghost; }
    bool NoSound() const { return noSound; }
    int Layer() const { return layer; }
    void SetSkinNightMode(bool night);
    void UpdateSkinEffects();                  // of skins that won a medal
    void UpdateSpriteRenderers(Object& part);  // gives a part the look of a ghost if this is one
    void ShowDialog(const std::string& text, float duration);  // a bubble, for seconds of real time
    void Hide(bool nameToo);                                   // goes on unseen
    void ShowAgain();
    void Fade(float name, float body);  // how much is seen of them, up to 1

    // What it wears. An id that the content lacks gives the default; no secondary trail is an empty id.
    void SetSkin(const std::string& skin);
    void SetTrail(const std::string& trailId, const std::string& secondaryTrailId);
    void SetGliderSkin(const std::string& gliderSkin);
    void SetHookSkin(const std::string& hookSkin);
    // All that a record tells of a player's or runner's looks. Who has chosen nothing has the defaults.
    template <class Wearer>
    void Dress(const Wearer& wearer) {
        auto choice = [](const std::string& id) { return id.empty() ? "default" : id; };
        SetSkin(choice(wearer.skin));
        SetGliderSkin(choice(wearer.gliderSkin));
        SetHookSkin(choice(wearer.hookSkin));
        SetTrail(choice(wearer.trail), wearer.secondaryTrail);
    }
    const std::string& Skin() const { return skin; }  // of the body that it has

    // Empty until they are loaded.
    Ref<Character> character;
    Ref<Trail> trail, secondaryTrail;
    Ref<Hook> hook;
    Ref<Glider> glider;

    void OnDisable() override { ResetOnGameEnded(); }
    void OnDestroy() override;

private:
    DESCRIBED_PRIVATELY(CharacterEntityView)

    // The parts of a frame, in their order.
    void ShowPose();
    void ShowLogicState();
    void ShowJumps();
    void ShowBooster();
    void ShowHook();
    void ShowLaps();
    void ShowFan();
    void ShowDash();
    void ShowFloatingZone();
    void ShowIce();
    void ShowCheckpoint();
    void ShowSlingshot();
    void StopTrailOnceLanded();

    void StandUp();  // the pose of the living
    void HideRevival();
    void HideSkinEffects();
    void StartTrail();
    void KeepTrail();
    void ClearTrail();
    void ClearOwnTrails();
    void SnapMotion();
    bool IsOnIce() const;
    bool IsOut() const;  // dead, or waits for a team-mate
    template <class View, class Kind>
    View* FindClosestView() const;
    template <class View, class Kind>
    void ActivateClosest() const;

    AudioInstance PlaySound(const std::shared_ptr<const AudioPreset>& preset) const;
    void StartLoop(AudioInstance& loop, const std::shared_ptr<const AudioPreset>& preset, float fadeIn);
    static void StopLoop(AudioInstance& loop);
    static void FadeOutLoop(AudioInstance& loop, float seconds);

    // Loads `kind` + `id`, or else the default of that kind, and hands over the new component.
    template <class T>
    void Wear(
        AssetHandle<Template>& slot, std::string_view kind, const std::string& id, Ref<Object> place,
        std::function<void(T&, const std::string& loaded)> use);
    template <class T>
    T* Attach(const std::shared_ptr<Template>& cosmetic, const Ref<Object>& place);
    void AddSecondaryTrail(const std::string& id);

    // The parts of its object
    Ref<Object> containerGo;  // of all that is seen, but its name
    Ref<Object> directionTransform, offsetTransform, characterTransform;
    Ref<Object> trailTransform, hookTransform, gliderTransform, dialogAnchorTransform;
    Ref<Trail> floatingZoneTrail, dashTrail;
    Ref<TextRenderer> nameLabel;
    Ref<Object> readyToReviveGo;
    Ref<Object> glowGo;  // by which players find themselves; ghosts have none
    Ref<AnimatePosition> readyToReviveAnimatePosition;
    Ref<ParticleSystem> reviveParticles, iceParticles;
    Curve verticalOffsetCurve;  // how deep it sinks, by how far the ground faces up
    std::shared_ptr<Template> gameDialogPrefab;
    Ref<Object> goldEffectGo, silverEffectGo, bronzeEffectGo;
    std::shared_ptr<const AudioPreset> jumpAudioPreset, grabberOffAudioPreset, hookOnAudioPreset,
        hookOffAudioPreset, fanOnAudioPreset, floatingZoneEnterAudioPreset, floatingZoneLoopAudioPreset,
        reviveAudioPreset, iceLoopAudioPreset;

    int layer = 0;
    bool ghost = false, noSound = false, watched = false, inTeam = false;
    std::string skin;
    std::vector<Ref<SpriteRenderer>> bodyParts;  // of the skin, which fade
    AssetHandle<Template> skinHandle, trailHandle, secondaryTrailHandle, hookHandle, gliderHandle;

    CharacterState seen;             // as it was in the last frame; only what is compared counts
    float disableTrailDuration = 0;  // seconds until the trail stops; 0: that isn't planned
    AudioInstance floatingZoneLoopAudioInstance, iceLoopAudioInstance;
    float floatingZonePitch = 0;
};
DESCRIBE(
    CharacterEntityView, containerGo, directionTransform, offsetTransform, characterTransform, trailTransform,
    hookTransform, gliderTransform, dialogAnchorTransform, floatingZoneTrail, dashTrail, nameLabel,
    readyToReviveGo, glowGo, readyToReviveAnimatePosition, reviveParticles, iceParticles, verticalOffsetCurve,
    gameDialogPrefab, goldEffectGo, silverEffectGo, bronzeEffectGo, jumpAudioPreset, grabberOffAudioPreset,
    hookOnAudioPreset, hookOffAudioPreset, fanOnAudioPreset, floatingZoneEnterAudioPreset,
    floatingZoneLoopAudioPreset, reviveAudioPreset, iceLoopAudioPreset)

}
