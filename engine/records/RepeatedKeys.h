#pragma once

#include <vector>

#include "engine/records/RowKeys.h"

namespace engine {

/// Tells which of very many keys came more than once, and takes a few others for them. It never gets larger than 150
/// MB: each key leaves two bits, and one that finds them set has come before.
class RepeatedKeys {
public:
    void add(const RowKey& key) {
        if (!once_.add(key)) {
            again_.add(key);
        }
    }
    bool mayHave(const RowKey& key) const { return again_.has(key); }

private:
    class Bits {
    public:
        explicit Bits(std::size_t count) : bits_(count) {}

        /// False where all of them were set.
        bool add(const RowKey& key) {
            const bool isNew = !has(key);
            bits_[key.one % bits_.size()] = true;
            bits_[key.other % bits_.size()] = true;
            return isNew;
        }
        bool has(const RowKey& key) const { return bits_[key.one % bits_.size()] && bits_[key.other % bits_.size()]; }

    private:
        std::vector<bool> bits_;
    };

    Bits once_{std::size_t{1} << 30};
    Bits again_{std::size_t{1} << 27};
};

}  // namespace engine
