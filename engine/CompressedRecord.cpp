#include "engine/CompressedRecord.h"

namespace engine {

namespace {

/// Compressed tables are named as such rather than read wrongly.
class NotUnderstood : public CompressedRecords {
public:
    bool enter(std::string_view) override { return false; }
    Result read(std::string_view, std::span<StoredField>) override { return Result::Broken; }
};

}  // namespace

std::unique_ptr<CompressedRecords> compressedRecords(const Rowset&) {
    return std::make_unique<NotUnderstood>();
}

}  // namespace engine
