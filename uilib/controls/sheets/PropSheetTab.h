#pragma once

#include "uilib/tabs/TabWnd.h"

class CZavuPropertySheet;

/// The tabs of a property sheet. The pages are not its children: they lie over it, and the sheet shows them.
class CZavuPropSheetTab : public CZavuTabWnd {
public:
    explicit CZavuPropSheetTab(CZavuPropertySheet& sheet);

    /// Asks the sheet for that page.
    BOOL SetActiveTab(int tab) override;
    // For the sheet; neither asks it for anything.
    void AddPage(CWnd* page, LPCTSTR caption, int image);
    void ShowActivePage(const CWnd* page);
    /// -1 for a page that has no tab.
    int GetTabOfPage(const CWnd* page) const;
    /// By how much a window with such tabs is larger than its pages. For an object that is never shown.
    CSize MeasureRoomAroundPages(int style, const CImageList& images);

protected:
    void OnTabFontChanged() override;
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    CZavuPropertySheet& m_sheet;
};
