// Whoever shows a running game: its scripts ask for sounds, speech bubbles and shakes here.
//
// It stands on the object of the game. A game that nobody shows has none, and its runs are the same.
#pragma once

#include <memory>
#include <string>

#include "engine/object/Object.h"
#include "src/shared/level/AudioPreset.h"

namespace Brastel {

class GameView;

struct ScriptSound {
    int32_t id = 0;  // by which scripts stop it
    std::shared_ptr<const AudioPreset> preset;
    float volume = 1, pitch = 1;
    bool loop = false;
    float fadeIn = 0;  // in seconds
};

class GameStage : public Component {
public:
    virtual GameView* GetView() = 0;  // that of the screen, if it has one
    virtual void Shake(float strength, float roughness, float fadeIn, float fadeOut, float duration) = 0;

    virtual void PlaySound(const ScriptSound& sound) = 0;
    virtual void StopSound(int32_t id, float fadeOut) = 0;
    virtual void PlayMusic(const std::shared_ptr<const AudioPreset>& preset) = 0;  // null: silence

    virtual void ShowDialog(
        const std::string& text, Vector2 position, bool reverseDirection, float duration) = 0;
    virtual void ClearDialogs() = 0;
    virtual void ShowMessage(const std::string& text) = 0;  // to the player, beside the game
};

}
