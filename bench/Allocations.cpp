// A program's own malloc comes before the C library's; this one counts and hands on.
#include "bench/Allocations.h"

#include <atomic>
#include <cstddef>

namespace {

std::atomic<uint64_t> count = 0;

}

extern "C" {

void* __libc_malloc(size_t size);
void* __libc_calloc(size_t number, size_t size);
void* __libc_realloc(void* memory, size_t size);

void* malloc(size_t size) {
    count.fetch_add(1, std::memory_order_relaxed);
    return __libc_malloc(size);
}

void* calloc(size_t number, size_t size) {
    count.fetch_add(1, std::memory_order_relaxed);
    return __libc_calloc(number, size);
}

void* realloc(void* memory, size_t size) {
    count.fetch_add(1, std::memory_order_relaxed);
    return __libc_realloc(memory, size);
}
}

namespace Brastel {

uint64_t AllocationCount() { return count.load(std::memory_order_relaxed); }

}
