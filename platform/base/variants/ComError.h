#pragma once

#include <exception>
#include <string>

#include "platform/base/text/String.h"
#include "platform/base/variants/Result.h"

/// A failed interface call. Thrown by value, caught by reference.
class _com_error : public std::exception {
public:
    /// Without a description, the number's own.
    explicit _com_error(HRESULT error, const CString& description = CString(), const CString& source = CString());

    HRESULT Error() const { return error_; }
    const CString& Description() const { return description_; }
    /// Who reported it.
    const CString& Source() const { return source_; }
    const char* what() const noexcept override { return message_.c_str(); }

private:
    HRESULT error_;
    CString description_;
    CString source_;
    std::string message_;
};

/// What drag and drop and the clipboard throw.
using COleException = _com_error;

/// Throws if the call failed.
inline void CheckResult(HRESULT result) {
    if (FAILED(result)) {
        throw _com_error(result);
    }
}
