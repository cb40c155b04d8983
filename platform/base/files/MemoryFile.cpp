/*
 * Keeps a file's content in one run of memory: its own, grown by realloc, or foreign bytes that it
 * does not free. bytes_ points at whichever is in use, and own_ is set for the first kind alone,
 * which is how Reserve tells them apart. The derived class lays such foreign bytes over a global
 * block, locked until it is closed or handed out.
 */
#include "platform/base/files/MemoryFile.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <utility>

#include "platform/base/system/GlobalBlocks.h"

IMPLEMENT_DYNAMIC(CMemFile, CFile)
IMPLEMENT_DYNAMIC(CSharedFile, CMemFile)

void CMemFile::Attach(BYTE* bytes, UINT size) {
    CMemFile::Close();
    bytes_ = bytes;
    capacity_ = length_ = size;
}

BYTE* CMemFile::Detach() {
    BYTE* bytes = own_.release();
    CMemFile::Close();
    return bytes;
}

UINT CMemFile::Read(void* buffer, UINT count) {
    const ULONGLONG left = length_ > position_ ? length_ - position_ : 0;
    const auto step = static_cast<UINT>(std::min<ULONGLONG>(left, count));
    if (step > 0) {
        std::memcpy(buffer, bytes_ + position_, step);
        position_ += step;
    }
    return step;
}

void CMemFile::Write(const void* buffer, UINT count) {
    if (count == 0) {
        return;
    }
    // A seek may have gone behind the end. With length 10, position 15 and 5 bytes to write, bytes
    // 10 to 14 become 0 and the length 20.
    if (position_ > length_) {
        SetLength(position_);
    }
    const ULONGLONG end = position_ + count;
    Reserve(end);
    std::memcpy(bytes_ + position_, buffer, count);
    position_ = end;
    length_ = std::max(length_, end);
}

ULONGLONG CMemFile::Seek(LONGLONG offset, UINT from) {
    const ULONGLONG base = from == begin ? 0 : from == current ? position_ : length_;
    // From position 10 an offset of -20 fails, as 10 < 20, while -10 leads to 0.
    if (offset < 0 && base < ULONGLONG{0} - static_cast<ULONGLONG>(offset)) {
        throw CFileException(ERROR_NEGATIVE_SEEK);
    }
    return position_ = base + static_cast<ULONGLONG>(offset);
}

void CMemFile::Reserve(ULONGLONG length) {
    if (length > capacity_) {
        if (bytes_ && !own_) {
            throw CFileException(ERROR_DISK_FULL);
        }
        const ULONGLONG capacity = std::max(length, capacity_ + capacity_ / 2);
        void* larger =
            length > std::numeric_limits<std::ptrdiff_t>::max() / 2 ? nullptr : std::realloc(own_.get(), capacity);
        if (!larger) {
            throw std::bad_alloc();
        }
        // realloc has already freed or reused the old memory, so own_ must let go of it without
        // freeing.
        static_cast<void>(own_.release());
        own_.reset(static_cast<BYTE*>(larger));
        bytes_ = own_.get();
        capacity_ = capacity;
    }
}

void CMemFile::SetLength(ULONGLONG length) {
    Reserve(length);
    if (length > length_) {
        std::memset(bytes_ + length_, 0, length - length_);
    }
    length_ = length;
    position_ = std::min(position_, length);
}

void CMemFile::Close() {
    own_.reset();
    bytes_ = nullptr;
    capacity_ = length_ = position_ = 0;
}

CSharedFile::CSharedFile(UINT, UINT growBytes) : CMemFile(growBytes) {}

CSharedFile::~CSharedFile() {
    // The base destructor no longer reaches this override, and the block would stay locked.
    CSharedFile::Close();
}

void CSharedFile::SetHandle(HGLOBAL block) {
    Close();
    block_ = block;
    if (auto* bytes = static_cast<BYTE*>(GlobalLock(block))) {
        Attach(bytes, static_cast<UINT>(GlobalSize(block)));
    }
}

// A block taken over goes back as it is. Own bytes are trimmed to the length, which is read first
// because CMemFile::Detach sets it to 0. Foreign bytes, or none, are copied into a new block.
HGLOBAL CSharedFile::Detach() {
    HGLOBAL block = std::exchange(block_, nullptr);
    if (block) {
        GlobalUnlock(block);
    } else if (const ULONGLONG length = GetLength(); length > 0 && HasOwnBytes()) {
        // Handed over as they are: they may be many.
        return AdoptGlobalBlock(std::realloc(CMemFile::Detach(), length), length);
    } else if ((block = GlobalAlloc(GMEM_MOVEABLE, length))) {
        Seek(0, begin);
        Read(GlobalLock(block), static_cast<UINT>(length));
        GlobalUnlock(block);
    }
    CMemFile::Close();
    return block;
}

void CSharedFile::Close() {
    CMemFile::Close();
    if (block_) {
        GlobalUnlock(block_);
        GlobalFree(std::exchange(block_, nullptr));
    }
}
