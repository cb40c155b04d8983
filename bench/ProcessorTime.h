/*
 * Times a callable by the processor time of the whole process, all threads together, and takes the
 * middle of several such times.
 */
#pragma once

#include <algorithm>
#include <ctime>
#include <vector>

/// What the work takes, in milliseconds.
template <class Work>
double ProcessorTime(Work&& work) {
    const std::clock_t start = std::clock();
    work();
    return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

template <class Work>
void Measure(std::vector<double>& times, Work&& work) {
    times.push_back(ProcessorTime(work));
}

inline double Median(std::vector<double> times) {
    std::ranges::sort(times);
    // Needs at least one value; of an even count it takes the upper middle, index 2 of 4.
    return times[times.size() / 2];
}
