#pragma once

#include "platform/base/Geometry.h"

class CDC;
class CPropertyPage;
class CWnd;
class CZavuDlgImpl;

/// What a `CZavuPropertyPage` needs of the library's property sheet, which is built on top of it.
class CZavuPageHost {
public:
    /// How the sheet is laid out around its pages.
    struct Arrangement {
        int headerHeight = 0;          ///< of the band that each page leaves free at its top
        int glassHeaderHeight = 0;     ///< of the band with the back arrow
        bool captionInHeader = false;  ///< the page's caption is in that band, not on the page
        int navBarWidth = 0;           ///< of the outlook bar, tree or list; 0 without one
        bool isLayoutReady = false;    ///< the sheet has finished its own initialisation
    };

    virtual Arrangement GetArrangement() const = 0;
    /// Tells of the sheet's layout, and whether its pages drag it.
    virtual const CZavuDlgImpl& GetDlgImpl() const = 0;
    /// The page is about to be seen.
    virtual void OnActivatePage(CPropertyPage* page) = 0;
    /// A page has applied its changes, and the system has restyled the sheet's buttons.
    virtual void OnPageApplied() = 0;
    virtual void OnDrawPageHeader(CDC* dc, int page, CRect rect) = 0;
    /// The active page's background picture, if it has one, as it would lie under another child of the sheet.
    virtual void DrawActivePageBackground(CDC* dc, CWnd* child) = 0;

protected:
    ~CZavuPageHost() = default;
};
