#pragma once

#include "platform/app/core/Wnd.h"

/// A control's font. One that the program has deleted meanwhile counts as none: then it is the system's.
inline HGDIOBJ FontOf(const CWnd& control) {
    const auto font = reinterpret_cast<HFONT>(control.SendMessage(WM_GETFONT));
    return ::GetObjectType(font) == OBJ_FONT ? font : ::GetStockObject(DEFAULT_GUI_FONT);
}

/// Keeps a control's font selected into the context for as long as it lives.
class CZavuSelectedFont {
public:
    CZavuSelectedFont(CDC* dc, const CWnd& control) : m_dc(dc), m_former(::SelectObject(*dc, FontOf(control))) {}
    ~CZavuSelectedFont() { ::SelectObject(*m_dc, m_former); }
    CZavuSelectedFont(const CZavuSelectedFont&) = delete;
    CZavuSelectedFont& operator=(const CZavuSelectedFont&) = delete;

private:
    CDC* m_dc;
    HGDIOBJ m_former;
};
