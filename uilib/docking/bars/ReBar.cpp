/*
 * Implements a rebar as a control bar that answers RB_ messages from its own list of bands.
 * Handlers that change the bands end in RecalcLayout, which has PlaceBands split them into rows
 * and PlaceRow position the child windows, and tells the docking layout when the total height has
 * changed. The functions at the end let a bar find, show or resize the band it lies in, speaking
 * to the rebar through the same messages.
 */
#include "uilib/docking/bars/ReBar.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/windows/input/KeptFocus.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/themes/VisualManager.h"

IMPLEMENT_DYNCREATE(CZavuReBar, CZavuControlBar)

BEGIN_MESSAGE_MAP(CZavuReBar, CZavuControlBar)
ON_WM_SIZE()
ON_WM_SETFOCUS()
ON_MESSAGE(RB_INSERTBAND, OnInsertBand)
ON_MESSAGE(RB_DELETEBAND, OnDeleteBand)
ON_MESSAGE(RB_GETBANDCOUNT, OnGetBandCount)
ON_MESSAGE(RB_GETROWCOUNT, OnGetRowCount)
ON_MESSAGE(RB_IDTOINDEX, OnIdToIndex)
ON_MESSAGE(RB_GETBANDINFO, OnGetBandInfo)
ON_MESSAGE(RB_SETBANDINFO, OnSetBandInfo)
ON_MESSAGE(RB_SHOWBAND, OnShowBand)
ON_MESSAGE(RB_GETBARHEIGHT, OnGetBarHeight)
END_MESSAGE_MAP()

namespace {

// These are the fields that Take can copy; a new one has to be added in both places.
constexpr UINT kEveryField =
    RBBIM_STYLE | RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_SIZE | RBBIM_ID | RBBIM_IDEALSIZE | RBBIM_LPARAM;
/// Around bands there is one line of the bar's ground.
constexpr int kMargin = 1;

// Without a gripper the width is 0, which leaves the band's gripper rectangle empty, and DoPaint
// passes over it.
int GripperWidth(const REBARBANDINFO& band) {
    return band.fStyle & RBBS_NOGRIPPER ? 0 : GlobalData().Scale(8);
}

/// The band of the rebar in which the bar lies, and what it needs; -1: it lies in none.
LRESULT FindBandOf(const CWnd& bar, REBARBANDINFO& band) {
    // Only a CZavuReBar is searched; any other parent, or none, gives a count of 0 and the answer
    // -1. After -1 the fields may still hold what another band answered.
    auto* const rebar = dynamic_cast<CZavuReBar*>(bar.GetParent());
    band.cbSize = sizeof band;
    band.fMask = RBBIM_CHILD | RBBIM_CHILDSIZE | RBBIM_IDEALSIZE;
    const LRESULT count = rebar ? rebar->SendMessage(RB_GETBANDCOUNT) : 0;
    for (LRESULT index = 0; index < count; ++index) {
        rebar->SendMessage(RB_GETBANDINFO, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&band));
        if (band.hwndChild == bar.m_hWnd) {
            return index;
        }
    }
    return -1;
}

}  // namespace

// ---- bands ----

BOOL CZavuReBar::Create(CWnd* parent, DWORD style, UINT id) {
    if (!Create(nullptr, style | CBRS_ALIGN_TOP, CRect(), parent, id, 0)) {
        return FALSE;
    }
    windows::SetKeyboardUse(m_hWnd, windows::KeyboardUse::Borrowed);
    AddBarToDockSite(this);
    return TRUE;
}

/// A toolbar gives it to the bar around it when it is pressed.
void CZavuReBar::OnSetFocus(CWnd*) {
    windows::ReturnKeyboard();
}

// The present window size becomes both the least and the ideal size of the band. Both windows must
// exist already.
BOOL CZavuReBar::AddBar(CWnd* bar, UINT style) {
    if (!m_hWnd || !bar->m_hWnd) {
        return FALSE;
    }
    CRect size;
    bar->GetWindowRect(&size);
    REBARBANDINFO band{};
    band.cbSize = sizeof band;
    band.fMask = kEveryField;
    band.fStyle = style;
    band.hwndChild = bar->m_hWnd;
    band.wID = static_cast<UINT>(bar->GetDlgCtrlID());
    band.cxMinChild = static_cast<UINT>(size.Width());
    band.cyMinChild = static_cast<UINT>(size.Height());
    band.cx = band.cxIdeal = band.cxMinChild;
    // As an unsigned index, -1 lies beyond any band, so OnInsertBand appends.
    SendMessage(RB_INSERTBAND, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(&band));
    // One that knows what it needs says so now.
    if (auto* const own = dynamic_cast<CZavuControlBar*>(bar)) {
        // This has to follow the insertion, since FitBandOfReBar finds the bar's band only once it
        // is in the list.
        own->RecalcLayout();
    }
    return TRUE;
}

