#pragma once

#include "platform/app/core/Wnd.h"
#include "uilib/controls/dialogs/CaptionButton.h"

/// A caption button that drops a menu.
class CZavuCaptionMenuButton : public CZavuCaptionButton {
public:
    using CZavuCaptionButton::CZavuCaptionButton;

    void OnDraw(CDC* dc, BOOL active, BOOL horizontal = TRUE, BOOL maximized = TRUE, BOOL disabled = FALSE) override;
    /// Under the button, until the user is done. `owner` is the window whose caption it lies in.
    void ShowMenu(HMENU menu, CWnd* owner);

    UINT m_nMenuResult = 0;     ///< the chosen command; 0: none
    bool m_bSystemMenu = true;  ///< false: the library's popup, where the program uses those
    bool m_bMenuShown = false;

private:
    void ShowState(bool open, CWnd* owner);
};
