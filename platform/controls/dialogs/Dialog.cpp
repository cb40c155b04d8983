#include "platform/controls/dialogs/Dialog.h"

#include <memory>
#include <unordered_map>
#include <utility>

#include "platform/base/text/UserNumber.h"
#include "platform/controls/dialogs/DialogData.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/simple/ButtonMessages.h"
#include "platform/graphics/gdi/Gdi.h"
#include "platform/windows/WindowPlatform.h"
#include "platform/windows/input/KeptFocus.h"
#include "platform/windows/tree/WindowText.h"

using controls::DialogData;

namespace {

std::unordered_map<HWND, std::unique_ptr<DialogData>>& Dialogs() {
    static auto* const dialogs = new std::unordered_map<HWND, std::unique_ptr<DialogData>>;
    return *dialogs;
}

/// Esc and the close button do what the cancel button does, unless that is switched off.
void Cancel(HWND dialog) {
    const HWND button = ::GetDlgItem(dialog, IDCANCEL);
    if (button && !::IsWindowEnabled(button)) {
        ::MessageBeep(0);
        return;
    }
    ::PostMessage(dialog, WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED), reinterpret_cast<LPARAM>(button));
}

void RestoreFocus(HWND dialog) {
    if (const HWND kept = windows::GetKeptFocus(dialog)) {
        ::SetFocus(kept);  // with the caret where it was: the text may be half written
    } else if (const HWND first = ::GetNextDlgTabItem(dialog, nullptr, FALSE)) {
        controls::FocusControl(dialog, first);
    }
}

/// It is being hidden, and will be shown for something new: then what is typed replaces the last text. But notes of
/// several lines are written on.
void EndText(HWND dialog) {
    const HWND focus = ::GetFocus();
    const HWND last = ::IsChild(dialog, focus) ? focus : windows::GetKeptFocus(dialog);
    if (!(::GetWindowLong(last, GWL_STYLE) & ES_MULTILINE)) {
        controls::ExpectFocus(last);
    }
}

LRESULT EraseBackground(HWND dialog, HDC context) {
    auto brush = reinterpret_cast<HBRUSH>(
        ::SendMessage(dialog, WM_CTLCOLORDLG, reinterpret_cast<WPARAM>(context), reinterpret_cast<LPARAM>(dialog)));
    if (!brush) {
        brush = ::GetSysColorBrush(COLOR_BTNFACE);
    }
    RECT client;
    ::GetClientRect(dialog, &client);
    ::FillRect(context, &client, brush);
    return TRUE;
}

LRESULT DefaultMessage(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    DialogData* const data = controls::GetDialogData(dialog);
    switch (message) {
        case WM_ERASEBKGND:
            return EraseBackground(dialog, reinterpret_cast<HDC>(wParam));
        case WM_SHOWWINDOW:
            // Not with its owner, nor as the page of another window: there the user types on.
            if (!wParam && lParam == 0 && !(::GetWindowLong(dialog, GWL_STYLE) & WS_CHILD)) {
                EndText(dialog);
            }
            break;
        case WM_ACTIVATE:
            if (LOWORD(wParam) != WA_INACTIVE) {
                RestoreFocus(dialog);
            }
            return 0;
        case WM_SETFOCUS:
            RestoreFocus(dialog);
            return 0;
        case WM_NEXTDLGCTL: {
            const HWND next = LOWORD(static_cast<DWORD_PTR>(lParam))
                                  ? reinterpret_cast<HWND>(wParam)
                                  : ::GetNextDlgTabItem(dialog, ::GetFocus(), wParam != 0);
            if (next) {
                controls::FocusControl(dialog, next);
            }
            return 0;
        }
        case DM_GETDEFID:
            return data->defaultId ? MAKELRESULT(data->defaultId, DC_HASDEFID) : 0;
        case DM_SETDEFID: {
            const HWND former = ::GetDlgItem(dialog, data->defaultId);
            data->defaultId = LOWORD(wParam);
            controls::MoveDefaultMark(dialog, former, ::GetDlgItem(dialog, data->defaultId));
            return TRUE;
        }
        case WM_SETFONT:
            return 0;
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(data->font);
        case WM_CLOSE:
            Cancel(dialog);
            return 0;
        case WM_NCDESTROY:
            if (data->font) {
                ::DeleteObject(data->font);
            }
            controls::DeleteDialogData(dialog);
            break;
        default:
            break;
    }
    return ::DefWindowProc(dialog, message, wParam, lParam);
}

/// These messages answer with the procedure's own value, not with the one left in DWLP_MSGRESULT.
bool AnswersDirectly(UINT message) {
    return (message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC) || message == WM_COMPAREITEM ||
           message == WM_VKEYTOITEM || message == WM_CHARTOITEM || message == WM_INITDIALOG ||
           message == WM_QUERYDRAGICON;
}

}  // namespace

