// Texts and maps of the class library beside those of the standard library, on the same work.

#include <benchmark/benchmark.h>

#include <cstdio>
#include <random>
#include <string>
#include <unordered_map>

#include "platform/base/objects/Map.h"

namespace {

// With 31 characters it exceeds the small buffer that common standard libraries keep within a
// std::u16string, so copying one allocates.
constexpr LPCWSTR kText = u"a caption of an ordinary length";

template <class Text>
void CopyText(benchmark::State& state) {
    const Text text(kText);
    for (auto _ : state) {
        Text copy = text;
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(CopyText<CString>);
BENCHMARK(CopyText<std::u16string>);

template <class Text>
void AppendText(benchmark::State& state) {
    for (auto _ : state) {
        Text text;
        // Each iteration starts from an empty text and ends with 32,000 characters, so the cost of
        // growing is part of the result.
        for (int i = 0; i < 1000; ++i) {
            text += u'x';
            text += kText;
        }
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(AppendText<CString>);
BENCHMARK(AppendText<std::u16string>);

void FormatText(benchmark::State& state) {
    CString text;
    for (auto _ : state) {
        text.Format(u"Row %d of %u: %s", 12, 345u, kText);
    }
}
BENCHMARK(FormatText);

void FormatWithTheCLibrary(benchmark::State& state) {
    char text[100];
    for (auto _ : state) {
        benchmark::DoNotOptimize(
            std::snprintf(text, sizeof text, "Row %d of %u: %s", 12, 345u, "a caption of an ordinary length"));
    }
}
BENCHMARK(FormatWithTheCLibrary);

std::vector<int> Keys() {
    // The fixed seed gives both maps the same keys in every run.
    std::mt19937 random(1);
    std::vector<int> keys(100'000);
    for (int& key : keys) {
        // Clears the low eight bits, 0x12345678 becoming 0x12345600, so a hash that looks only at
        // the low bits would put all keys together. Keys can repeat, and a map then holds fewer
        // than 100,000.
        key = static_cast<int>(random()) & ~0xFF;
    }
    return keys;
}

void LookUpInMap(benchmark::State& state) {
    const std::vector<int> keys = Keys();
    CMap<int, int, int, int> map;
    for (const int key : keys) {
        map[key] = key;
    }
    std::size_t next = 0;
    int value = 0;
    for (auto _ : state) {
        // Goes round the keys in the order of their insertion, so every lookup finds something.
        benchmark::DoNotOptimize(map.Lookup(keys[next++ % keys.size()], value));
    }
}
BENCHMARK(LookUpInMap);

void LookUpInStandardMap(benchmark::State& state) {
    const std::vector<int> keys = Keys();
    std::unordered_map<int, int> map;
    for (const int key : keys) {
        map[key] = key;
    }
    std::size_t next = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(map.find(keys[next++ % keys.size()]));
    }
}
BENCHMARK(LookUpInStandardMap);

}  // namespace
