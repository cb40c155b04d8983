#pragma once

#include "platform/app/controls/RichEditCtrl.h"
#include "platform/windows/input/MousePress.h"
#include "uilib/foundation/LifeToken.h"
#include "uilib/foundation/WindowAnswers.h"

class CZavuRibbonEdit;

/// The window of a ribbon's edit, in which the user types.
class CZavuRibbonEditCtrl : public CRichEditCtrl, public CZavuWindowAnswers {
    DECLARE_DYNAMIC(CZavuRibbonEditCtrl)

public:
    explicit CZavuRibbonEditCtrl(CZavuRibbonEdit* edit);

    /// Ends the change as if the focus went to that window.
    void EndEditing(CWnd* next);
    /// The user gives a command of the frame's ribbon. Who has come to it by keys was maybe typing in an edit: that
    /// ends, as by a click, and its text counts for the command. `delayed`: the command is posted next.
    static void EndForCommand(const CWnd* frame, BOOL delayed);
    /// Edits the text, if that is what the key means: in an edit it is no shortcut of the program.
    BOOL HandleClipboardKey(UINT key);

    BOOL PreTranslateMessage(MSG* message) override;

    // The element answers for its window.
    HRESULT get_accName(VARIANT child, BSTR* name) override;
    HRESULT get_accValue(VARIANT child, BSTR* value) override;
    HRESULT get_accDescription(VARIANT child, BSTR* description) override;
    HRESULT get_accKeyboardShortcut(VARIANT child, BSTR* shortcut) override;
    HRESULT get_accRole(VARIANT child, VARIANT* role) override;

    CZavuWeakPtr<CZavuRibbonEdit> pEdit;
    BOOL bTracked = FALSE;
    BOOL bIsHighlighted = FALSE;
    BOOL bInContextMenu = FALSE;
    CString strOldText;  ///< Esc brings it back

protected:
    void OnSetFocus(CWnd* former);
    void OnKillFocus(CWnd* next);
    void OnPaint();
    void OnContextMenu(CWnd* window, CPoint screen);
    BOOL OnChange();
    void OnEnable(BOOL enable);
    void OnMouseLeave();
    LRESULT OnGetObject(WPARAM, LPARAM objectId);
    LRESULT OnFinishTyping(WPARAM, LPARAM);
    DECLARE_MESSAGE_MAP()

private:
    HWND GetAnsweringWindow() const override { return m_hWnd; }
    template <class... Parameters>
    HRESULT AskElement(HRESULT (CZavuAccessibleAnswers::*question)(VARIANT, Parameters...), VARIANT child,
                       Parameters... arguments);

    CString GetText() const;
    void RedrawNow();
    BOOL StartEditing();
    BOOL FollowMouse();
    BOOL OnKey(const MSG& message);
    BOOL OnReturn();
    BOOL OnEscape();
    BOOL CompleteText(UINT key);

    MousePress<int> m_firstPress;  ///< the press that began the editing
};
