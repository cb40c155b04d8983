#include "platform/app/dialogs/DialogFields.h"

#include <charconv>
#include <limits>
#include <string>
#include <type_traits>

#include "platform/app/controls/StringListCtrl.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/Exception.h"
#include "platform/base/text/HostText.h"
#include "platform/controls/simple/ButtonMessages.h"

namespace {

CString TextOf(HWND control) {
    CString text;
    const int length = ::GetWindowTextLength(control);
    ::GetWindowText(control, text.GetBuffer(length), length + 1);
    text.ReleaseBuffer();
    return text;
}

/// A dialog that sets what is there already would move the caret and mark the text as changed.
void SetTextIfNew(HWND control, const CString& text) {
    if (TextOf(control) != text) {
        ::SetWindowText(control, text);
    }
}

[[noreturn]] void Refuse(CDataExchange* exchange, const CString& why) {
    AfxMessageBox(why, MB_OK | MB_ICONEXCLAMATION);
    exchange->Fail();
}

template <class Number>
void ExchangeNumber(CDataExchange* exchange, int id, Number& value) {
    const HWND control = exchange->PrepareEditCtrl(id);
    if (!exchange->m_bSaveAndValidate) {
        char digits[64];
        std::to_chars_result end{};
        if constexpr (std::is_floating_point_v<Number>) {
            // As many digits as the type really knows, so that 0.1 stays 0.1.
            end = std::to_chars(digits, std::end(digits), value, std::chars_format::general,
                                std::numeric_limits<Number>::digits10);
        } else {
            end = std::to_chars(digits, std::end(digits), value);
        }
        SetTextIfNew(control, FromUtf8({digits, end.ptr}));
        return;
    }
    const std::string text = ToUtf8(TextOf(control).Trim());
    const char* const first = text.data() + (text.starts_with('+') ? 1 : 0);
    Number read{};
    const auto [end, error] = std::from_chars(first, text.data() + text.size(), read);
    if (error == std::errc() && end == text.data() + text.size() && !text.empty()) {
        value = read;
        return;
    }
    Refuse(exchange, std::is_floating_point_v<Number> ? u"Please enter a number."
                     : std::is_same_v<Number, BYTE>   ? u"Please enter an integer between 0 and 255."
                     : std::is_unsigned_v<Number>     ? u"Please enter a positive integer."
                                                      : u"Please enter an integer.");
}

template <class Number>
void CheckRange(CDataExchange* exchange, Number value, Number least, Number most, LPCTSTR explanation) {
    if (exchange->m_bSaveAndValidate && !(value >= least && value <= most)) {
        CString why;
        why.Format(explanation, least, most);
        Refuse(exchange, why);
    }
}

void ExchangeIndex(CDataExchange* exchange, int id, int& index, const StringListMessages& list) {
    const HWND control = exchange->PrepareCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        index = static_cast<int>(::SendMessage(control, list.getSelection, 0, 0));
    } else {
        ::SendMessage(control, list.setSelection, static_cast<WPARAM>(index), 0);
    }
}

/// Answers whether the list has the text, which is then selected.
bool SelectText(HWND control, const CString& value, const StringListMessages& list, bool exact) {
    const LRESULT found = ::SendMessage(control, exact ? list.findExact : list.find, ~WPARAM{0},
                                        reinterpret_cast<LPARAM>(value.GetString()));
    ::SendMessage(control, list.setSelection, static_cast<WPARAM>(found), 0);
    return found >= 0;
}

void ExchangeListText(CDataExchange* exchange, int id, CString& value, bool exact) {
    const HWND control = exchange->PrepareCtrl(id);
    if (!exchange->m_bSaveAndValidate) {
        SelectText(control, value, kListBoxMessages, exact);
        return;
    }
    const LRESULT selected = ::SendMessage(control, LB_GETCURSEL, 0, 0);
    value.Empty();
    if (selected >= 0) {
        const auto index = static_cast<WPARAM>(selected);
        const auto length = static_cast<int>(::SendMessage(control, LB_GETTEXTLEN, index, 0));
        ::SendMessage(control, LB_GETTEXT, index, reinterpret_cast<LPARAM>(value.GetBuffer(length)));
        value.ReleaseBuffer();
    }
}

