// "test/test": a number that developers read and count up, to see that the way to the server and back works.
#pragma once

#include "src/server/store/Collections.h"

namespace Brastel {

struct TestDocument {
    int64_t value = 0;
};
DESCRIBE(TestDocument, value)
template <>
struct Collection<TestDocument> : WithoutLists<TestDocument> {
    static constexpr const char* NAME = "test";
};

}
