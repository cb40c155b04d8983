#include "uilib/tabs/TabInfo.h"

#include <utility>

#include "uilib/controls/WindowClass.h"
#include "uilib/foundation/GlobalUtils.h"

CZavuTabInfo::CZavuTabInfo(const CString& label, int image, CWnd* window, int id, BOOL detachable)
    : m_pWnd(window),
      m_hWnd(window ? window->m_hWnd : nullptr),
      m_nID(id),
      m_bListView(m_hWnd && WindowClassOf(m_hWnd) == u"SysListView32"),
      m_nImage(image),
      m_bDetachable(detachable),
      m_strLabel(label) {}

CZavuTabInfo::~CZavuTabInfo() {
    SetIcon(nullptr);
}

void CZavuTabInfo::SetLabel(const CString& label) {
    m_strLabel = label;
    m_hMeasuredFont = nullptr;
}

int CZavuTabInfo::GetLabelWidth(CDC& dc, CFont* font, bool upperCase) {
    if (m_hMeasuredFont != HFONT(*font) || m_bMeasuredUpperCase != upperCase) {
        CString label = m_strLabel;
        if (upperCase) {
            label.MakeUpper();
        }
        CFont* const former = dc.SelectObject(font);
        m_nLabelWidth = dc.GetTextExtent(label).cx;
        dc.SelectObject(former);
        m_hMeasuredFont = *font;
        m_bMeasuredUpperCase = upperCase;
    }
    return m_nLabelWidth;
}

HICON CZavuTabInfo::GetGrayIcon() {
    if (m_hIcon && !m_hGrayIcon) {
        m_hGrayIcon = CZavuGlobalUtils::GrayIcon(m_hIcon);
    }
    return m_hGrayIcon;
}

void CZavuTabInfo::SetIcon(HICON icon) {
    // The copy comes first: the icon may be this tab's own.
    const HICON copy = icon ? ::CopyIcon(icon) : nullptr;
    for (const HICON former : {std::exchange(m_hIcon, copy), std::exchange(m_hGrayIcon, nullptr)}) {
        if (former) {
            ::DestroyIcon(former);
        }
    }
}
