#include <malloc.h>

#include "engine/platform/Application.h"
#include "src/App.h"
#include "src/client/session/ReceivedLinks.h"

int main(int argc, char** argv) {
    // Large blocks, such as unpacked pictures, go back to the system as soon as they are freed. With its own
    // changing limit the C library keeps about 50 MB of them after the start.
    mallopt(M_MMAP_THRESHOLD, 256 << 10);
    Brastel::Application::SetArguments(argc, argv);
    if (Brastel::ReceivedLinks::HandOver()) return 0;
    Brastel::App().Run();
}
