// A program's own malloc comes before the C library's; this one counts and hands on.
#include "bench/Allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {
// Counts requests for memory at two levels by standing in for the program's allocation functions.
// Operator new raises the first counter and then goes through malloc, which raises the second, so
// one `new` shows in both and a bare malloc in the second alone. Nothing sets the counters back,
// so callers read one before and after a piece of work and take the difference.
std::atomic<int64_t> allocations, allAllocations;
}

extern "C" {
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t number, size_t size);
void* __libc_realloc(void* memory, size_t size);

void* malloc(size_t size) {
    allAllocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_malloc(size);
}
void* calloc(size_t number, size_t size) {
    allAllocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_calloc(number, size);
}
void* realloc(void* memory, size_t size) {
    allAllocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_realloc(memory, size);
}
}

void* operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    // malloc may answer null for zero bytes, but operator new owes its caller a pointer, so zero
    // becomes one.
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

int64_t Brastel::CountAllocations() { return allocations.load(std::memory_order_relaxed); }
int64_t Brastel::CountAllAllocations() { return allAllocations.load(std::memory_order_relaxed); }
