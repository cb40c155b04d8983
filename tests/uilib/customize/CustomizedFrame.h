#pragma once

#include "tests/hands/Wishes.h"
#include "tests/uilib/customize/Sheet.h"
#include "tests/uilib/frames/ProgramRun.h"
#include "uilib/toolbars/commands/KeyboardManager.h"

/// With all that it offers, below the frame's toolbars.
void OpenSheet(CFrameWnd& frame);

/// A program's frame that its user may change.
class CustomizedFrame : public Recording<CZavuFrameWnd> {
public:
    static constexpr int kMostUserBars = 3;
    /// For who reads from the right; before the frame is made.
    static inline DWORD exStyle = 0;

    void OpenSheet() { ::OpenSheet(*this); }
    static void CloseSheet();

    CZavuKeyboardManager keys;
    CZavuMenuBar menuBar;
    CZavuToolBar bar;

protected:
    BOOL PreCreateWindow(CREATESTRUCT& create) override;
    int OnCreate(LPCREATESTRUCT create);
    DECLARE_MESSAGE_MAP()
};

// ---- the user's ways on the sheet and in its dialogs ----

void PressButton(user::Wish& wish, CWnd& dialog, int id);
/// By OK, or by Cancel when what was begun there is given up; or by the keys for them.
void LeaveDialog(user::Wish& wish, HWND dialog, bool isGivenUp);
/// In a list that may have to be scrolled.
void ChooseRow(user::Wish& wish, CListBox& list, const CString& name);
/// Shows the command on the sheet. Answers the place on the screen from where it can be dragged.
CPoint ShowCommand(user::Wish& wish, const CString& category, const CString& name);
