// The program: its window, its scene, and the loop that runs them until the player leaves.
#pragma once

#include <memory>

#include "engine/object/Runtime.h"
#include "engine/opengl/Window.h"

namespace Brastel {

class App {
public:
    App();

    int Run();  // the status with which the program ends

private:
    void OpenWindow();
    void KeepWindowSize();

    std::unique_ptr<Window> window;  // null on a machine without graphics: the program then says so and ends
    Runtime runtime;
};

// Fills a runtime with what every frame needs: the looks of the interface, the pictures in texts, and the one
// scene. Also for tests.
void AddMainScene(Runtime& runtime);

}
