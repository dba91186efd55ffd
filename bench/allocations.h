#pragma once

#include <QtGlobal>
#include <cstdlib>

// Counts what each thread allocates, by `new` or in Qt's containers. For the one source file of a benchmark.

inline thread_local qint64 allocations = 0;

extern "C" {
void *__libc_malloc(size_t size);
void *__libc_realloc(void *memory, size_t size);

void *malloc(size_t size) noexcept {
    allocations++;
    return __libc_malloc(size);
}
void *realloc(void *memory, size_t size) noexcept {
    allocations++;
    return __libc_realloc(memory, size);
}
}
