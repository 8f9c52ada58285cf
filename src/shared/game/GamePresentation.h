// What the scripts of a game ask of whoever shows it.
#pragma once

#include <string>
#include <vector>

#include "src/shared/game/GameView.h"

namespace Brastel {

class GameStage;

struct GamePresentation {
    // Compared by who shows the game, in every frame. Sounds, music and texts are cleared after some steps,
    // so that asking again is a change again.
    std::string soundId, musicId, gameText;
    int32_t soundFrames = 0, musicFrames = 0, gameTextFrames = 0;
    float gameTextDuration = 0;
    bool cinematic = false;
    int32_t panCameraToEntityId = 0;  // 0: follow the character
    float panCameraDuration = 0;
    bool timerEnabled = true;

    // Told at once
    Ref<GameStage> stage;                   // null: nobody looks
    GameView view;                          // where scripts find the camera
    std::vector<int32_t> audioInstanceIds;  // sounds that the next reset stops
    int32_t lastAudioInstanceId = 0;
};

}
