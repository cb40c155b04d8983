/*
 * Gives a `_com_error` its text: the caller's description or, where that is empty, one found by
 * the error's number.
 */
#include "platform/base/variants/ComError.h"

#include "platform/base/text/HostText.h"

namespace {

struct Message {
    HRESULT error;
    LPCWSTR text;
};
constexpr Message kMessages[] = {
    {E_NOTIMPL, u"Not implemented"},
    {E_NOINTERFACE, u"No such interface supported"},
    {E_OUTOFMEMORY, u"Not enough memory"},
    {E_INVALIDARG, u"The parameter is incorrect"},
    {DISP_E_TYPEMISMATCH, u"Type mismatch."},
    {DISP_E_BADVARTYPE, u"Bad variable type."},
    {DISP_E_OVERFLOW, u"Out of present range."},
};

CString MessageOf(HRESULT error) {
    for (const Message& message : kMessages) {
        if (message.error == error) {
            return message.text;
        }
    }
    // A number without an entry is shown with eight digits, as "Unknown error 0x80004005" for
    // `E_FAIL`.
    CString text;
    text.Format(u"Unknown error 0x%08X", error);
    return text;
}

}  // namespace

// `message_` is made from the finished `description_`, so the class has to declare that one first.
_com_error::_com_error(HRESULT error, const CString& description, const CString& source)
    : error_(error),
      description_(description.IsEmpty() ? MessageOf(error) : description),
      source_(source),
      message_(ToUtf8(description_)) {}
