// What libFuzzer calls. See tools/fuzz.

#include "tests/fuzz/road/Mutator.h"
#include "tests/fuzz/road/Road.h"

// libFuzzer expects 0 from each run; other values are reserved or keep the input out of the
// corpus.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    fuzz::walkSpoilt(fuzz::Input::from({data, size}));
    return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned int seed) {
    fuzz::Input input = fuzz::Input::from({data, size});
    fuzz::Mutator(seed).mutate(input);
    // The buffer has room for `maxSize` bytes, so the input may grow beyond `size`.
    return input.writeTo({data, maxSize});
}
