// Enumerations from strangers.
#pragma once

namespace Brastel {

// While one lives, this thread reads a number as an enumeration only where it stands for one of its values.
// Files are read without: whatever they hold was written by this program.
class KnownNumbersScope {
public:
    KnownNumbersScope();
    ~KnownNumbersScope();
    KnownNumbersScope(const KnownNumbersScope&) = delete;
};

}