void ExchangeComboText(CDataExchange* exchange, int id, CString& value, bool exact) {
    const HWND control = exchange->PrepareCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        value = TextOf(control);
    } else if (!SelectText(control, value, kComboBoxMessages, exact)) {
        SetTextIfNew(control, value);
    }
}

}  // namespace

void DDX_Control(CDataExchange* exchange, int id, CWnd& control) {
    if (control.m_hWnd) {
        return;
    }
    const HWND window = exchange->PrepareCtrl(id);
    // A second object for the same control would take its messages away from the first.
    if (CWnd::FromHandlePermanent(window) || !control.SubclassWindow(window)) {
        throw CNotSupportedException();
    }
}

void DDX_Text(CDataExchange* exchange, int id, CString& value) {
    const HWND control = exchange->PrepareEditCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        value = TextOf(control);
    } else {
        SetTextIfNew(control, value);
    }
}

void DDX_Text(CDataExchange* exchange, int id, BYTE& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, short& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, int& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, UINT& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, LONGLONG& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, ULONGLONG& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, float& value) {
    ExchangeNumber(exchange, id, value);
}
void DDX_Text(CDataExchange* exchange, int id, double& value) {
    ExchangeNumber(exchange, id, value);
}

void DDX_Check(CDataExchange* exchange, int id, int& value) {
    const HWND control = exchange->PrepareCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        value = static_cast<int>(::SendMessage(control, BM_GETCHECK, 0, 0));
    } else {
        ::SendMessage(control, BM_SETCHECK, static_cast<WPARAM>(value), 0);
    }
}

void DDX_Radio(CDataExchange* exchange, int id, int& value) {
    HWND control = exchange->PrepareCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        value = -1;
    }
    int place = 0;
    do {
        const bool isRadio = (::SendMessage(control, WM_GETDLGCODE, 0, 0) & DLGC_RADIOBUTTON) != 0;
        if (isRadio && exchange->m_bSaveAndValidate) {
            if (::SendMessage(control, BM_GETCHECK, 0, 0)) {
                value = place;
            }
        } else if (isRadio) {
            ::SendMessage(control, BM_SETCHECK, place == value, 0);
        }
        place += isRadio;
        control = ::GetWindow(control, GW_HWNDNEXT);
    } while (control && !(::GetWindowLong(control, GWL_STYLE) & static_cast<LONG>(WS_GROUP)));
}

void DDX_LBIndex(CDataExchange* exchange, int id, int& index) {
    ExchangeIndex(exchange, id, index, kListBoxMessages);
}
void DDX_CBIndex(CDataExchange* exchange, int id, int& index) {
    ExchangeIndex(exchange, id, index, kComboBoxMessages);
}
void DDX_LBString(CDataExchange* exchange, int id, CString& value) {
    ExchangeListText(exchange, id, value, false);
}
void DDX_LBStringExact(CDataExchange* exchange, int id, CString& value) {
    ExchangeListText(exchange, id, value, true);
}
void DDX_CBString(CDataExchange* exchange, int id, CString& value) {
    ExchangeComboText(exchange, id, value, false);
}
void DDX_CBStringExact(CDataExchange* exchange, int id, CString& value) {
    ExchangeComboText(exchange, id, value, true);
}

void DDX_Scroll(CDataExchange* exchange, int id, int& position) {
    const HWND control = exchange->PrepareCtrl(id);
    if (exchange->m_bSaveAndValidate) {
        position = ::GetScrollPos(control, SB_CTL);
    } else {
        ::SetScrollPos(control, SB_CTL, position, TRUE);
    }
}

void DDV_MaxChars(CDataExchange* exchange, const CString& value, int most) {
    if (exchange->m_bSaveAndValidate && value.GetLength() > most) {
        CString why;
        why.Format(u"Please enter no more than %d characters.", most);
        Refuse(exchange, why);
    }
}

void DDV_MinMaxInt(CDataExchange* exchange, int value, int least, int most) {
    CheckRange(exchange, value, least, most, u"Please enter an integer between %d and %d.");
}
void DDV_MinMaxUInt(CDataExchange* exchange, UINT value, UINT least, UINT most) {
    CheckRange(exchange, value, least, most, u"Please enter an integer between %u and %u.");
}
void DDV_MinMaxDouble(CDataExchange* exchange, double value, double least, double most) {
    CheckRange(exchange, value, least, most, u"Please enter a number between %g and %g.");
}