DialogData* controls::GetDialogData(HWND dialog) {
    const auto found = Dialogs().find(dialog);
    if (found != Dialogs().end()) {
        return found->second.get();
    }
    if (!::IsWindow(dialog)) {
        return nullptr;
    }
    return (Dialogs()[dialog] = std::make_unique<DialogData>()).get();
}

void controls::DeleteDialogData(HWND dialog) {
    Dialogs().erase(dialog);
}

int controls::ResolutionIn(HWND window) {
    for (; window; window = ::GetAncestor(window, GA_PARENT)) {
        if (const auto found = Dialogs().find(window); found != Dialogs().end() && found->second->resolution) {
            return found->second->resolution;
        }
    }
    return ::GetScreenResolution();
}

LRESULT DefDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto procedure = reinterpret_cast<DLGPROC>(::GetWindowLongPtr(dialog, DWLP_DLGPROC));
    if (procedure) {
        ::SetWindowLongPtr(dialog, DWLP_MSGRESULT, 0);
        const INT_PTR handled = procedure(dialog, message, wParam, lParam);
        if (!::IsWindow(dialog) || AnswersDirectly(message)) {
            return handled;
        }
        if (handled) {
            return ::GetWindowLongPtr(dialog, DWLP_MSGRESULT);
        }
    }
    return DefaultMessage(dialog, message, wParam, lParam);
}

BOOL EndDialog(HWND dialog, INT_PTR) {
    DialogData* const data = controls::GetDialogData(dialog);
    if (!data) {
        return FALSE;
    }
    data->hasEnded = true;
    const HWND owner = ::GetWindow(dialog, GW_OWNER);
    EndText(dialog);
    ::SetWindowPos(dialog, nullptr, 0, 0, 0, 0,
                   SWP_HIDEWINDOW | SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE | SWP_NOZORDER);
    if (owner && ::GetActiveWindow() == dialog) {
        ::SetActiveWindow(owner);
    }
    return TRUE;
}

// ---- units and values ----

BOOL MapDialogRect(HWND dialog, RECT* rect) {
    const DialogData* const data = controls::GetDialogData(dialog);
    if (!data || !data->units.width) {
        return FALSE;
    }
    *rect = {data->units.ToPixelsX(rect->left), data->units.ToPixelsY(rect->top), data->units.ToPixelsX(rect->right),
             data->units.ToPixelsY(rect->bottom)};
    return TRUE;
}

LONG GetDialogBaseUnits() {
    const DialogUnits units = DialogUnits::Of(static_cast<HFONT>(::GetStockObject(SYSTEM_FONT)));
    return MAKELONG(units.width, units.height);
}

LRESULT SendDlgItemMessage(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND control = ::GetDlgItem(dialog, id);
    return control ? ::SendMessage(control, message, wParam, lParam) : 0;
}

BOOL SetDlgItemText(HWND dialog, int id, LPCTSTR text) {
    return ::SetWindowText(::GetDlgItem(dialog, id), text);
}

UINT GetDlgItemText(HWND dialog, int id, LPTSTR buffer, int room) {
    return static_cast<UINT>(::GetWindowText(::GetDlgItem(dialog, id), buffer, room));
}

BOOL SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned) {
    CString text;
    text.Format(isSigned ? u"%d" : u"%u", value);
    return ::SetDlgItemText(dialog, id, text.GetString());
}

UINT GetDlgItemInt(HWND dialog, int id, BOOL* translated, BOOL isSigned) {
    const CString text = windows::TextOf(::GetDlgItem(dialog, id));
    const std::int64_t number = ReadUserNumber<std::int64_t>(text.View()).value_or(INT64_MAX);
    const bool isNumber = isSigned ? std::in_range<std::int32_t>(number) : std::in_range<std::uint32_t>(number);
    if (translated) {
        *translated = isNumber;
    }
    return isNumber ? static_cast<UINT>(number) : 0;
}

BOOL CheckDlgButton(HWND dialog, int id, UINT check) {
    ::SendDlgItemMessage(dialog, id, BM_SETCHECK, check, 0);
    return TRUE;
}

UINT IsDlgButtonChecked(HWND dialog, int id) {
    return static_cast<UINT>(::SendDlgItemMessage(dialog, id, BM_GETCHECK, 0, 0));
}

BOOL CheckRadioButton(HWND dialog, int first, int last, int checked) {
    for (int id = first; id <= last; ++id) {
        ::CheckDlgButton(dialog, id, id == checked ? BST_CHECKED : BST_UNCHECKED);
    }
    return TRUE;
}
