#pragma once

#include "uilib/ribbon/elements/RibbonButton.h"

/// A file in the list of the application menu. Its tooltip is the file's whole path.
class CZavuRecentFileButton : public CZavuRibbonButton {
    DECLARE_DYNCREATE(CZavuRecentFileButton)

public:
    /// The command of files that are opened by their path.
    static constexpr UINT kOpenByPath = static_cast<UINT>(-2);

    /// Once the menu that it was chosen from has gone.
    static void OpenFile(const CString& path);

    CString GetPath() const { return strToolTip; }
    BOOL HasPin() const { return bHasPin; }
    BOOL IsPinned() const { return bPinned; }

    CString GetToolTipText() const override;
    BOOL IsDroppedDown() const override { return FALSE; }
    CSize GetRegularSize(CDC* dc) override;
    BOOL HasSplitArea() const override { return bHasPin; }
    BOOL CanBeAddedToQuickAccessToolbar() const override { return FALSE; }
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    void OnLButtonDown(CPoint point) override;
    void OnLButtonUp(CPoint point) override;
    int GetTextOffset() const override;
    int DoDrawText(CDC* dc, const CString& text, CRect place, UINT format, COLORREF color = CLR_NONE) override;
    BOOL NotifyCommand(BOOL delayed) override;
    COLORREF OnFillBackground(CDC* dc) override;
    void OnDrawBorder(CDC* dc) override;
    void OnDrawMenuArrow(CDC* dc, CRect place) override;

    BOOL bHasPin = FALSE;  ///< in the place of a menu's arrow
    BOOL bPinned = FALSE;
    BOOL bPinOnDark = TRUE;  ///< the ground that the look has filled is dark

private:
    bool IsOnPin(CPoint point) const { return bHasPin && rectMenu.PtInRect(point); }
};
