#pragma once

#include "uilib/toolbars/menus/PopupMenuBar.h"

/// A bar of buttons that together choose one value for one command. It is the content of a popup, a dockable bar of its
/// own, or a control in a dialog.
class CZavuPickerBar : public CZavuPopupMenuBar {
public:
    UINT GetCommandID() const { return m_nCommandId; }

    BOOL AllowShowTextLabels() const override { return FALSE; }
    BOOL IsShownInToolbarsList() const override { return TRUE; }
    BOOL IsGutterVisible() const override { return FALSE; }
    /// Shows the text of the bar's own command, whatever is asked for.
    void ShowCommandMessageString(UINT command) override;
    void RecalcLayout() override;
    void AdjustSizeImmediate() override;
    void AdjustSizeToLayout() override;
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    static constexpr DWORD kControlStyle = WS_CHILD | WS_VISIBLE | CBRS_ALIGN_TOP;

    explicit CZavuPickerBar(UINT command) : m_nCommandId(command) { bLocked = TRUE; }

    /// Its popup has dropped down from a control.
    virtual bool HasOwnerControl() const = 0;
    /// Makes the new window a frameless control of its parent, which gets its command.
    void BecomeControl(const CRect& place, UINT id);
    void CloseParent() const { ::SendMessage(::GetParent(m_hWnd), WM_CLOSE, 0, 0); }

    void OnNcCalcSize(BOOL calculateValid, NCCALCSIZE_PARAMS* sizes);
    void OnNcPaint();
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    DECLARE_MESSAGE_MAP()

    UINT m_nCommandId;
    /// Customizing toolbars leaves it alone.
    bool m_bIsControl = false;

private:
    bool IsOwnBar() const { return !GetPopup() && !m_bIsControl; }
    bool EndsPopup(const MSG& message) const;
};
