#pragma once

#include "uilib/tabs/TabWnd.h"

class CZavuPropertySheet;

/// The tabs of a property sheet. The pages are not its children: they lie over it, and the sheet shows them.
class CZavuPropSheetTab : public CZavuTabWnd {
public:
    explicit CZavuPropSheetTab(CZavuPropertySheet& sheet);

    /// Asks the sheet to show that page, which it may refuse.
    BOOL SetActiveTab(int tab) override;
    // By these the sheet tells of its pages. They ask it for nothing.
    void AddPage(CWnd* page, LPCTSTR caption, int image);
    void ShowActivePage(const CWnd* page);
    /// -1 for a page that has no tab.
    int GetTabOfPage(const CWnd* page) const;
    /// By how much a window with such tabs is larger than its pages. To be asked of an object that is never shown.
    CSize MeasureRoomAroundPages(int style, const CImageList& images);

protected:
    void OnTabFontChanged() override;
    void OnPaint();
    DECLARE_MESSAGE_MAP()

private:
    CZavuPropertySheet& m_sheet;
};
