// The portal of the secret skin. It hides in one level; when the right number of friends races there, it
// draws in everyone who reaches it, and with all of them inside the match goes on to the secret level.
//
// The game screen owns it: it starts it with a level whose event is on, and resets it before the level goes.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace Brastel {

class CharacterEntity;
class Game;
class Camera;
class Template;
struct AudioPreset;
struct GameSettings;
struct ServerConstants;

// What the settings make of the event at the moment.
struct SecretSkinStage {
    int32_t index = 0;
    std::string levelId;  // the secret level
    int32_t levelVersion = 0;
    int32_t playerCount = 0;  // that open the portal

    // Null, with a line in the log, when the settings point beyond the stages of the server.
    static std::optional<SecretSkinStage> Find(
        const GameSettings& settings, const ServerConstants& constants);
};

// The race as the portal sees it.
class SecretSkinRace {
public:
    struct Ghost {
        CharacterEntity* character = nullptr;
        bool isInterpolating = false;  // is shown moving
    };

    virtual ~SecretSkinRace() = default;
    virtual CharacterEntity* Character() const = 0;  // the player's own; may be null
    virtual std::vector<Ghost> Ghosts() const = 0;   // of the others on line
    virtual void DisableInput() = 0;
    virtual void ChangeLevel(const SecretSkinStage& stage) = 0;  // tells the match
};

class SecretSkinEventController final : public Component {
public:
    static constexpr float HIT_DISTANCE = 1.5f;

    void OnCreate() override { SetEnabled(false); }
    void Update() override;

    // Nothing while it is on already. An inactive portal is shown closed.
    void Initialize(const SecretSkinStage& stage, bool portalActive, Game& game, SecretSkinRace& race);
    void ResetState();
    bool PortalActive() const { return portalActive; }

    // By the index of the stage.
    std::vector<std::shared_ptr<Template>> portalActivePrefabs, portalInactivePrefabs;
    std::shared_ptr<Template> portalStormPrefab;
    std::shared_ptr<const AudioPreset> enterPortalAudioPreset;

private:
    void CheckCharacter(CharacterEntity& character, bool isLocal);
    Routine SendToPortal(Ref<CharacterEntity> character, bool isLocal);
    bool IsEveryoneInside() const;

    SecretSkinStage stage;
    bool portalActive = false;
    SecretSkinRace* race = nullptr;
    Ref<Camera> camera;
    Ref<Object> portalGo, portalStormGo;
    std::vector<Ref<CharacterEntity>> collidedCharacters;  // in the order of their arrival
    Ref<CharacterEntity> switchedOff;                      // whose body the next run needs again
};
DESCRIBE(
    SecretSkinEventController, portalActivePrefabs, portalInactivePrefabs, portalStormPrefab,
    enterPortalAudioPreset)

}
