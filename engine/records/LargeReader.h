#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/Database.h"
#include "engine/Pulse.h"
#include "engine/pages/PageStore.h"
#include "engine/values/Value.h"

namespace engine {

/// What the readers of one walk over a table have in common.
struct LargeWalk {
    Pulse* pulse = nullptr;
    /// Without it, a contradiction goes on to the caller.
    TurnAdvanced turnAdvanced;
    /// The row was changed while the backup ran, which may not have the pages of its newest values.
    bool isRowLate = false;
    std::uint64_t links = 0;  // followed so far
    std::uint64_t bytes = 0;  // given so far
};

/// Reads a value that lies outside its record: a tree of links with the pieces as its leaves.
///
/// Every link tells how long its part is, and a part that turns out otherwise ends the value. So neither loops nor
/// made-up counts are followed. Links and pieces that are shared by values, or by parts of one, would still make
/// gigabytes out of three pages: a walk ends its values when it has met more of them than the backup has room for.
class LargeReader final : public LargeValue {
public:
    using Failed = std::function<void(const char* why, Loss::Kind kind)>;

    /// `failed` hears of every value of which something is missing, or comes from a damaged page. A reader without a
    /// `walk` has one of its own.
    explicit LargeReader(const PageStore& store, Failed failed = {}, LargeWalk* walk = nullptr)
        : store_(store), failed_(std::move(failed)), walk_(walk != nullptr ? *walk : ownWalk_) {}
    LargeReader(const LargeReader&) = delete;
    LargeReader& operator=(const LargeReader&) = delete;

    /// Takes what the record holds in place of the value.
    void start(std::string_view pointer);

    std::uint64_t size() const override { return size_; }
    std::string_view next() override;
    const char* error() const override { return error_; }

private:
    struct Link {
        std::uint64_t length = 0;
        RecordId target;
    };
    /// The links of one node, and how many of them are done.
    struct Level {
        std::vector<Link> links;
        std::size_t done = 0;
    };

    PageStore::State readPage(PageId id);
    std::string_view load(RecordId id);
    bool isWithinReason() const;
    bool enter(std::string_view links, std::size_t endLength, std::uint64_t begin, std::uint64_t length);
    std::string_view fail(const char* why);

    const PageStore& store_;
    const Failed failed_;
    LargeWalk ownWalk_;
    LargeWalk& walk_;
    std::uint64_t valueId_ = 0;
    std::uint64_t size_ = 0;
    std::uint64_t given_ = 0;
    std::vector<Level> levels_;
    const char* error_ = nullptr;
    std::array<char, pageSize> page_{};
    PageId loaded_;
    bool isLoadedDamaged_ = false;
};

}  // namespace engine
