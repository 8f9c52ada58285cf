#include "engine/platform/Application.h"
#include "src/App.h"

int main(int argc, char** argv) {
    Brastel::Application::SetArguments(argc, argv);
    Brastel::App().Run();
}
