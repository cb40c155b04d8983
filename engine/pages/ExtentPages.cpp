#include "engine/pages/ExtentPages.h"

#include <algorithm>

namespace engine {

void joinExtents(std::vector<ExtentPages>& some) {
    std::ranges::sort(some, {}, &ExtentPages::extent);
    auto last = some.begin();
    for (const ExtentPages& one : some) {
        if (one.extent == last->extent) {
            last->pages |= one.pages;
        } else {
            *++last = one;
        }
    }
    some.erase(last == some.end() ? last : last + 1, some.end());
}

}  // namespace engine
