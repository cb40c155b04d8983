#pragma once

#include <algorithm>
#include <memory>

#include "platform/app/printing/PrintDialog.h"

/// One job of printing or previewing, handed to each of the view's steps.
struct CPrintInfo {
    /// The last page while nobody has said how many there are. `OnPrepareDC` ends such a job, after any number of
    /// pages.
    static constexpr UINT kUnknownPage = PRINTDLG::kUnknownPage;

    CPrintInfo() {
        SetMinPage(1);
        SetMaxPage(kUnknownPage);
    }

    void SetMinPage(UINT page) { m_pPD->m_pd.nMinPage = page; }
    void SetMaxPage(UINT page) { m_pPD->m_pd.nMaxPage = page; }
    UINT GetMinPage() const { return m_pPD->m_pd.nMinPage; }
    UINT GetMaxPage() const { return m_pPD->m_pd.nMaxPage; }
    /// What the user asked for, as far as there are such pages.
    UINT GetFromPage() const { return std::max<UINT>(m_pPD->PrintRange() ? m_pPD->m_pd.nFromPage : 0, GetMinPage()); }
    UINT GetToPage() const {
        return m_pPD->PrintRange() ? std::min(m_pPD->m_pd.nToPage, m_pPD->m_pd.GetLastPage()) : GetMaxPage();
    }
    bool HasPage(UINT page) const { return page >= GetMinPage() && page <= m_pPD->m_pd.GetLastPage(); }

    std::unique_ptr<CPrintDialog> m_pPD =
        std::make_unique<CPrintDialog>(FALSE, PD_ALLPAGES | PD_USEDEVMODECOPIES | PD_NOSELECTION);
    BOOL m_bPreview = FALSE;
    BOOL m_bDirect = FALSE;  ///< without the dialog
    /// `OnPrepareDC` clears it for the first page that is not there.
    BOOL m_bContinuePrinting = TRUE;
    UINT m_nCurPage = 1;
    UINT m_nNumPreviewPages = 1;  ///< side by side, 1 or 2
    /// What the status bar says about one page and about two, between line feeds.
    CString m_strPageDesc = u"Page %u\nPages %u-%u\n";
    CRect m_rectDraw;  ///< the page inside its margins, in logical units; set before each `OnPrint`
    LPVOID m_lpUserData = nullptr;
};
