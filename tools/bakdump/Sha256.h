#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class Sha256 {
public:
    void add(std::string_view bytes);
    /// Ends the sum; lowercase hex.
    std::string finish();

private:
    static constexpr std::size_t blockSize = 64;
    void addBlock(const unsigned char* block);

    std::array<std::uint32_t, 8> state_{0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                                        0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    std::string rest_;
    std::uint64_t length_ = 0;
};
