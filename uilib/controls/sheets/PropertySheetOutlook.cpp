// The large buttons by which the user chooses a property sheet's pages.

#include "platform/base/text/Ampersands.h"
#include "uilib/controls/sheets/PropertySheet.h"
#include "uilib/tabs/panes/outlook/OutlookBar.h"
#include "uilib/tabs/panes/outlook/OutlookBarPane.h"
#include "uilib/tabs/panes/outlook/OutlookWnd.h"

namespace {

/// Has a button for each page of its sheet.
class CZavuPropSheetPane : public CZavuOutlookBarPane {
public:
    explicit CZavuPropSheetPane(CZavuPropertySheet& sheet) : m_sheet(sheet) {}

    BOOL OnClick(CZavuToolbarButton* button) override {
        const CZavuWeakPtr alive(this);
        m_sheet.OnUserChoosesPage(ButtonToIndex(button));
        if (alive && m_sheet.IsPageTransitionRunning()) {
            OnCancelMode();
        }
        return TRUE;
    }

    BOOL OnDrawButtonIcon(CDC* dc, CZavuToolbarButton* button, CZavuToolBarImages*, int, CRect place) override {
        return m_sheet.OnDrawPageButton(dc, ButtonToIndex(button), place, button == GetHighlightedButton(),
                                        button->IsDown());
    }

private:
    CZavuPropertySheet& m_sheet;
};

/// Null unless it has a window.
CZavuOutlookBarPane* PaneOf(const std::unique_ptr<CWnd>& pane) {
    return pane && pane->m_hWnd ? static_cast<CZavuOutlookBarPane*>(pane.get()) : nullptr;
}

}  // namespace

CWnd* CZavuPropertySheet::CreateOutlookBar() {
    auto bar = std::make_unique<CZavuOutlookBar>();
    auto pane = std::make_unique<CZavuPropSheetPane>(*this);
    pane->EnableLocalImages();
    if (!bar->Create(u"", this, CRect(0, 0, 100, 100), AFX_IDW_TOOLBAR, WS_CHILD | WS_VISIBLE | CBRS_ALIGN_LEFT, 0) ||
        !pane->Create(bar.get(), CZavuOutlookBarPane::kPageStyle, 1)) {
        return nullptr;
    }
    bar->GetOutlookWnd()->m_bDrawSeparator = false;
    bar->GetOutlookWnd()->HideSingleTab(TRUE);
    pane->SetOwner(this);
    bar->AddTab(pane.get());
    pane->EnableTextLabels();
    m_pOutlookPane = std::move(pane);
    m_pOutlookBar = std::move(bar);
    return m_pOutlookBar.get();
}

void CZavuPropertySheet::AddOutlookButton(int index, const CString& caption) {
    if (CZavuOutlookBarPane* const pane = PaneOf(m_pOutlookPane)) {
        const HICON icon = m_PageImages.GetSafeHandle() ? m_PageImages.ExtractIcon(index) : nullptr;
        pane->AddButton(icon, WithoutCues(caption), 0, -1, m_bAlphaIcons);
        if (icon) {
            ::DestroyIcon(icon);
        }
    }
}

void CZavuPropertySheet::RemoveOutlookButton(int index) {
    if (CZavuOutlookBarPane* const pane = PaneOf(m_pOutlookPane)) {
        pane->RemoveButton(index);
        pane->ScrollToTop();
    }
}

void CZavuPropertySheet::MarkOutlookButton() {
    if (CZavuOutlookBarPane* const pane = PaneOf(m_pOutlookPane)) {
        for (int index = 0; index < pane->GetCount(); ++index) {
            pane->SetButtonStyle(index, index == GetActiveIndex() ? TBBS_CHECKED : 0);
        }
        pane->EnsureVisible(GetActiveIndex());
    }
}

void CZavuPropertySheet::ResetOutlookScrolling() {
    if (CZavuOutlookBarPane* const pane = PaneOf(m_pOutlookPane)) {
        pane->ScrollToTop();
    }
}

bool CZavuPropertySheet::IsOnOutlookButton(CPoint point) const {
    return PaneOf(m_pOutlookPane)->HitTest(point) >= 0;
}
