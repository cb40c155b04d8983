#include "tests/fuzz/road/PatchedBackup.h"

#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>
#include <system_error>

#include "tests/support/Bytes.h"
#include "tests/support/Page.h"

namespace fuzz {

namespace {

using support::get;
using support::put;

constexpr std::size_t pageSize = support::Page::size;

/// One change: what, where, and the new bytes.
struct Change {
    enum class Kind : std::uint8_t {
        PageBytes,    // `place` = page, `offset` in it
        RecordBytes,  // counted from the record at slot `offset / 256`
        BlockBytes,   // `place` = descriptor block
        OtherPage,    // the page becomes a copy of page `offset`, under its own number
    };
    static constexpr std::size_t headSize = 6;

    Kind kind;
    std::uint16_t place;
    std::uint16_t offset;
    std::size_t length;

    explicit Change(const std::uint8_t* head)
        : kind(Kind(head[0] % 4)),
          place(static_cast<std::uint16_t>(head[1] | head[2] << 8)),
          offset(static_cast<std::uint16_t>(head[3] | head[4] << 8)),
          length(head[5] % 32) {}
};

void sealWords(char* bytes, std::size_t size) {
    std::uint16_t sum = 0;
    for (std::size_t i = 0; i + 2 < size; i += 2) {
        sum = static_cast<std::uint16_t>(sum ^ get<std::uint16_t>(bytes + i));
    }
    put<std::uint16_t>(bytes + size - 2, sum);
}

}  // namespace

PatchedBackup::PatchedBackup(const support::Database& database) : handle_(::memfd_create("backup", MFD_CLOEXEC)) {
    if (handle_ < 0) {
        throw std::system_error(errno, std::generic_category(), "no memory file");
    }
    {
        support::BackupWriter writer(path());
        runs_ = writer.addFull(database).runs.front();
    }
    original_.resize(static_cast<std::size_t>(::lseek(handle_, 0, SEEK_END)));
    if (::pread(handle_, original_.data(), original_.size(), 0) != static_cast<ssize_t>(original_.size())) {
        throw std::system_error(errno, std::generic_category(), "reading a memory file");
    }
    current_ = original_;
    for (const char* type : {"TAPE", "SSET", "VOLB", "MSCI", "MSDA", "MSLS", "ESET"}) {
        for (std::size_t at = original_.find(type); at != original_.npos; at = original_.find(type, at + 1)) {
            if (at % 512 == 0) {
                blocks_.push_back(at);
            }
        }
    }
}

PatchedBackup::~PatchedBackup() {
    ::close(handle_);
}

std::filesystem::path PatchedBackup::path() const {
    return "/proc/self/fd/" + std::to_string(handle_);
}

std::uint64_t PatchedBackup::pageOffset(std::uint32_t page) const {
    const support::WrittenSet::Run& run = runs_.front();
    return run.offset + page % (run.length / pageSize) * pageSize;
}

void PatchedBackup::write(std::uint64_t offset, std::string_view bytes) {
    bytes = bytes.substr(0, current_.size() - std::min<std::uint64_t>(offset, current_.size()));
    std::copy(bytes.begin(), bytes.end(), current_.begin() + static_cast<std::ptrdiff_t>(offset));
    changed_.emplace_back(offset, bytes.size());
}

void PatchedBackup::apply(std::span<const std::uint8_t> changes, bool keepsSums) {
    std::vector<std::uint64_t> pages;
    while (changes.size() > Change::headSize) {
        const Change change(changes.data());
        changes = changes.subspan(Change::headSize);
        const std::size_t length = std::min(change.length, changes.size());
        const std::string_view bytes(reinterpret_cast<const char*>(changes.data()), length);
        changes = changes.subspan(length);
        if (change.kind == Change::Kind::BlockBytes) {
            write(blocks_[change.place % blocks_.size()] + change.offset % 1024, bytes);
            continue;
        }
        const std::uint64_t page = pageOffset(change.place);
        const char* content = current_.data() + page;
        if (change.kind == Change::Kind::OtherPage) {
            std::string copy = current_.substr(pageOffset(change.offset), pageSize);
            std::copy(content + 32, content + 38, copy.begin() + 32);
            write(page, copy);
        } else if (change.kind == Change::Kind::RecordBytes) {
            const std::size_t slots = get<std::uint16_t>(content + 22);
            const std::size_t slot = slots ? change.offset / 256U % slots : 0;
            const auto record = get<std::uint16_t>(content + pageSize - 2 - 2 * (slot % 4000));
            write(page + (record + change.offset % 256U) % (pageSize - 32), bytes);
        } else {
            write(page + change.offset % (pageSize - 32), bytes);
        }
        pages.push_back(page);
    }
    if (keepsSums) {
        for (const std::uint64_t page : pages) {
            sealPage(page);
        }
        sealHeaders();
    }
    for (const auto& [offset, length] : changed_) {
        [[maybe_unused]] const ssize_t written =
            ::pwrite(handle_, current_.data() + offset, length, static_cast<off_t>(offset));
    }
}

void PatchedBackup::sealPage(std::uint64_t offset) {
    support::sealPage(current_.data() + offset);
    changed_.emplace_back(offset + 60, 4);
}

void PatchedBackup::sealHeaders() {
    constexpr std::size_t headerSize = 52;
    for (const std::uint64_t block : blocks_) {
        sealWords(current_.data() + block, headerSize);
        changed_.emplace_back(block + headerSize - 2, 2);
    }
}

void PatchedBackup::restore() {
    for (const auto& [offset, length] : changed_) {
        original_.copy(current_.data() + offset, length, offset);
        [[maybe_unused]] const ssize_t written =
            ::pwrite(handle_, original_.data() + offset, length, static_cast<off_t>(offset));
    }
    changed_.clear();
}

}  // namespace fuzz