// Copies just the fields whose bits are set in changes.fMask and leaves the mask of `band` alone.
// It serves both ways: writing into a stored band, and filling in a caller's answer.
void CZavuReBar::Take(REBARBANDINFO& band, const REBARBANDINFO& changes) {
    const auto take = [&](UINT bit, auto field) {
        if (changes.fMask & bit) {
            band.*field = changes.*field;
        }
    };
    take(RBBIM_STYLE, &REBARBANDINFO::fStyle);
    take(RBBIM_CHILD, &REBARBANDINFO::hwndChild);
    take(RBBIM_CHILDSIZE, &REBARBANDINFO::cxMinChild);
    take(RBBIM_CHILDSIZE, &REBARBANDINFO::cyMinChild);
    take(RBBIM_SIZE, &REBARBANDINFO::cx);
    take(RBBIM_ID, &REBARBANDINFO::wID);
    take(RBBIM_IDEALSIZE, &REBARBANDINFO::cxIdeal);
    take(RBBIM_LPARAM, &REBARBANDINFO::lParam);
}

LRESULT CZavuReBar::OnInsertBand(WPARAM index, LPARAM info) {
    Band band;
    Take(band.info, *reinterpret_cast<const REBARBANDINFO*>(info));
    if (band.info.hwndChild) {
        ::SetParent(band.info.hwndChild, m_hWnd);
    }
    // An index at or past the end appends; a smaller one puts the new band before the one that is
    // there now.
    m_bands.insert(index < m_bands.size() ? m_bands.begin() + static_cast<std::ptrdiff_t>(index) : m_bands.end(), band);
    RecalcLayout();
    return TRUE;
}

LRESULT CZavuReBar::OnDeleteBand(WPARAM index, LPARAM) {
    const Band* const band = GetBand(index);
    if (!band) {
        return FALSE;
    }
    ::ShowWindow(band->info.hwndChild, SW_HIDE);
    // The child window is only hidden, not destroyed, and it remains a child of the rebar. Erasing
    // comes last, because `band` points into the list.
    m_bands.erase(m_bands.begin() + static_cast<std::ptrdiff_t>(index));
    RecalcLayout();
    return TRUE;
}

LRESULT CZavuReBar::OnGetRowCount(WPARAM, LPARAM) {
    // The first band opens a row whatever its style, so it is counted as 1 and left out of the
    // search. Three bands of which only the third begins a row make 2.
    return m_bands.empty() ? 0 : 1 + std::ranges::count_if(m_bands.begin() + 1, m_bands.end(), BeginsRow);
}

LRESULT CZavuReBar::OnIdToIndex(WPARAM id, LPARAM) {
    const auto found = std::ranges::find_if(m_bands, [id](const Band& band) { return band.info.wID == id; });
    return found == m_bands.end() ? -1 : found - m_bands.begin();
}

LRESULT CZavuReBar::OnGetBandInfo(WPARAM index, LPARAM info) {
    const Band* const band = GetBand(index);
    if (band) {
        auto& answer = *reinterpret_cast<REBARBANDINFO*>(info);
        REBARBANDINFO asked = band->info;
        // The caller's mask says what is asked for. Put on a copy of the stored band, it makes
        // Take fill in those fields and nothing else.
        asked.fMask = answer.fMask;
        Take(answer, asked);
    }
    return band != nullptr;
}

LRESULT CZavuReBar::OnSetBandInfo(WPARAM index, LPARAM info) {
    Band* const band = GetBand(index);
    if (band) {
        Take(band->info, *reinterpret_cast<const REBARBANDINFO*>(info));
        RecalcLayout();
    }
    return band != nullptr;
}

LRESULT CZavuReBar::OnShowBand(WPARAM index, LPARAM show) {
    Band* const band = GetBand(index);
    if (band) {
        // A hidden band stays in the list, so the indices of the others do not change.
        band->info.fStyle = show ? band->info.fStyle & ~RBBS_HIDDEN : band->info.fStyle | RBBS_HIDDEN;
        ::ShowWindow(band->info.hwndChild, show ? SW_SHOWNA : SW_HIDE);
        RecalcLayout();
    }
    return band != nullptr;
}

void CZavuReBar::GetControlBarList(CZavuBarList& bars, const CRuntimeClass* barClass) const {
    for (const Band& band : m_bands) {
        auto* const bar = dynamic_cast<CZavuBaseControlBar*>(CWnd::FromHandlePermanent(band.info.hwndChild));
        // The class must match exactly; a bar of a derived class is not listed. Children without a
        // permanent CWnd object are passed over.
        if (bar && (!barClass || bar->GetRuntimeClass() == barClass)) {
            bars.AddTail(bar);
        }
    }
}

// Compares the child window's present control ID, not the ID stored with the band, which
// RB_SETBANDINFO can change separately.
CZavuControlBar* CZavuReBar::FindBarByID(UINT id) const {
    const auto found = std::ranges::find_if(
        m_bands, [id](const Band& band) { return static_cast<UINT>(::GetDlgCtrlID(band.info.hwndChild)) == id; });
    return found == m_bands.end() ? nullptr
                                  : dynamic_cast<CZavuControlBar*>(CWnd::FromHandlePermanent(found->info.hwndChild));
}

// ---- places ----

