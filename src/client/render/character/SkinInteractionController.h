// Lets two characters whose skins know each other say something when they meet.
//
// It only looks at the characters that its host names; nothing of it reaches the game.
#pragma once

#include <functional>
#include <vector>

#include "src/client/render/character/CharacterEntityView.h"
#include "src/shared/records/economy/Cosmetics.h"

namespace Brastel {

struct InteractingCharacter {
    Ref<CharacterEntity> entity;
    Ref<CharacterEntityView> view;

    explicit operator bool() const { return entity && view; }
};

class SkinInteractionController final : public Component {
public:
    static constexpr float MIN_X_DISTANCE = 1, MAX_X_DISTANCE = 7, MAX_Y_DISTANCE = 2.5f;
    static constexpr float START_DELAY = 3.5f;  // seconds of real time

    // The player's own character and then the ghosts, whoever is there at the moment.
    std::function<std::vector<InteractingCharacter>()> findCharacters;

    void Initialize();
    void ResetState();
    void CheckInteraction(const InteractingCharacter& a, const InteractingCharacter& b);
    static bool AreInPosition(const CharacterEntity& a, const CharacterEntity& b);  // face to face and near

private:
    Routine CheckAll();
    Routine Interact(InteractingCharacter first, InteractingCharacter second, SkinInteraction interaction);
    bool IsInteracting(const InteractingCharacter& character) const;
    void Leave(const InteractingCharacter& first, const InteractingCharacter& second, const char* how);

    std::vector<Ref<CharacterEntity>> charactersInteracting;
};
DESCRIBE(SkinInteractionController)

}
