#pragma once

#include <vector>

#include "platform/controls/boxes/ListBoxMessages.h"
#include "platform/controls/boxes/ListBoxRows.h"
#include "platform/controls/common/Control.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/common/TypeAhead.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "ListBox": rows of text, or rows that the parent draws, of which one or many can be selected.
class ListBox : public Control, public PressedRows {
public:
    explicit ListBox(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return Count(); }
    AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return caret_; }
    void FocusItem(int item) override;
    void ActOnItem(int item) override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Paint(HDC context) override;

    /// How the parent knows the list in the records of owner-drawn rows.
    struct Identity {
        UINT type;
        UINT id;
        HWND window;
    };
    virtual Identity Self() const { return {ODT_LISTBOX, static_cast<UINT>(Id()), Window()}; }
    /// Who gets the keyboard when the list is pressed.
    virtual HWND FocusTaker() const { return Window(); }
    virtual bool IsActive() const { return HasFocus(); }

    int Count() const { return rows_.Count(); }
    /// -1 below the last row and outside of the client area.
    int ItemAt(POINT point) const;
    RECT ItemRect(int index) const;
    void InvalidateItem(int index);
    /// The only selected row.
    void SelectOnly(int index);
    int Current() const;
    void ShowItem(int index);
    /// A row that is marked in the place of the selection while the mouse is over it; -1: none.
    void SetHot(int index);
    int Hot() const { return hot_; }
    void OnKey(WPARAM key);

private:
    bool HasStrings() const { return !IsOwnerDrawn() || HasStyle(LBS_HASSTRINGS); }
    bool IsOwnerDrawn() const { return (Style() & (LBS_OWNERDRAWFIXED | LBS_OWNERDRAWVARIABLE)) != 0; }
    bool IsMultiple() const { return (Style() & (LBS_MULTIPLESEL | LBS_EXTENDEDSEL)) != 0; }
    bool IsValid(LONG_PTR index) const { return index >= 0 && index < Count(); }

    // Rows.
    LRESULT OnListMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnSelectionMessage(UINT message, WPARAM wParam, LPARAM lParam);
    int Insert(int index, LPARAM textOrData);
    int PlaceOf(LPARAM textOrData) const;
    bool IsBefore(LPARAM textOrData, int index) const;
    void Delete(int index);
    void Clear();
    void TellDeleted(int index);
    LRESULT GetText(int index, LPARAM buffer) const;
    int Find(int after, LPARAM text, bool isExact) const;
    int MeasureItem(int index);
    void SetHeights(int index, int height);
    void OnFont();

    // Selection.
    void SetSelected(int index, bool isSelected);
    /// Selects the rows from the anchor to `index` and no others.
    void SelectRange(int index);
    void MoveCaret(int index);
    void TellSelection();

    // Input.
    void OnBlank();
    void OnCharacter(char16_t character);
    int FindTyped(int after, const std::u16string& text, bool isWhole) const;
    bool IsBlankSought() const;
    bool IsToggling(WPARAM keys) const;
    int RowUnder(POINT point) override { return ItemAt(point); }
    Row ReadRow(int row) override;
    void ShowRow(int row) override { ShowItem(row); }
    void OnMouseDown(POINT point, WPARAM keys);
    void OnMouseMove(POINT point);
    void OnPressEnded();

    // Places.
    int Shown() const;
    /// The top row where `lowest` is the last one that is seen whole.
    int TopAbove(int lowest) const;
    void ScrollTo(int top, int left);
    void UpdateScrollBars();
    void FitHeight();

    void PaintItem(HDC context, int index, const RECT& rect, COLORREF ground, COLORREF text);
    void PaintOwn(HDC context, int index, const RECT& rect);

    ListBoxRows rows_;
    std::vector<int> tabStops_;  ///< in quarters of the average letter's width
    int itemHeight_ = 1;
    int top_ = 0;
    int left_ = 0;
    int extent_ = 0;     ///< width that can be scrolled to
    int selected_ = -1;  ///< where only one can be selected
    int caret_ = -1;
    int anchor_ = -1;
    int hot_ = -1;
    bool hasBar_ = false;  ///< the style says so only while there is something to scroll
    MousePress<int> press_;
    bool isSelecting_ = false;  ///< a press is changing the selection; the parent hears of it when that ends
    WheelSteps wheel_;
};

}  // namespace controls
