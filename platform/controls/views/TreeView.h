#pragma once

#include "platform/controls/common/Control.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/common/TypeAhead.h"
#include "platform/controls/views/TreeItems.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "SysTreeView32": items below items, with lines, buttons, pictures and check boxes.
class TreeView : public Control, public PressedRows {
public:
    explicit TreeView(HWND window);
    ~TreeView() override;

    // Screen readers see the rows; a check box is a cell of its row.
    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return items_.Rows().Count(); }
    AccessibleItem DescribeItem(int row) override;
    int FocusedItem() const override { return items_.Rows().RowOf(selected_); }
    void FocusItem(int row) override { Select(items_.Rows().At(row), TVC_UNKNOWN); }
    void ActOnItem(int row) override;
    int CellCount() const override { return HasStyle(TVS_CHECKBOXES) ? 1 : 0; }
    AccessibleItem DescribeCell(int row, int cell) override;
    void ActOnCell(int row, int cell) override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

private:
    using Index = TreeItems::Index;
    using Item = TreeItems::Item;
    static constexpr Index kNone = TreeItems::kNone;
    static constexpr Index kRoot = TreeItems::kRoot;

    LRESULT OnItemMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnLookMessage(UINT message, WPARAM wParam, LPARAM lParam);

    // ---- items ----

    HTREEITEM Insert(const TVINSERTSTRUCT& from);
    void Change(Index index, const TVITEM& from);
    bool Tell(TVITEM& to);
    TVITEM Describe(Index index) const;
    bool Delete(HTREEITEM handle);
    HTREEITEM Next(UINT relation, HTREEITEM handle);
    void Sort(HTREEITEM parent, const TVSORTCB* order);

    // ---- changes that the parent is told of ----

    LRESULT NotifyItem(int code, UINT action, Index before, Index after) const;
    /// Expands what the item is in and moves it into view.
    bool Select(Index index, UINT action);
    /// TVE_ codes. What the program does is told only the first time.
    bool Expand(Index index, UINT how, bool isByUser);
    void ExpandAll(Index index);
    void ToggleCheck(Index index);
    bool HasCheck(Index index) const { return HasStyle(TVS_CHECKBOXES) && StateImage(items_[index]) > 0; }
    static int StateImage(const Item& item) { return static_cast<int>(item.state & TVIS_STATEIMAGEMASK) >> 12; }

    // ---- input ----

    void OnKeyDown(WPARAM key, LPARAM lParam);
    void OnCharacter(char16_t character);
    int FindRow(int after, std::u16string_view text, bool isWhole) const;
    /// For signs whose keys have some work to do: whether they belong to a name that is being typed.
    bool IsSought(char16_t sign) const;
    int RowUnder(POINT point) override { return items_.Rows().RowOf(HitTest(point).item); }
    Row ReadRow(int row) override;
    void ShowRow(int row) override { Show(items_.Rows().At(row)); }
    /// Of the item under the mouse. True: the parent has done all there is to do.
    bool TellClick() const { return !hasMoved_ && Notify(NM_CLICK, nullptr); }
    void OnButtonDown(POINT point, bool isSecond);
    void OnButtonUp(POINT point);
    void OnMouseMove(POINT point);
    void SetHot(Index index);
    /// Labels that are cut off are shown whole while the mouse rests on them.
    void RelayToTip(POINT point);
    bool GiveTipText(NMHDR& notice);
    void OnFocus(bool hasIt);
    void SelectRow(int row);

    // ---- places ----

    /// From left to right; what is not there has no width.
    struct Places {
        RECT row;
        RECT button;
        RECT state;
        RECT image;
        RECT label;
    };
    Places PlacesOf(Index index) const;
    struct Hit {
        Index item = kNone;
        UINT flags = TVHT_NOWHERE;
    };
    Hit HitTest(POINT point) const;
    bool GetItemRect(RECT& rect, bool onlyText) const;
    int PageRows() const { return std::max<int>(1, Client().bottom / rowHeight_); }
    void ScrollTo(int top, int left);
    void Show(Index index);
    void OnRowsChanged();
    void InvalidateItem(Index index);
    void MeasureFonts();
    void MeasureAll();
    void Measure(Index index);

    // ---- painting ----

    void PaintItem(HDC context, Index index, LRESULT wishes);
    void PaintLines(HDC context, Index index, const Places& places);
    void PaintButton(HDC context, const RECT& rect, bool isExpanded, COLORREF ground);
    int ImageOf(Index index) const;
    COLORREF LineColor() const;
    COLORREF Ground() const;

    TreeItems items_;
    Index selected_ = kNone;
    Index dropTarget_ = kNone;
    /// Looks selected while the button is held: the selection itself follows the click.
    Index pressed_ = kNone;
    MousePress<int> press_;
    Index hot_ = kNone;  ///< under the mouse, where the style asks for it

    HIMAGELIST images_ = nullptr;       ///< the program's
    HIMAGELIST stateImages_ = nullptr;  ///< the program's, in the place of the check boxes
    COLORREF ground_;
    COLORREF text_;
    COLORREF line_;

    HWND tip_ = nullptr;     ///< made when it is needed
    Index tipItem_ = kNone;  ///< the item with the cut label under the mouse

    HDC measuring_;
    HFONT bold_ = nullptr;
    int rowHeight_ = 1;
    int fixedRowHeight_ = 0;  ///< set by the program
    int indent_;
    int top_ = 0;             ///< the first row to be seen
    int left_ = 0;            ///< pixels scrolled away
    bool isKeyUsed_ = false;  ///< it has done its work: the character that it types means nothing more
    WheelSteps wheel_;
};

}  // namespace controls
