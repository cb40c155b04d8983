/*
 * Runs a callable once and gives the wall-clock time it took, waiting included.
 */
#pragma once

#include <chrono>

/// How long the work takes.
template <class Work>
double Milliseconds(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}
