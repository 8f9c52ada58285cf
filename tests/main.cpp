#include <gtest/gtest.h>

#include "tests/SourceFolder.h"

namespace Brastel {
std::string SourceFolder() { return SOURCE_FOLDER; }
}

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
