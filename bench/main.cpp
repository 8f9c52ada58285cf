// Runs the measurements of this folder.
#include <benchmark/benchmark.h>

BENCHMARK_MAIN();
