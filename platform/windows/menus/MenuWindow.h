#pragma once

#include <functional>
#include <vector>

#include "platform/base/Types.h"
#include "platform/graphics/gdi/GdiTypes.h"
#include "platform/windows/menus/MenuData.h"

namespace windows {

/// Where a popup menu opens, and what it must not cover.
struct MenuAnchor {
    POINT point;
    UINT flags;  ///< TPM_ alignment
    RECT keepFree;
};

/// An item's text up to the tab, and the shortcut behind it.
struct ItemText {
    CString label;
    CString shortcut;
};
ItemText SplitText(const CString& text);

/// One open popup menu on the screen: lays the items out, paints them, and finds them under the pointer. It never takes
/// the focus or the activation, and decides nothing: that is MenuTracker's part.
class MenuWindow {
public:
    /// Measures and shows the menu, wholly on one screen.
    /// `losingMouse` is called when another window takes the mouse from it.
    MenuWindow(HMENU menu, HWND owner, const MenuAnchor& anchor, std::function<void()> losingMouse);
    ~MenuWindow();
    MenuWindow(const MenuWindow&) = delete;
    MenuWindow& operator=(const MenuWindow&) = delete;

    HMENU Menu() const { return menu_; }
    HWND Handle() const { return window_; }
    int Selected() const { return selected_; }
    void Select(int item);

    /// Positions on the screen; -1 for no item.
    int ItemAt(POINT point) const;
    bool Contains(POINT point) const;
    RECT ItemRect(int item) const;
    /// Null when the menu has changed under way and has no such item any more.
    const MenuItem* Item(int item) const;

    /// Of more items than the screen has room for one column scrolls. -1 over the arrow that leads up, 1 over the
    /// other.
    int ArrowAt(POINT point) const;
    void Scroll(int pixels);
    int LineHeight() const { return lineHeight_; }

private:
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    SIZE Measure(SIZE room);
    SIZE PlaceInColumns(const std::vector<MenuItem>& items, const std::vector<SIZE>& sizes, int greatestHeight);
    SIZE PlaceInOneColumn(const std::vector<SIZE>& sizes, int greatestHeight);
    SIZE MeasureItem(HDC context, const MenuItem& item);
    /// Where items can be seen.
    RECT ItemArea() const;
    /// What the owner wants for the item, or for its picture.
    SIZE AskSize(const MenuItem& item);
    void LetOwnerDraw(HDC context, const MenuItem& item, const RECT& place, bool selected);
    void Paint(HDC context);
    void PaintItem(HDC context, int position, const MenuItem& item);
    void PaintText(HDC context, const RECT& place, const MenuItem& item);
    void PaintMark(HDC context, const RECT& place, const MenuItem& item, COLORREF color);
    void PaintArrows(HDC context) const;

    HMENU menu_;
    HWND owner_;
    std::function<void()> losingMouse_;
    HWND window_ = nullptr;
    HFONT font_;
    HFONT defaultItemFont_;
    std::vector<RECT> places_;  ///< in the client area
    int selected_ = -1;
    int markWidth_ = 0;  ///< left of the text
    bool scrolls_ = false;
    int lineHeight_ = 0;
};

}  // namespace windows
