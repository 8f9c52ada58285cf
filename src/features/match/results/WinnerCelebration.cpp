/*
 * Puts a character made from the game's prefab before the camera, dressed as the winner, and moves
 * it by hand for one jump. Celebrate() runs the whole course, and Stop() removes the character and
 * gives the camera its usual size back.
 */
#include "src/features/match/results/WinnerCelebration.h"

#include "engine/draw/Display.h"
#include "engine/object/Runtime.h"
#include "engine/physics/Body.h"
#include "src/features/match/GameScreen.h"

namespace Brastel {

REGISTER_COMPONENT(WinnerCelebration)

void WinnerCelebration::Appear(const Player& winner) {
    const GameScreen& screen = GameScreen::Instance();
    Game& game = *screen.game;
    Object* made = game.characterPrefab->Instantiate(*game.entityContainer);
    character = made->Get<CharacterEntity>();
    view = made->Get<CharacterEntityView>();
    // Physics must leave the body alone, since Celebrate() sets its position itself.
    character->body->SetSimulated(false);
    character->Initialize(game);
    character->InitializeTransform();
    view->Initialize();
    view->SetSkin(winner.skin);
    view->SetGliderSkin(winner.gliderSkin);
    view->SetHookSkin(winner.hookSkin);
    view->SetTrail(winner.trail, winner.secondaryTrail);

    GameCamera& camera = *screen.gameCamera;
    // Half the visible width: a display of 1600 by 800 gives 5 * 1600 / 800 = 10. The camera then
    // moves 5 to the right, which puts the character left of the middle. The max avoids a division
    // by zero height.
    const float width = ORTHOGRAPHIC_SIZE * Display::Size().x / std::max(Display::Size().y, 1);
    camera.SetOrthographicSize(ORTHOGRAPHIC_SIZE);
    camera.SetPosition(character->pos + Vector2{width * SHIFT, 0});
}

Routine WinnerCelebration::Celebrate(Player winner) {
    // Removes the character of an earlier celebration, so there are never two.
    Stop();
    Appear(winner);
    co_await RealSeconds(DELAY);
    // Stop() may have destroyed the character during the wait; the loop tests for the same reason.
    if (!character) co_return;
    const auto direction = float(character->direction);
    character->spriteRotation = 15 * direction;
    character->velocity = {15, 20};
    character->jumpCounter.Next();
    for (float time = 0; time < JUMP_DURATION && character; time += GetClock().deltaTime) {
        const float dt = GetClock().deltaTime;
        character->velocity += Game::DEFAULT_GRAVITY * dt;
        character->pos += character->velocity * dt;
        character->SynchronizeTransform();
        view->Render();
        co_await NextFrame();
    }
}

void WinnerCelebration::Stop() {
    if (!character) return;
    character->object->Destroy();
    GameScreen::Instance().gameCamera->SetOrthographicSize(GameView::DEFAULT_ORTHOGRAPHIC_SIZE);
}

}
