#pragma once

// Dialogs: windows made from templates, and the rules by which the keyboard moves in them.

#include "platform/base/Types.h"
#include "platform/base/resources/DialogTemplate.h"

struct MSG;

/// The window class of dialogs that name none.
inline constexpr LPCTSTR WC_DIALOG = u"#32770";

inline constexpr DWORD DS_ABSALIGN = 0x0001;
inline constexpr DWORD DS_SYSMODAL = 0x0002;
inline constexpr DWORD DS_3DLOOK = 0x0004;
inline constexpr DWORD DS_FIXEDSYS = 0x0008;
inline constexpr DWORD DS_NOFAILCREATE = 0x0010;
inline constexpr DWORD DS_LOCALEDIT = 0x0020;
inline constexpr DWORD DS_SETFONT = 0x0040;
inline constexpr DWORD DS_SHELLFONT = DS_SETFONT | DS_FIXEDSYS;
inline constexpr DWORD DS_MODALFRAME = 0x0080;
inline constexpr DWORD DS_NOIDLEMSG = 0x0100;
inline constexpr DWORD DS_SETFOREGROUND = 0x0200;
/// A page inside another dialog.
inline constexpr DWORD DS_CONTROL = 0x0400;
inline constexpr DWORD DS_CENTER = 0x0800;
inline constexpr DWORD DS_CENTERMOUSE = 0x1000;
inline constexpr DWORD DS_CONTEXTHELP = 0x2000;

inline constexpr int IDOK = 1;
inline constexpr int IDCANCEL = 2;
inline constexpr int IDABORT = 3;
inline constexpr int IDRETRY = 4;
inline constexpr int IDIGNORE = 5;
inline constexpr int IDYES = 6;
inline constexpr int IDNO = 7;
inline constexpr int IDCLOSE = 8;
inline constexpr int IDHELP = 9;

inline constexpr UINT DM_GETDEFID = 0x0400;
inline constexpr UINT DM_SETDEFID = 0x0401;
inline constexpr UINT DM_REPOSITION = 0x0402;
/// High word of DM_GETDEFID's answer when there is a default button.
inline constexpr WORD DC_HASDEFID = 0x534B;

/// Answers whether it handled the message; the result itself goes to DWLP_MSGRESULT.
using DLGPROC = INT_PTR (*)(HWND, UINT, WPARAM, LPARAM);

inline constexpr int DWLP_MSGRESULT = 0;
inline constexpr int DWLP_DLGPROC = DWLP_MSGRESULT + static_cast<int>(sizeof(LRESULT));
inline constexpr int DWLP_USER = DWLP_DLGPROC + static_cast<int>(sizeof(DLGPROC));
/// What a window class of one's own has to reserve to work as a dialog's.
inline constexpr int DLGWINDOWEXTRA = DWLP_USER + static_cast<int>(sizeof(LONG_PTR));

/// Makes the dialog and its controls, sends WM_INITDIALOG, and shows it when its style says so. Null when the class is
/// unknown or a control refused.
HWND CreateDialogIndirectParam(HINSTANCE module, const DialogTemplate& dialog, HWND parent, DLGPROC procedure,
                               LPARAM parameter);
/// Hides the dialog. The result is the business of whoever runs a loop for it.
BOOL EndDialog(HWND dialog, INT_PTR result);
LRESULT DefDlgProc(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

/// Handles a message for the dialog or one of its controls by the keyboard's rules: Tab, arrows, Enter, Esc, underlined
/// letters. FALSE: not for this dialog, the caller dispatches it.
BOOL IsDialogMessage(HWND dialog, MSG* message);
/// The next control that takes part in the Tab order, round the end.
HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous);
/// The next one in the group that `control` stands in, round its end.
HWND GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous);

/// From dialog units to pixels.
BOOL MapDialogRect(HWND dialog, RECT* rect);
/// The system font's units: width in the low word, height in the high one.
LONG GetDialogBaseUnits();

LRESULT SendDlgItemMessage(HWND dialog, int id, UINT message, WPARAM wParam, LPARAM lParam);
BOOL SetDlgItemText(HWND dialog, int id, LPCTSTR text);
UINT GetDlgItemText(HWND dialog, int id, LPTSTR buffer, int room);
BOOL SetDlgItemInt(HWND dialog, int id, UINT value, BOOL isSigned);
/// `translated` tells a number 0 from no number.
UINT GetDlgItemInt(HWND dialog, int id, BOOL* translated, BOOL isSigned);
BOOL CheckDlgButton(HWND dialog, int id, UINT check);
UINT IsDlgButtonChecked(HWND dialog, int id);
/// Checks one of the buttons from `first` to `last` and unchecks the others.
BOOL CheckRadioButton(HWND dialog, int first, int last, int checked);
