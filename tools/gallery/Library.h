#pragma once

#include "tools/gallery/Page.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/Messages.h"

namespace gallery {

inline constexpr LPCTSTR kLibrary = u"Component library";

/// For texts on the ground of fields, in high contrast too.
inline COLORREF Red() {
    return GlobalData().bIsBlackHighContrast ? RGB(255, 128, 128) : RGB(192, 0, 0);
}

/// Adds a control that is drawn through the look, as in a dialog of the library.
template <class Control>
Control& AddThemed(Page& page, LPCTSTR text, int width, int height, DWORD style = WS_TABSTOP) {
    Control& control = page.Add<Control>(text, width, height, style);
    control.SendMessage(ROVA_ONSETCONTROLVMMODE, TRUE);
    return control;
}

}  // namespace gallery
