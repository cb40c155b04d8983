#pragma once

#include <vector>

#include "platform/controls/common/AccessibleItems.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/simple/TabMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "SysTabControl32": tabs along the upper edge and the frame of the pages below them.
///
/// Tabs that find no room in one row are reached with arrows, or stand in several rows; the row of the chosen tab is
/// then the lowest, next to its page.
class Tab : public Control, public AccessibleItems {
public:
    explicit Tab(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return Count(); }
    AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return selected_; }
    void FocusItem(int item) override { Choose(item); }
    void ActOnItem(int item) override { Choose(item); }

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    struct Item {
        CString text;
        int image = -1;
        LPARAM data = 0;
        int row = 0;
        RECT rect{};  ///< as if no tab had been scrolled away and the first row were the uppermost
    };

    // Each passes on to the next what is not its own.
    LRESULT HandleInput(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandleItems(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT HandlePlaces(UINT message, WPARAM wParam, LPARAM lParam);

    /// Answers the former ones.
    HIMAGELIST SetImages(HIMAGELIST images);
    int Count() const { return static_cast<int>(items_.size()); }
    const Item* At(int index) const;
    int Insert(int index, const TCITEM& from);
    bool Set(int index, const TCITEM& from);
    bool Delete(int index);
    void DeleteAll();
    static void Change(Item& item, const TCITEM& from);
    bool Tell(int index, TCITEM& to) const;

    /// Chosen by the user or in the user's name: the parent may refuse.
    void Choose(int index);
    bool FollowLetter(WCHAR letter);
    void Select(int index);
    /// By the program. Answers the former selection, or -1 for a tab that is not there.
    int SetSelection(int index);
    void OnKeyDown(WPARAM key, LPARAM lParam);
    /// `isSecond`: of a double click.
    void OnLeftButton(POINT point, bool isSecond);
    void OnMouseMove(POINT point);

    // ---- places ----

    /// Measures and places all tabs, if something has changed since.
    void Layout();
    void Relayout();
    int ItemWidth(HDC context, const Item& item) const;
    int RowHeight() const;
    void StretchRow(std::size_t first, std::size_t end, int width);
    RECT RectOf(int index);
    bool TellRect(int index, RECT& rect);
    /// From the place of the page to that of the control, or back.
    void AdjustRect(RECT& rect, bool isPage);
    bool IsOnTabs(POINT screen);
    RECT PageFrame();
    bool HasArrows() const { return !arrows_.empty(); }
    void ScrollTo(int first);
    void ShowSelected();
    enum class Part { None, Item, Back, Forward };
    struct Place {
        Part part = Part::None;
        int item = -1;
        bool operator==(const Place&) const = default;
    };
    Place PlaceAt(POINT point);
    int HitTest(TCHITTESTINFO& place);

    void PaintItem(HDC context, int index);
    void PaintArrow(HDC context, Part part);

    std::vector<Item> items_;
    int selected_ = -1;
    HIMAGELIST images_ = nullptr;  ///< the program's
    WheelSteps wheel_;

    bool isLaidOut_ = false;
    int rows_ = 0;
    int firstShown_ = 0;        ///< with arrows: the first tab that has not been scrolled away
    std::vector<RECT> arrows_;  ///< back and forward, or none
    Place hot_;
    MousePress<int> press_;  ///< the pressed tab
};

}  // namespace controls
