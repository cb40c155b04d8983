/*
 * Runs a modeless find or replace dialog whose form is built in memory, with the replace controls
 * left out for a plain search. Create keeps the texts and flags that OnInitDialog then puts into
 * the controls. Each request goes through Tell, which reads the controls back into the members and
 * sends the owner the registered message with this object as lParam. The owner learns from the
 * getters what is wanted, so the members have to be up to date before the message is sent.
 */
#include "platform/app/dialogs/FindReplaceDialog.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/WinThread.h"
#include "platform/controls/edit/EditMessages.h"
#include "platform/controls/simple/ButtonMessages.h"

IMPLEMENT_DYNAMIC(CFindReplaceDialog, CDialog)

BEGIN_MESSAGE_MAP(CFindReplaceDialog, CDialog)
ON_COMMAND_RANGE(kReplace, kReplaceAll, OnReplace)
ON_EN_CHANGE(kFindText, OnFindTextChanged)
END_MESSAGE_MAP()

namespace {

using Dialog = CFindReplaceDialog;

constexpr DWORD kLabel = 0xFFFF;
constexpr DWORD kDirection = 0x430;

struct Choice {
    int id;
    DWORD chosen;  ///< the flag that says that it is checked
    DWORD disabled;
    DWORD hidden;
};
// The up button and the group box have no flag of their own, so their 0 leaves the flags as they
// are when Tell goes through the table.
constexpr Choice kChoices[] = {{Dialog::kWholeWord, FR_WHOLEWORD, FR_NOWHOLEWORD, FR_HIDEWHOLEWORD},
                               {Dialog::kMatchCase, FR_MATCHCASE, FR_NOMATCHCASE, FR_HIDEMATCHCASE},
                               {Dialog::kDown, FR_DOWN, FR_NOUPDOWN, FR_HIDEUPDOWN},
                               {Dialog::kUp, 0, FR_NOUPDOWN, FR_HIDEUPDOWN},
                               {kDirection, 0, FR_NOUPDOWN, FR_HIDEUPDOWN}};

DialogTemplate MakeTemplate(bool findOnly) {
    DialogTemplate dialog;
    dialog.title = findOnly ? u"Find" : u"Replace";
    dialog.style = WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME;
    dialog.width = 262;
    dialog.height = findOnly ? 60 : 80;
    const auto add = [&](LPCTSTR kind, DWORD id, LPCTSTR text, DWORD style, int x, int y, SHORT width, SHORT height) {
        dialog.controls.push_back(
            {kind, id, {text}, style | WS_VISIBLE, 0, 0, static_cast<SHORT>(x), static_cast<SHORT>(y), width, height});
    };
    constexpr DWORD kStop = WS_TABSTOP | WS_GROUP;
    // The check boxes begin below one text row, or below two when there is a replacement.
    const int choices = findOnly ? 27 : 46;
    add(u"Static", kLabel, u"Fi&nd what:", 0, 7, 9, 48, 9);
    add(u"Edit", Dialog::kFindText, u"", kStop | WS_BORDER | ES_AUTOHSCROLL, 57, 7, 141, 13);
    if (!findOnly) {
        add(u"Static", kLabel, u"Re&place with:", 0, 7, 27, 48, 9);
        add(u"Edit", Dialog::kReplaceText, u"", kStop | WS_BORDER | ES_AUTOHSCROLL, 57, 25, 141, 13);
    }
    add(u"Button", Dialog::kWholeWord, u"Match &whole word only", kStop | BS_AUTOCHECKBOX, 7, choices, 100, 11);
    add(u"Button", Dialog::kMatchCase, u"Match &case", kStop | BS_AUTOCHECKBOX, 7, choices + 15, 100, 11);
    if (findOnly) {
        add(u"Button", kDirection, u"Direction", WS_GROUP | BS_GROUPBOX, 114, 25, 84, 28);
        add(u"Button", Dialog::kUp, u"&Up", kStop | BS_AUTORADIOBUTTON, 120, 37, 32, 11);
        // Without WS_GROUP this button stays in the group that "Up" opens, so checking one of the
        // two clears the other.
        add(u"Button", Dialog::kDown, u"&Down", BS_AUTORADIOBUTTON, 154, 37, 40, 11);
    }
    add(u"Button", IDOK, u"&Find Next", kStop | BS_DEFPUSHBUTTON, 205, 7, 50, 14);
    if (!findOnly) {
        add(u"Button", Dialog::kReplace, u"&Replace", kStop, 205, 24, 50, 14);
        add(u"Button", Dialog::kReplaceAll, u"Replace &All", kStop, 205, 41, 50, 14);
    }
    // The buttons stand 17 units apart (7, 24, 41, 58); without the two for replacing, "Cancel"
    // moves up to 24.
    add(u"Button", IDCANCEL, u"Cancel", kStop, 205, findOnly ? 24 : 58, 50, 14);
    return dialog;
}

}  // namespace

