#include "engine/platform/Application.h"
#include "src/App.h"
#include "src/client/session/ReceivedLinks.h"

int main(int argc, char** argv) {
    Brastel::Application::SetArguments(argc, argv);
    if (Brastel::ReceivedLinks::HandOver()) return 0;
    Brastel::App().Run();
}
