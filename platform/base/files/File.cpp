#include "platform/base/files/File.h"

#include <algorithm>
#include <utility>

#include "platform/base/text/HostText.h"

IMPLEMENT_DYNAMIC(CFile, CObject)
IMPLEMENT_DYNAMIC(CStdioFile, CFile)

CFile::CFile(LPCWSTR fileName, UINT openFlags) {
    CFileException error;
    // Not virtual here: a derived class opens in its own constructor.
    if (!CFile::Open(fileName, openFlags, &error)) {
        throw error;
    }
}

CFile::~CFile() {
    if (closeOnDelete_) {
        CFile::Abort();
    }
}

BOOL CFile::Open(LPCWSTR fileName, UINT openFlags, CFileException* error) {
    constexpr UINT kAccessMask = modeWrite | modeReadWrite;
    static constexpr DWORD kAccess[] = {GENERIC_READ, GENERIC_WRITE, GENERIC_READ | GENERIC_WRITE,
                                        GENERIC_READ | GENERIC_WRITE};
    const DWORD disposition = !(openFlags & modeCreate)    ? OPEN_EXISTING
                              : openFlags & modeNoTruncate ? OPEN_ALWAYS
                                                           : CREATE_ALWAYS;
    CFile::Abort();
    path_ = fileName;
    m_hFile = CreateFile(fileName, kAccess[openFlags & kAccessMask], 0, nullptr, disposition, 0, nullptr);
    closeOnDelete_ = m_hFile != hFileNull;
    if (!closeOnDelete_ && error) {
        *error = CFileException(GetLastError(), path_);
    }
    return closeOnDelete_;
}

UINT CFile::Read(void* buffer, UINT count) {
    DWORD done = 0;
    if (!ReadFile(m_hFile, buffer, count, &done)) {
        ThrowLastError();
    }
    return done;
}

void CFile::Write(const void* buffer, UINT count) {
    if (!WriteFile(m_hFile, buffer, count, nullptr)) {
        ThrowLastError();
    }
}

ULONGLONG CFile::Seek(LONGLONG offset, UINT from) {
    LARGE_INTEGER position{};
    if (!SetFilePointerEx(m_hFile, {offset}, &position, from)) {
        ThrowLastError();
    }
    return static_cast<ULONGLONG>(position.QuadPart);
}

ULONGLONG CFile::GetPosition() const {
    LARGE_INTEGER position{};
    if (!SetFilePointerEx(m_hFile, {0}, &position, current)) {
        ThrowLastError();
    }
    return static_cast<ULONGLONG>(position.QuadPart);
}

ULONGLONG CFile::GetLength() const {
    LARGE_INTEGER size{};
    if (!GetFileSizeEx(m_hFile, &size)) {
        ThrowLastError();
    }
    return static_cast<ULONGLONG>(size.QuadPart);
}

void CFile::SetLength(ULONGLONG length) {
    Seek(static_cast<LONGLONG>(length), begin);
    if (!SetEndOfFile(m_hFile)) {
        ThrowLastError();
    }
}

void CFile::Flush() {
    if (m_hFile != hFileNull && !FlushFileBuffers(m_hFile)) {
        ThrowLastError();
    }
}

void CFile::Close() {
    const BOOL closed = m_hFile == hFileNull || CloseHandle(m_hFile);
    m_hFile = hFileNull;
    closeOnDelete_ = false;
    if (!closed) {
        ThrowLastError();
    }
}

void CFile::Abort() {
    if (m_hFile != hFileNull) {
        CloseHandle(m_hFile);
        m_hFile = hFileNull;
    }
    closeOnDelete_ = false;
}

void CFile::ThrowLastError() const {
    throw CFileException(GetLastError(), path_);
}

BOOL CStdioFile::ReadString(CString& line) {
    constexpr UINT kChunk = 4096;
    std::size_t end = buffered_.find('\n', next_);
    while (end == std::string::npos) {
        buffered_.erase(0, std::exchange(next_, 0));
        const std::size_t kept = buffered_.size();
        buffered_.resize(kept + kChunk);
        buffered_.resize(kept + Read(buffered_.data() + kept, kChunk));
        if (buffered_.size() == kept) {
            break;
        }
        end = buffered_.find('\n', kept);
    }
    if (end == std::string::npos && next_ == buffered_.size()) {
        line.Empty();
        return FALSE;
    }
    std::string_view text = std::string_view(buffered_).substr(next_, end - next_);
    next_ = std::min(end, buffered_.size() - 1) + 1;
    if (text.ends_with('\r')) {
        text.remove_suffix(1);
    }
    line = FromUtf8(text);
    return TRUE;
}

ULONGLONG CStdioFile::Seek(LONGLONG offset, UINT from) {
    if (from == current) {
        offset -= static_cast<LONGLONG>(buffered_.size() - next_);
    }
    buffered_.clear();
    next_ = 0;
    return CFile::Seek(offset, from);
}