BOOL CFindReplaceDialog::Create(BOOL findOnly, LPCTSTR findWhat, LPCTSTR replaceWith, DWORD flags, CWnd* owner) {
    owner = owner ? owner : AfxGetMainWnd();
    if (!owner || !::IsWindow(owner->m_hWnd)) {
        // Deletes this object, so no member may be touched after it, and the caller must drop its
        // pointer when the answer is FALSE.
        PostNcDestroy();
        return FALSE;
    }
    // The replace form has no direction buttons, so its direction is set to down here and Tell
    // leaves it alone. Flags that were put into m_fr before the call are kept.
    m_fr = {owner->m_hWnd, m_fr.Flags | flags | (findOnly ? 0 : FR_DOWN)};
    findWhat_ = findWhat;
    replaceWith_ = replaceWith;
    if (!CreateIndirect(MakeTemplate(findOnly), owner)) {
        return FALSE;
    }
    ShowWindow(SW_SHOW);
    return TRUE;
}

BOOL CFindReplaceDialog::OnInitDialog() {
    SetDlgItemText(kFindText, findWhat_);
    SetDlgItemText(kReplaceText, replaceWith_);
    for (const Choice& choice : kChoices) {
        if (CWnd* const control = GetDlgItem(choice.id)) {
            control->EnableWindow(!Has(choice.disabled));
            control->ShowWindow(Has(choice.hidden) ? SW_HIDE : SW_SHOWNA);
            // "Up" is checked exactly when FR_DOWN is missing.
            CheckDlgButton(choice.id, choice.id == kUp ? !SearchDown() : Has(choice.chosen));
        }
    }
    OnFindTextChanged();
    return CDialog::OnInitDialog();
}

void CFindReplaceDialog::OnFindTextChanged() {
    const bool hasText = GetDlgItem(kFindText)->GetWindowTextLength() > 0;
    for (const int id : {int{IDOK}, int{kReplace}, int{kReplaceAll}}) {
        ::EnableWindow(::GetDlgItem(m_hWnd, id), hasText);
    }
}

void CFindReplaceDialog::Tell(DWORD request) {
    GetDlgItemText(kFindText, findWhat_);
    GetDlgItemText(kReplaceText, replaceWith_);
    // An empty text makes no request, but the owner has to hear of the end in any case.
    if (findWhat_.IsEmpty() && request != FR_DIALOGTERM) {
        return;
    }
    for (const Choice& choice : kChoices) {
        if (GetDlgItem(choice.id)) {
            m_fr.Flags = (m_fr.Flags & ~choice.chosen) | (IsDlgButtonChecked(choice.id) ? choice.chosen : 0);
        }
    }
    // The last request's bit is removed first, or the owner would see two at once: 0x9 (down, find
    // next) becomes 0x11 (down, replace).
    m_fr.Flags = (m_fr.Flags & ~(FR_FINDNEXT | FR_REPLACE | FR_REPLACEALL)) | request;
    ::SendMessage(m_fr.hwndOwner, ::RegisterWindowMessage(FINDMSGSTRING), 0, reinterpret_cast<LPARAM>(this));
}

void CFindReplaceDialog::OnCancel() {
    // The owner may destroy the dialog itself when it hears of the end.
    const HWND handle = m_hWnd;
    // The object may be deleted during this call, through PostNcDestroy, so what follows uses the
    // local handle and no member.
    Tell(FR_DIALOGTERM);
    ::DestroyWindow(handle);
}
