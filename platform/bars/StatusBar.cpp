/*
 * Draws a line of text panes and keeps them up to date. OnUpdateCmdUI sends a PaneUpdate with each
 * pane's id to the update handlers, whose answers come back through SetPaneStyle and SetPaneText.
 * Those two repaint only on a real change, since updates come again and again. No rectangles are
 * stored: painting, invalidating and accessibility get them from GetItemRect, which derives them
 * from the pane widths. A pane index must lie between 0 and GetCount() - 1.
 */
#include "platform/bars/StatusBar.h"

#include <algorithm>

#include "platform/app/core/Handlers.h"
#include "platform/app/frames/FrameWnd.h"
#include "platform/bars/GlobalData.h"
#include "platform/bars/VisualManager.h"
#include "platform/controls/common/Face.h"

IMPLEMENT_DYNAMIC(CMFCStatusBar, CBasePane)

BEGIN_MESSAGE_MAP(CMFCStatusBar, CBasePane)
ON_MESSAGE(WM_SETTEXT, OnSetText)
END_MESSAGE_MAP()

using controls::Scale;

namespace {

// At 100 %.
constexpr int kPaddingX = 6;
constexpr int kPaddingY = 4;

struct KeyIndicator {
    UINT id;
    LPCTSTR text;
};
/// For programs whose strings leave them out.
constexpr KeyIndicator kKeyIndicators[] = {
    {ID_INDICATOR_CAPS, u"CAP"}, {ID_INDICATOR_NUM, u"NUM"}, {ID_INDICATOR_SCRL, u"SCRL"}};

// The program's own string wins over the table. An id found in neither gives an empty text, and so
// a pane of padding only.
CString IndicatorText(UINT id) {
    CString text;
    if (!text.LoadString(id)) {
        const auto* const known = std::ranges::find(kKeyIndicators, id, &KeyIndicator::id);
        text = known == std::end(kKeyIndicators) ? u"" : known->text;
    }
    return text;
}

/// Passes what an update handler says on to a pane.
class PaneUpdate : public CCmdUI {
public:
    PaneUpdate(CMFCStatusBar& bar, int index) : bar_(bar) { m_nIndex = static_cast<UINT>(index); }

    void Enable(BOOL on) override {
        m_bEnableChanged = TRUE;
        const int index = static_cast<int>(m_nIndex);
        const UINT style = bar_.GetPaneStyle(index);
        // Changes just the one bit, so a stretching pane goes from 0x0800 to 0x0C00 and back
        // without losing its stretch.
        bar_.SetPaneStyle(index, on ? style & ~SBPS_DISABLED : style | SBPS_DISABLED);
    }
    void SetCheck(int) override {}
    void SetRadio(BOOL) override {}
    void SetText(LPCTSTR text) override { bar_.SetPaneText(static_cast<int>(m_nIndex), text); }

private:
    CMFCStatusBar& bar_;
};

}  // namespace

BOOL CMFCStatusBar::Create(CWnd* parent, DWORD style, UINT id) {
    return CreateBar(parent, style, id);
}

BOOL CMFCStatusBar::SetIndicators(const UINT* ids, int count) {
    // Measuring needs the window, so Create has to come first.
    CClientDC dc(this);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontRegular);
    m_panes.clear();
    for (int index = 0; index < count; ++index) {
        // An id of 0 makes an empty pane without looking for a string.
        const CString text = ids[index] ? IndicatorText(ids[index]) : CString();
        m_panes.push_back({ids[index], index == 0 ? SBPS_STRETCH : SBPS_NORMAL, dc.GetTextExtent(text).cx, text});
    }
    dc.SelectObject(former);
    Invalidate();
    return TRUE;
}

// Of several panes with the same id, the first is found; -1 means that there is none.
int CMFCStatusBar::CommandToIndex(UINT id) const {
    const auto pane = std::ranges::find(m_panes, id, &Pane::id);
    return pane == m_panes.end() ? -1 : static_cast<int>(pane - m_panes.begin());
}

BOOL CMFCStatusBar::SetPaneText(int index, LPCTSTR text, BOOL update) {
    Pane& pane = m_panes[static_cast<std::size_t>(index)];
    if (pane.text != text) {
        // The width stays as it was, so only this pane needs painting; text that is too long ends
        // in an ellipsis.
        pane.text = text;
        CRect place;
        GetItemRect(index, &place);
        InvalidateRect(&place);
        if (update) {
            // Busy programs tell here how far they are.
            UpdateWindow();
        }
    }
    return TRUE;
}

