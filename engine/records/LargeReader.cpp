/*
 * Walks the tree of links that leads to a large value and hands out its bytes piece by piece.
 * start() learns the value's number and size and, unless the value is empty or broken, leaves a
 * first level of links in levels_. next() then takes one link after another from the deepest
 * level, loads its target, and either goes down a level or returns data. load() keeps a single
 * page in page_, so a returned view lasts only until another page is loaded. A failure empties
 * levels_, after which next() gives nothing, and the counters in walk_ bound the work of all
 * readers that share them.
 */
#include "engine/records/LargeReader.h"

#include "engine/records/DamagedPage.h"
#include "engine/records/Record.h"

namespace engine {

namespace {

constexpr std::size_t pointerLength = 16;      // to a root of its own: value id, record
constexpr std::size_t inlineHeadLength = 12;   // of a root that the record holds itself
constexpr std::size_t linkTargetLength = 8;    // page, file, slot
constexpr std::size_t deepest = 8;             // levels: far more than 2 GB need
constexpr std::uint64_t longest = 0x7fffffff;  // of any value
// The length stands at 2, the value's number at 4 and the kind at 12, which with its two bytes
// ends the head at 14.
constexpr std::size_t pieceHeadLength = 14;
constexpr std::uint8_t overflowRoot = 2, valueRoot = 4;  // first byte of a root that the record holds itself

enum class Piece : std::uint16_t { SmallRoot = 0, Node = 2, Data = 3, OldRoot = 4, Root = 5, Null = 8 };

constexpr const char* lostPiece = "a part of this value is lost";
constexpr const char* unknownForm = "this value is kept in an unknown form";

/// How the links of a node are laid out.
struct NodeForm {
    // Where the first link begins in the piece.
    std::size_t first;
    // Bytes of the end position that precedes each link's target.
    std::size_t endLength;
};

std::size_t linkCount(std::string_view piece) {
    return numberAt<std::uint16_t>(piece, 16);
}

// Empty when the count is zero, but also when the piece is too short for it: three links of a root
// need 24 + 3 * 12 = 60 bytes. Callers that must tell the two apart ask linkCount().
std::string_view linksOf(std::string_view piece, NodeForm form) {
    const std::size_t length = linkCount(piece) * (form.endLength + linkTargetLength);
    return form.first + length <= piece.size() ? piece.substr(form.first, length) : std::string_view{};
}

constexpr NodeForm innerForm{20, 8};
constexpr NodeForm rootForm{24, 4};

}  // namespace

// With the levels gone, next() returns an empty view from then on. The same view marks a proper
// end, so only error() tells them apart.
std::string_view LargeReader::fail(const char* why) {
    error_ = why;
    levels_.clear();
    if (failed_) {
        failed_(why, Loss::Kind::Incomplete);
    }
    return {};
}

// One reader can serve many values in turn, so everything about the last one is reset. The loaded
// page is kept, since the next value may have pieces on it too.
void LargeReader::start(std::string_view pointer) {
    levels_.clear();
    error_ = nullptr;
    size_ = 0;
    given_ = 0;
    if (pointer.size() == pointerLength) {
        valueId_ = numberAt<std::uint64_t>(pointer, 0);
        const RecordId root = recordIdAt(pointer, 8);
        const std::string_view piece = load(root);
        // An empty piece is too short to have a kind and so reads as Null, which is why that case
        // looks at the piece again.
        switch (static_cast<Piece>(numberAt<std::uint16_t>(piece, 12, static_cast<std::uint16_t>(Piece::Null)))) {
            case Piece::SmallRoot:
                size_ = numberAt<std::uint16_t>(piece, 14);
                break;
            case Piece::Data:
                size_ = piece.size() - pieceHeadLength;
                break;
            case Piece::OldRoot:
            case Piece::Root: {
                const std::string_view links = linksOf(piece, rootForm);
                if (!links.empty()) {
                    // Ends are running totals, so the last one is the size of the value. Two links
                    // take 24 bytes, and 24 - 8 - 4 = 12 is where the second one's end stands.
                    size_ = numberAt<std::uint32_t>(links, links.size() - linkTargetLength - rootForm.endLength);
                } else if (linkCount(piece) != 0) {
                    fail(lostPiece);
                }
                break;
            }
            case Piece::Null:
                if (piece.empty()) {
                    fail(lostPiece);
                }
                return;
            default:
                fail(unknownForm);
                return;
        }
        if (size_ > longest) {
            size_ = 0;
            fail(lostPiece);
        } else if (size_ > 0) {
            // The root becomes the only link of the first level, so next() loads it again and
            // holds it to this size like any other piece.
            levels_.push_back({{{size_, root}}, 0});
        }
        return;
    }
    if (pointer.size() < inlineHeadLength + 4 + linkTargetLength) {
        fail(unknownForm);
        return;
    }
    // The record holds four bytes of the number, while pieces carry eight; the shift makes them
    // comparable in load(). So 5 becomes 0x50000.
    valueId_ = std::uint64_t{numberAt<std::uint32_t>(pointer, 8)} << 16;
    const std::string_view links = pointer.substr(inlineHeadLength);
    // Bytes after the last whole link don't count: with 28 bytes of links, (28 / 12 - 1) * 12 = 12
    // leads to the second.
    size_ = numberAt<std::uint32_t>(links, (links.size() / 12 - 1) * 12);
    const bool hasLinks = size_ <= longest && enter(links, 4, 0, size_);
    // Other roots than the known two may be built the same way: then their pieces have the value's number.
    const auto form = numberAt<std::uint8_t>(pointer, 0);
    // hasLinks must be asked first, as levels_ is empty when enter() has refused the links.
    if (form != overflowRoot && form != valueRoot && (!hasLinks || load(levels_.back().links.front().target).empty())) {
        fail(unknownForm);
    } else if (!hasLinks) {
        fail(lostPiece);
    }
}

/// Twice, since old copies of rows may have come back, which lead to the values of the current ones.
bool LargeReader::isWithinReason() const {
    constexpr std::uint64_t smallestLink = 4 + linkTargetLength;
    return walk_.bytes <= 2 * store_.size() && walk_.links <= 2 * store_.size() / smallestLink;
}

// Tries again for as long as the store contradicts itself and turnAdvanced returns; what that
// throws goes on to the caller.
PageStore::State LargeReader::readPage(PageId id) {
    for (;;) {
        if (walk_.pulse != nullptr) {
            walk_.pulse->beat();
        }
        try {
            return store_.read(id, page_.data());
        } catch (const Contradiction& reason) {
            // For a row that was changed late, a missing page costs only this value and not the
            // whole walk.
            if (walk_.isRowLate && store_.isSurelyMissing(ExtentId::of(id))) {
                return PageStore::State::Missing;
            }
            if (!walk_.turnAdvanced) {
                throw;
            }
            walk_.turnAdvanced(reason);
        }
    }
}

/// The piece, as long as it says it is; empty when it is not a piece of this value.
std::string_view LargeReader::load(RecordId id) {
    if (!id.page || loaded_ != id.page) {
        // Forgotten before the read, so that a failed one can't leave its bytes to pass for the
        // page that was loaded before.
        loaded_ = {};
        const bool isGood = id.page && readPage(id.page) == PageStore::State::Good;
        // A good page that may be newer is marked as well, so its pieces are reported as doubtful
        // just like those of a damaged one.
        isLoadedDamaged_ = isGood ? store_.mayBeNewer(id.page, page_.data())
                                  : id.page && store_.takesDamagedPages() && store_.readDamaged(id.page, page_.data());
        const PageType type = PageHeader(page_.data()).type;
        if ((!isGood && !isLoadedDamaged_) || (type != PageType::LargeData && type != PageType::LargeTree)) {
            return {};
        }
        loaded_ = id.page;
    }
    const std::string_view record = recordAt(page_.data(), id.slot);
    const std::size_t length = numberAt<std::uint16_t>(record, 2);
    if (record.empty() || Record::kindOf(record) != Record::Kind::Piece || length < pieceHeadLength ||
        length > record.size() || numberAt<std::uint64_t>(record, 4) != valueId_) {
        return {};
    }
    if (isLoadedDamaged_ && failed_) {
        failed_(DamagedPage::doubt, Loss::Kind::Doubtful);
    }
    return record.substr(0, length);
}

/// Takes the links of a node for the part of the value that begins at `begin`. Their ends count from the start of the
/// node's part or of the whole value.
bool LargeReader::enter(std::string_view links, std::size_t endLength, std::uint64_t begin, std::uint64_t length) {
    Level level;
    const std::size_t step = endLength + linkTargetLength;
    // Four bytes in roots, eight in inner nodes.
    const auto endAt = [&](std::size_t at) {
        return endLength == 4 ? numberAt<std::uint32_t>(links, at) : numberAt<std::uint64_t>(links, at);
    };
    if (links.size() < step || levels_.size() >= deepest) {
        return false;
    }
    const std::uint64_t last = endAt((links.size() / step - 1) * step);
    if (last != length && last != begin + length) {
        return false;
    }
    // Zero if the ends count from the node's start, otherwise `begin`. For a part of 4000 bytes
    // from 8000 on, the last end is 4000 or 12000, which makes this 0 or 8000.
    std::uint64_t before = last - length;
    for (std::size_t at = 0; at + step <= links.size(); at += step) {
        // Ends must rise strictly, so every link has a length above zero. next() relies on that to
        // notice pieces without data.
        const std::uint64_t end = endAt(at);
        if (end <= before || end > last) {
            return false;
        }
        level.links.push_back({end - before, recordIdAt(links, at + endLength)});
        before = end;
    }
    // The links were copied out of page_, which the next load may overwrite.
    levels_.push_back(std::move(level));
    return true;
}

std::string_view LargeReader::next() {
    while (!levels_.empty()) {
        Level& level = levels_.back();
        if (level.done == level.links.size()) {
            levels_.pop_back();
            continue;
        }
        // Counted as done before going down, so that the walk resumes with the following link once
        // the lower level is popped.
        const Link link = level.links[level.done++];
        ++walk_.links;
        const std::string_view piece = load(link.target);
        std::string_view data;
        bool isNode = false;
        switch (static_cast<Piece>(numberAt<std::uint16_t>(piece, 12, static_cast<std::uint16_t>(Piece::Null)))) {
            case Piece::SmallRoot:
                // substr() throws for a start past the end, hence the limit for pieces shorter
                // than 20 bytes.
                data = piece.substr(std::min<std::size_t>(20, piece.size()), numberAt<std::uint16_t>(piece, 14));
                break;
            case Piece::Data:
                data = piece.substr(pieceHeadLength);
                break;
            case Piece::Node:
                isNode = enter(linksOf(piece, innerForm), innerForm.endLength, given_, link.length);
                break;
            case Piece::OldRoot:
            case Piece::Root:
                isNode = enter(linksOf(piece, rootForm), rootForm.endLength, given_, link.length);
                break;
            case Piece::Null:
                break;
        }
        if (isNode) {
            continue;
        }
        given_ += data.size();
        walk_.bytes += data.size();
        // A lost piece, a Null, an unknown kind and a node that enter() refused all arrive here
        // without data, and fail because no link has length zero.
        if (data.size() != link.length || given_ > store_.size() || !isWithinReason()) {
            return fail(lostPiece);
        }
        return data;
    }
    return {};
}

}  // namespace engine
