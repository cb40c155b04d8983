#pragma once

#include <exception>
#include <new>
#include <string>

#include "platform/base/objects/Object.h"
#include "platform/base/text/String.h"

/// The class library's exceptions. They are thrown by value and caught by reference, so nobody deletes them:
///
///     catch (const CFileException& error) { ... }
///
/// All are std::exceptions too. Where memory runs out, the language's own exception comes.
class CException : public CObject, public std::exception {
    DECLARE_DYNAMIC(CException)

public:
    CException(const CException& other) : CObject(), std::exception(other), message_(other.message_) {}

    CException& operator=(const CException& other) {
        message_ = other.message_;
        return *this;
    }

    const char* what() const noexcept override { return message_.c_str(); }
    CString GetErrorMessage() const;

protected:
    explicit CException(std::string message) : message_(std::move(message)) {}

private:
    std::string message_;
};

using CMemoryException = std::bad_alloc;

/// An operation was asked of an object that cannot do it.
class CNotSupportedException : public CException {
    DECLARE_DYNAMIC(CNotSupportedException)

public:
    CNotSupportedException() : CException("The operation is not supported.") {}
};

class CInvalidArgException : public CException {
    DECLARE_DYNAMIC(CInvalidArgException)

public:
    CInvalidArgException() : CException("An argument is out of range.") {}
};

/// A resource that the program cannot do without is missing.
class CResourceException : public CException {
    DECLARE_DYNAMIC(CResourceException)

public:
    CResourceException() : CException("A required resource is missing.") {}
};

/// Ends an operation whose reason the user knows already.
class CUserException : public CException {
    DECLARE_DYNAMIC(CUserException)

public:
    CUserException() : CException("The operation was stopped.") {}
};

class CArchiveException : public CException {
    DECLARE_DYNAMIC(CArchiveException)

public:
    enum { none, genericException, readOnly, endOfFile, writeOnly, badIndex, badClass, badSchema };

    explicit CArchiveException(int cause);

    int m_cause;
};

class CFileException : public CException {
    DECLARE_DYNAMIC(CFileException)

public:
    enum {
        none,
        genericException,
        fileNotFound,
        badPath,
        tooManyOpenFiles,
        accessDenied,
        invalidFile,
        removeCurrentDir,
        directoryFull,
        badSeek,
        hardIO,
        sharingViolation,
        lockViolation,
        diskFull,
        endOfFile
    };

    /// `error` is one of GetLastError's numbers; the cause follows from it.
    explicit CFileException(DWORD error = 0, const CString& fileName = CString());

    static int CauseOf(DWORD error);

    int m_cause;
    DWORD m_lOsError;
    CString m_strFileName;
};
