#pragma once

#include "uilib/controls/DrawnControl.h"
#include "uilib/foundation/GlobalData.h"

/// Shows all of an item's text exactly over the item that cuts it off. The mouse works as if the tip were not there.
class CZavuInplaceToolTipCtrl : public CZavuDrawnControl<CWnd> {
    DECLARE_DYNAMIC(CZavuInplaceToolTipCtrl)

public:
    int m_nMargin = GlobalData().Scale(10);  ///< on both sides of the text
    bool m_bMultiLine = false;               ///< the item itself shows several lines

    /// The owner gets what the mouse does on the tip.
    using CWnd::Create;
    virtual BOOL Create(CWnd* owner);
    /// `item` is on the screen. The same item and text again change nothing.
    void Track(const CRect& item, const CString& text);
    void Hide();
    /// The mouse has left the item: the next time it shows again.
    void Deactivate();

protected:
    void OnDraw(CDC* dc) override;
    bool IsOwnerDrawn() const override { return true; }
    BOOL PreTranslateMessage(MSG* message) override;

    void OnMouseLeave();
    LRESULT OnGetFont(WPARAM, LPARAM) { return reinterpret_cast<LRESULT>(m_hFont); }
    int OnMouseActivate(CWnd*, UINT, UINT);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnWheel(WPARAM turn, LPARAM place);
    DECLARE_MESSAGE_MAP()

private:
    bool IsSingleLine() const { return !m_bMultiLine && m_strText.Find(u'\n') < 0; }
    CSize Measure();

    CString m_strText;
    CRect m_rectItem;
    HFONT m_hFont = nullptr;
    CWnd* m_pOwner = nullptr;
};
