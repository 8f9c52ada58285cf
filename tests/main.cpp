#include <gtest/gtest.h>

#include "tests/SourceFolder.h"
#include "tests/engine/OffScreen.h"

namespace Brastel {
std::string SourceFolder() { return SOURCE_FOLDER; }

// While there is a window, every frame of every test is drawn, and without a graphics card that takes far
// longer than all else: the next suite, which may not look at pixels, starts without one.
struct WindowCloser : testing::EmptyTestEventListener {
    void OnTestSuiteEnd(const testing::TestSuite&) override { CloseOffScreenWindow(); }
};
}

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Brastel::WindowCloser);
    return RUN_ALL_TESTS();
}