// The width is that of the text in real pixels; GetItemRect adds the padding. At 100 %, 50 makes a
// pane 62 wide.
void CMFCStatusBar::SetPaneInfo(int index, UINT id, UINT style, int width) {
    Pane& pane = m_panes[static_cast<std::size_t>(index)];
    pane.id = id;
    pane.style = style;
    pane.width = width;
    Invalidate();
}

void CMFCStatusBar::SetPaneStyle(int index, UINT style) {
    Pane& pane = m_panes[static_cast<std::size_t>(index)];
    if (pane.style != style) {
        pane.style = style;
        Invalidate();
    }
}

// Fixed panes take their width plus padding, and the stretching one gets what is left. In a bar
// 400 wide at 100 %, with a stretching first pane and two of widths 30 and 40, the fixed ones need
// 42 + 52 = 94, so the first gets 306 and the second runs from 306 to 348. If the fixed ones need
// more than the bar has, the first shrinks to 0.
void CMFCStatusBar::GetItemRect(int index, RECT* rect) const {
    CRect client;
    GetClientRect(&client);
    const auto widthOf = [](const Pane& pane) { return pane.width + 2 * Scale(kPaddingX); };
    int fixed = 0;
    for (const Pane& pane : m_panes) {
        fixed += pane.style & SBPS_STRETCH ? 0 : widthOf(pane);
    }
    int left = 0;
    for (int before = 0; before <= index; ++before) {
        const Pane& pane = m_panes[static_cast<std::size_t>(before)];
        const int width = pane.style & SBPS_STRETCH ? std::max(client.Width() - fixed, 0) : widthOf(pane);
        client.left = left;
        client.right = left + width;
        left += width;
    }
    *rect = client;
}

int CMFCStatusBar::CalcHeight(int) {
    CClientDC dc(this);
    CFont* const former = dc.SelectObject(&afxGlobalData.fontRegular);
    TEXTMETRIC metrics{};
    dc.GetTextMetrics(&metrics);
    dc.SelectObject(former);
    return metrics.tmHeight + 2 * Scale(kPaddingY);
}

void CMFCStatusBar::OnUpdateCmdUI(CFrameWnd* frame, BOOL) {
    for (int index = 0; index < GetCount(); ++index) {
        PaneUpdate update(*this, index);
        update.m_nID = m_panes[static_cast<std::size_t>(index)].id;
        // FALSE whatever the caller asks for: a pane without a handler is not to be greyed for
        // that.
        update.DoUpdate(frame, FALSE);
    }
}

void CMFCStatusBar::OnDrawBar(CDC* dc, const CRect&) {
    CMFCVisualManager* const look = CMFCVisualManager::GetInstance();
    for (int index = 0; index < GetCount(); ++index) {
        const Pane& pane = m_panes[static_cast<std::size_t>(index)];
        CRect place;
        GetItemRect(index, &place);
        if (index > 0) {
            look->OnDrawSeparator(dc, this,
                                  CRect(place.left, place.top + Scale(3), place.left + 2, place.bottom - Scale(3)));
        }
        // Takes off what GetItemRect added, so a fixed pane's text has exactly its measured width.
        place.DeflateRect(Scale(kPaddingX), 0);
        dc->SetTextColor(
            look->GetToolbarButtonTextColor(!(pane.style & SBPS_DISABLED), CMFCVisualManager::ButtonsIsRegular));
        // Messages may contain ampersands, which DT_NOPREFIX shows as they are.
        dc->DrawText(pane.text, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
}

LRESULT CMFCStatusBar::OnSetText(WPARAM, LPARAM lParam) {
    if (!m_panes.empty()) {
        // Setting the window's text thus writes the message pane, while SetPaneText alone leaves
        // the window's text unchanged.
        SetPaneText(0, reinterpret_cast<LPCTSTR>(lParam));
    }
    // Screen readers read the window's own text.
    return Default();
}

controls::AccessibleItem CMFCStatusBar::DescribeItem(int item) {
    // kSelf is no pane index, so it has to be sorted out before m_panes is accessed.
    if (item == kSelf) {
        return {};
    }
    const Pane& pane = m_panes[static_cast<std::size_t>(item)];
    CRect place;
    GetItemRect(item, &place);
    return {.role = ROLE_SYSTEM_STATICTEXT,
            .state = pane.style & SBPS_DISABLED ? STATE_SYSTEM_UNAVAILABLE : 0,
            .name = pane.text,
            .place = place};
}
