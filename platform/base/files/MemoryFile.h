#pragma once

#include <cstdlib>
#include <memory>

#include "platform/base/files/File.h"

/// A file in memory. It grows as it is written, unless it lies over foreign bytes: writing behind their end is then a
/// "disk full".
class CMemFile : public CFile {
    DECLARE_DYNAMIC(CMemFile)

public:
    /// `growBytes` has no effect: the file grows in proportion to its size.
    explicit CMemFile(UINT growBytes = 1024) { static_cast<void>(growBytes); }
    CMemFile(BYTE* bytes, UINT size) { Attach(bytes, size); }

    /// The file's content are these bytes, which stay the caller's and must outlive it.
    void Attach(BYTE* bytes, UINT size);
    /// The file's own bytes, for the caller to free with `free`; null if nothing was written. The file is empty then.
    BYTE* Detach();

    BOOL Open(LPCWSTR, UINT, CFileException*) override { return FALSE; }
    UINT Read(void* buffer, UINT count) override;
    void Write(const void* buffer, UINT count) override;
    ULONGLONG Seek(LONGLONG offset, UINT from) override;
    ULONGLONG GetPosition() const override { return position_; }
    ULONGLONG GetLength() const override { return length_; }
    void SetLength(ULONGLONG length) override;
    void Flush() override {}
    void Close() override;
    void Abort() override { CMemFile::Close(); }

protected:
    bool HasOwnBytes() const { return own_ != nullptr; }

private:
    struct Free {
        void operator()(BYTE* bytes) const { std::free(bytes); }
    };

    void Reserve(ULONGLONG length);

    std::unique_ptr<BYTE, Free> own_;
    BYTE* bytes_ = nullptr;  ///< the own or the foreign ones
    ULONGLONG capacity_ = 0;
    ULONGLONG length_ = 0;
    ULONGLONG position_ = 0;
};

/// A file whose content changes hands as a block of global memory, with the clipboard and with drag and drop.
class CSharedFile : public CMemFile {
    DECLARE_DYNAMIC(CSharedFile)

public:
    explicit CSharedFile(UINT allocFlags = 0x2002, UINT growBytes = 4096);
    ~CSharedFile() override;

    /// Takes the block over as its content. Null: the file is empty.
    void SetHandle(HGLOBAL block);
    /// The content as a block that is the caller's; null if there is no memory for it. The file is empty then.
    HGLOBAL Detach();

    void Close() override;

private:
    HGLOBAL block_ = nullptr;
};
