/*
 * Turns error numbers into exceptions that carry a cause and an English message. Archive causes
 * index a table of messages directly, while file errors are searched for in a table that gives
 * both cause and message. The text is held as UTF-8 in the base class and converted only when
 * GetErrorMessage is called.
 */
#include "platform/base/Exception.h"

#include <iterator>

#include "platform/base/system/LastError.h"
#include "platform/base/text/HostText.h"

IMPLEMENT_DYNAMIC(CException, CObject)
IMPLEMENT_DYNAMIC(CNotSupportedException, CException)
IMPLEMENT_DYNAMIC(CInvalidArgException, CException)
IMPLEMENT_DYNAMIC(CResourceException, CException)
IMPLEMENT_DYNAMIC(CUserException, CException)
IMPLEMENT_DYNAMIC(CArchiveException, CException)
IMPLEMENT_DYNAMIC(CFileException, CException)

namespace {

// Indexed by the causes of CArchiveException, so the order must be that of its enum; a new cause
// needs its message at the same place.
constexpr const char* kArchiveMessages[] = {
    "No error occurred.",
    "The stored data cannot be read.",
    "The data is open for reading only.",
    "The stored data ends too early.",
    "The data is open for writing only.",
    "The stored data is damaged.",
    "The stored data has an object of an unknown or unexpected kind.",
    "The stored data is of another version.",
};

struct FileError {
    DWORD error;
    int cause;
    const char* message;
};
// Several errors may share a cause and still differ in message: a write-protected disk and an
// existing file both give accessDenied. The row for ERROR_SUCCESS serves the constructor's default
// of 0.
constexpr FileError kFileErrors[] = {
    {ERROR_SUCCESS, CFileException::none, "No error occurred."},
    {ERROR_FILE_NOT_FOUND, CFileException::fileNotFound, "The file was not found."},
    {ERROR_PATH_NOT_FOUND, CFileException::badPath, "The folder was not found."},
    {ERROR_INVALID_NAME, CFileException::badPath, "The name is not valid."},
    {ERROR_FILENAME_EXCED_RANGE, CFileException::badPath, "The name is too long."},
    {ERROR_TOO_MANY_OPEN_FILES, CFileException::tooManyOpenFiles, "Too many files are open."},
    {ERROR_ACCESS_DENIED, CFileException::accessDenied, "Access was denied."},
    {ERROR_WRITE_PROTECT, CFileException::accessDenied, "The disk is write-protected."},
    {ERROR_ALREADY_EXISTS, CFileException::accessDenied, "The file exists already."},
    {ERROR_INVALID_HANDLE, CFileException::invalidFile, "The file is not open."},
    {ERROR_NEGATIVE_SEEK, CFileException::badSeek, "A position before the start of the file was asked for."},
    {ERROR_SHARING_VIOLATION, CFileException::sharingViolation, "The file is in use."},
    {ERROR_DISK_FULL, CFileException::diskFull, "The disk is full."},
    {ERROR_FILE_TOO_LARGE, CFileException::diskFull, "The file is too large for its disk."},
};
// Stands for every number not in the table. Its own error number is not passed on; the exception
// keeps the one it was given.
constexpr FileError kOtherFileError = {ERROR_GEN_FAILURE, CFileException::genericException,
                                       "The file could not be read or written."};

// The reference is to a constant table, so it stays valid after the call.
const FileError& Lookup(DWORD error) {
    for (const FileError& known : kFileErrors) {
        if (known.error == error) {
            return known;
        }
    }
    return kOtherFileError;
}

// With a name the result reads like "a.txt: The file is in use."; without one, the message stands
// alone.
std::string FileMessage(DWORD error, const CString& fileName) {
    const std::string message = Lookup(error).message;
    return fileName.IsEmpty() ? message : ToUtf8(fileName) + ": " + message;
}

}  // namespace

CString CException::GetErrorMessage() const {
    return FromUtf8(message_);
}

// A cause outside the table, such as 8 or -1, gets the general message, but m_cause keeps the
// number as given.
CArchiveException::CArchiveException(int cause)
    : CException(kArchiveMessages[cause >= 0 && cause < static_cast<int>(std::size(kArchiveMessages))
                                      ? cause
                                      : static_cast<int>(genericException)]),
      m_cause(cause) {}

// The base is built before the members, so the message is made from the parameters and not from
// m_lOsError or m_strFileName.
CFileException::CFileException(DWORD error, const CString& fileName)
    : CException(FileMessage(error, fileName)), m_cause(CauseOf(error)), m_lOsError(error), m_strFileName(fileName) {}

int CFileException::CauseOf(DWORD error) {
    return Lookup(error).cause;
}
