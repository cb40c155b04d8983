#pragma once

#include "uilib/docking/DockTypes.h"
#include "uilib/docking/WindowList.h"

class CZavuAutoHideToolBar;

/// The tab on a strip that stands for an auto-hidden pane. It is no window.
///
/// In the overlapped layout every button has an icon, and of a group only the active one shows its title.
class CZavuAutoHideButton : public CObject {
    DECLARE_DYNCREATE(CZavuAutoHideButton)

public:
    virtual BOOL Create(CZavuAutoHideToolBar* toolBar, CZavuDockingControlBar* pane, DWORD alignment);

    CZavuAutoHideToolBar* GetParentToolBar() const { return m_pToolBar; }
    CZavuDockingControlBar* GetPane() const { return m_pane; }
    DWORD GetAlignment() const { return m_dwAlignment; }
    BOOL IsHorizontal() const { return (m_dwAlignment & CBRS_ORIENT_HORZ) != 0; }
    /// Its toolbar is the active one of its group.
    bool IsActive() const;
    /// Also while it slides out, but not on its way back.
    bool IsPaneOut() const;
    virtual void ShowButton(BOOL show) { m_bVisible = show; }
    virtual BOOL IsVisible() const { return m_bVisible; }
    virtual void HighlightButton(BOOL highlight) { m_bHighlighted = highlight; }
    virtual BOOL IsHighlighted() const { return m_bHighlighted; }

    /// As thick as the thickest of its row, unless that is to be ignored.
    CSize GetSize(BOOL ignoreRow = FALSE) const;
    virtual CSize GetTextSize() const;
    /// At the context's origin.
    virtual void OnDraw(CDC* dc);

    /// Slides the pane out or back.
    void ShowAttachedWindow(BOOL show);
    /// The button is deleted by this.
    virtual void UnSetAutoHideMode(CZavuDockingControlBar* firstOfGroup);

    static inline int nBorderSize = 1;
    // At 96 dots per inch.
    static inline int nMarginSize = 2;
    static inline int nTextMargin = 2;
    static inline int nOverlappedTextMargin = 10;
    static inline int nExtraTextOffset = 0;
    static inline BOOL bOverlappedTabs = TRUE;

    CRect m_rect;              ///< in the toolbar's client coordinates
    bool m_bDrawLast = false;  ///< it lies over the others

protected:
    virtual void OnFillBackground(CDC* dc, CRect rect);
    virtual void OnDrawBorder(CDC* dc, CRect bounds, CRect borderSizes);

private:
    static bool IsOverlapped();
    static int GetLookMargin();
    CString GetTitle() const;
    DWORD GetSide() const;
    CFont* GetFont() const;
    // Between width and height, and along and across the strip.
    CSize Turned(CSize size) const { return IsHorizontal() ? size : CSize(size.cy, size.cx); }
    /// Answers how far along the strip the title starts after it.
    int DrawIcon(CDC* dc, const CRect& inner, int textMargin) const;
    void DrawTitle(CDC* dc, CRect inner, int textMargin);

    CZavuAutoHideToolBar* m_pToolBar = nullptr;
    CZavuWeakPtr<CZavuDockingControlBar> m_pane;
    DWORD m_dwAlignment = 0;
    bool m_bVisible = false;
    bool m_bHighlighted = false;
};