int CZavuReBar::PlaceBands() {
    CRect client;
    GetClientRect(&client);
    int top = kMargin;
    std::vector<Band*> row;
    const auto finishRow = [&] {
        if (!row.empty()) {
            const UINT height = (*std::ranges::max_element(row, {}, [](const Band* band) {
                                    return band->info.cyMinChild;
                                }))->info.cyMinChild;
            PlaceRow(row, top, static_cast<int>(height), client.Width());
            top += static_cast<int>(height) + kMargin;
            row.clear();
        }
    };
    for (Band& band : m_bands) {
        // Cleared for hidden bands too, or DoPaint would go on drawing a gripper where the band
        // used to be.
        band.gripper.SetRectEmpty();
        if (BeginsRow(band)) {
            finishRow();
        }
        if (!(band.info.fStyle & RBBS_HIDDEN)) {
            row.push_back(&band);
        }
    }
    // The last row has no band after it to close it.
    finishRow();
    return top > kMargin ? top : 0;
}

void CZavuReBar::PlaceRow(std::vector<Band*>& row, int top, int height, int width) {
    int left = kMargin;
    for (Band* const band : row) {
        const int gripper = GripperWidth(band->info);
        band->gripper = CRect(CPoint(left, top), CSize(gripper, height));
        left += gripper;
        const int wanted = static_cast<int>(std::max(band->info.cxIdeal, band->info.cxMinChild));
        // The last band takes what is left of the row, but never less than it wants. In a width of
        // 400, with grippers of 8 and two bands that want 100, the first lies at 9 and the second
        // at 117 with a width of 282. Bands that want more than the width run past the edge.
        const int given = band == row.back() ? std::max(wanted, width - kMargin - left) : wanted;
        ::SetWindowPos(band->info.hwndChild, nullptr, left, top, given, height, SWP_NOZORDER | SWP_NOACTIVATE);
        left += given;
    }
}

// Measuring also moves the child windows, and it stores the height so that the next RecalcLayout
// compares with what was reported here.
CSize CZavuReBar::CalcFixedLayout(BOOL, BOOL) {
    m_nHeight = PlaceBands();
    return {kUnlimitedLength, m_nHeight};
}

void CZavuReBar::RecalcLayout() {
    if (!m_hWnd) {
        return;
    }
    const int former = m_nHeight;
    m_nHeight = PlaceBands();
    // The new height is stored before the docking layout is asked to adjust, so a nested
    // RecalcLayout finds no difference and does not ask again.
    if (m_nHeight != former) {
        AdjustDockingLayout();
    }
    Invalidate();
}

void CZavuReBar::OnSize(UINT kind, int width, int height) {
    CZavuControlBar::OnSize(kind, width, height);
    // The height depends on the bands and not on the width, so a new size calls for placing them
    // but not for another docking layout.
    PlaceBands();
}

void CZavuReBar::DoPaint(CDC* dc) {
    CRect client;
    GetClientRect(&client);
    CZavuVisualManager* const look = CZavuVisualManager::GetInstance();
    look->OnFillBarBackground(dc, this, client, client, FALSE);
    for (const Band& band : m_bands) {
        if (!band.gripper.IsRectEmpty()) {
            look->OnDrawBarGripper(dc, band.gripper, TRUE, this);
        }
    }
}

// ---- for bars that may lie in one ----

bool IsReBar(const CWnd* window) {
    // MFC's own CReBar counts here as well, although the two functions below find bands only in a
    // CZavuReBar.
    return dynamic_cast<const CZavuReBar*>(window) || dynamic_cast<const CReBar*>(window);
}

void ShowBandOfReBar(const CWnd& bar, BOOL show) {
    REBARBANDINFO band{};
    if (const LRESULT index = FindBandOf(bar, band); index >= 0) {
        bar.GetParent()->SendMessage(RB_SHOWBAND, static_cast<WPARAM>(index), show);
    }
}

BOOL FitBandOfReBar(const CWnd& bar, CSize needed, int leastWidth) {
    REBARBANDINFO band{};
    const LRESULT index = FindBandOf(bar, band);
    if (index < 0) {
        return FALSE;
    }
    // Negative lengths become 0; converted directly to UINT they would turn into huge sizes.
    const auto size = [](int length) { return static_cast<UINT>(std::max(0, length)); };
    const std::array former{band.cxMinChild, band.cyMinChild, band.cxIdeal};
    // The mask still stands from the search; without the child bit, the message changes sizes
    // only.
    band.fMask &= ~RBBIM_CHILD;
    band.cxMinChild = size(leastWidth);
    band.cyMinChild = size(needed.cy);
    band.cxIdeal = size(needed.cx);
    // Each RB_SETBANDINFO lays out the whole rebar and may resize the bar that is asking, so
    // unchanged sizes are not sent. The answer is TRUE all the same, because it tells that the bar
    // lies in a band.
    if (former != std::array{band.cxMinChild, band.cyMinChild, band.cxIdeal}) {
        bar.GetParent()->SendMessage(RB_SETBANDINFO, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&band));
    }
    return TRUE;
}
