#pragma once

#include "platform/app/controls/RichEditCtrl.h"
#include "uilib/foundation/LifeToken.h"

class CZavuRibbonEdit;

/// The window of a ribbon's edit, in which the user types.
class CZavuRibbonEditCtrl : public CRichEditCtrl {
    DECLARE_DYNAMIC(CZavuRibbonEditCtrl)

public:
    explicit CZavuRibbonEditCtrl(CZavuRibbonEdit* edit);

    /// Ends the change as if the focus went to that window.
    void EndEditing(CWnd* next);
    /// Copies, cuts or pastes, if that is what the key means.
    BOOL HandleClipboardKey(UINT key);

    BOOL PreTranslateMessage(MSG* message) override;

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
    DECLARE_MESSAGE_MAP()
};
