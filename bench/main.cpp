/*
 * Runs the benchmarks registered by the sources linked into the program.
 */
#include "bench.h"

BENCHMARK_MAIN();
