#pragma once

#include "platform/base/Exception.h"
#include "platform/base/files/FileSystem.h"

/// A file of the host with 64-bit positions, and the base of those in memory. What goes wrong comes as a
/// CFileException, but for `Open`, which answers FALSE.
class CFile : public CObject {
    DECLARE_DYNAMIC(CFile)

public:
    enum OpenFlags : UINT {
        modeRead = 0x0000,
        modeWrite = 0x0001,
        modeReadWrite = 0x0002,
        shareExclusive = 0x0010,
        shareDenyWrite = 0x0020,
        shareDenyRead = 0x0030,
        shareDenyNone = 0x0040,
        modeCreate = 0x1000,      ///< an existing file is emptied
        modeNoTruncate = 0x2000,  ///< with modeCreate: an existing file keeps its content
        typeText = 0x4000,
        typeBinary = 0x8000
    };
    enum SeekPosition { begin, current, end };

    static inline const HANDLE hFileNull = INVALID_HANDLE_VALUE;

    CFile() = default;
    /// The handle stays the caller's.
    explicit CFile(HANDLE file) : m_hFile(file) {}
    CFile(LPCWSTR fileName, UINT openFlags);
    ~CFile() override;

    virtual BOOL Open(LPCWSTR fileName, UINT openFlags, CFileException* error = nullptr);

    /// Answers fewer bytes than asked for only at the end of the file.
    virtual UINT Read(void* buffer, UINT count);
    virtual void Write(const void* buffer, UINT count);
    /// Answers the new position, which may lie behind the end.
    virtual ULONGLONG Seek(LONGLONG offset, UINT from);
    virtual ULONGLONG GetPosition() const;
    virtual ULONGLONG GetLength() const;
    virtual void SetLength(ULONGLONG length);
    virtual void Flush();
    virtual void Close();
    /// Closes without a complaint.
    virtual void Abort();

    void SeekToBegin() { Seek(0, begin); }
    ULONGLONG SeekToEnd() { return Seek(0, end); }
    const CString& GetFilePath() const { return path_; }
    /// For a draft: its reader, its writer and the user know it by the name that it will have.
    void SetFilePath(const CString& path) { path_ = path; }

    HANDLE m_hFile = hFileNull;

protected:
    [[noreturn]] void ThrowLastError() const;

private:
    CString path_;
    bool closeOnDelete_ = false;
};

/// Reads UTF-8 text by lines, whether they end with a line feed alone or with a carriage return before it.
class CStdioFile : public CFile {
    DECLARE_DYNAMIC(CStdioFile)

public:
    using CFile::CFile;

    /// Without the end of the line. FALSE when nothing is left.
    BOOL ReadString(CString& line);
    ULONGLONG Seek(LONGLONG offset, UINT from) override;

private:
    std::string buffered_;
    std::size_t next_ = 0;
};
