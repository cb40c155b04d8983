#pragma once

#include "platform/app/dialogs/Dialog.h"

/// The name of the registered message by which the dialog tells its owner what the user wants.
inline constexpr LPCTSTR FINDMSGSTRING = u"commdlg_FindReplace";

// The user's choices.
inline constexpr DWORD FR_DOWN = 0x0001;
inline constexpr DWORD FR_WHOLEWORD = 0x0002;
inline constexpr DWORD FR_MATCHCASE = 0x0004;
// What the message is about.
inline constexpr DWORD FR_FINDNEXT = 0x0008;
inline constexpr DWORD FR_REPLACE = 0x0010;
inline constexpr DWORD FR_REPLACEALL = 0x0020;
inline constexpr DWORD FR_DIALOGTERM = 0x0040;
// Choices that are disabled, or not there at all.
inline constexpr DWORD FR_NOUPDOWN = 0x0400;
inline constexpr DWORD FR_NOMATCHCASE = 0x0800;
inline constexpr DWORD FR_NOWHOLEWORD = 0x1000;
inline constexpr DWORD FR_HIDEUPDOWN = 0x4000;
inline constexpr DWORD FR_HIDEMATCHCASE = 0x8000;
inline constexpr DWORD FR_HIDEWHOLEWORD = 0x10000;

struct FINDREPLACE {
    HWND hwndOwner = nullptr;
    DWORD Flags = 0;
};

/// Asks, modeless, what to look for; the owner does the looking. Make it with `new`: it deletes itself after its
/// window, also when that could not be made.
class CFindReplaceDialog : public CDialog {
    DECLARE_DYNAMIC(CFindReplaceDialog)

public:
    enum Control {
        kFindText = 0x480,
        kReplaceText,
        kWholeWord = 0x410,
        kMatchCase,
        kUp = 0x420,
        kDown,
        kReplace = 0x400,
        kReplaceAll
    };

    /// Shows it. No owner: the program's main window.
    virtual BOOL Create(BOOL findOnly, LPCTSTR findWhat, LPCTSTR replaceWith = nullptr, DWORD flags = FR_DOWN,
                        CWnd* owner = nullptr);
    /// From the lParam of the message.
    static CFindReplaceDialog* GetNotifier(LPARAM lParam) { return reinterpret_cast<CFindReplaceDialog*>(lParam); }

    const CString& GetFindString() const { return findWhat_; }
    const CString& GetReplaceString() const { return replaceWith_; }
    BOOL SearchDown() const { return Has(FR_DOWN); }
    BOOL MatchCase() const { return Has(FR_MATCHCASE); }
    BOOL MatchWholeWord() const { return Has(FR_WHOLEWORD); }
    BOOL FindNext() const { return Has(FR_FINDNEXT); }
    BOOL ReplaceCurrent() const { return Has(FR_REPLACE); }
    BOOL ReplaceAll() const { return Has(FR_REPLACEALL); }
    BOOL IsTerminating() const { return Has(FR_DIALOGTERM); }

    BOOL OnInitDialog() override;
    void OnOK() override { Tell(FR_FINDNEXT); }
    void OnCancel() override;

    FINDREPLACE m_fr;

protected:
    void PostNcDestroy() override { delete this; }

    void OnReplace(UINT id) { Tell(id == kReplace ? FR_REPLACE : FR_REPLACEALL); }
    void OnFindTextChanged();
    DECLARE_MESSAGE_MAP()

private:
    BOOL Has(DWORD flag) const { return (m_fr.Flags & flag) != 0; }
    void Tell(DWORD request);

    CString findWhat_;
    CString replaceWith_;
};
