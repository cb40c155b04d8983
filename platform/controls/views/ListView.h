#pragma once

#include <vector>

#include "platform/controls/common/Control.h"
#include "platform/controls/common/Face.h"
#include "platform/controls/common/PressedRows.h"
#include "platform/controls/common/Scrolling.h"
#include "platform/controls/common/TypeAhead.h"
#include "platform/controls/edit/TypingInPlace.h"
#include "platform/controls/views/HeaderMessages.h"
#include "platform/controls/views/ListRows.h"
#include "platform/controls/views/ListViewMessages.h"
#include "platform/windows/input/MousePress.h"

namespace controls {

/// "SysListView32": rows with columns under a header. The other views of the platform's control show rows too.
class ListView : public Control, public PressedRows {
public:
    explicit ListView(HWND window) : Control(window) {}

    AccessibleItems* Items() override { return this; }
    int ItemCount() const override { return rows_.Count(); }
    AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return rows_.Focused(); }
    void FocusItem(int item) override;
    void ActOnItem(int item) override;
    int CellCount() const override { return ColumnCount(); }
    AccessibleItem DescribeCell(int item, int cell) override;

protected:
    LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override;
    void Erase(HDC context) override;
    void Paint(HDC context) override;

private:
    bool HasExtendedStyle(DWORD bits) const { return (extendedStyle_ & bits) != 0; }
    bool IsOwnerData() const { return HasStyle(LVS_OWNERDATA); }
    bool IsMultiple() const { return !HasStyle(LVS_SINGLESEL); }
    LPARAM DataOf(int row) const { return IsOwnerData() || !rows_.IsValid(row) ? 0 : rows_[row].data; }

    LRESULT OnRowMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnViewMessage(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT OnColumnMessage(UINT message, WPARAM wParam, LPARAM lParam);

    // Rows.
    int InsertRow(const LVITEM& item);
    bool DeleteRow(int row);
    void DeleteAll();
    bool GetItem(LVITEM& item);
    bool SetItem(const LVITEM& item);
    void SetText(int row, int column, LPCTSTR text);
    /// Good until the next question.
    std::u16string_view TextOf(int row, int column);
    int ImageOf(int row);
    bool Ask(LVITEM& item);
    /// All columns but the first, with their titles.
    CString DescribeRest(int row);
    int FindRow(int after, const LVFINDINFO& sought);
    int NextRow(int after, UINT flags) const;
    void Sort(LPARAM parameter, PFNLVCOMPARE compare, bool byPosition);

    // States.
    /// Tells the parent, who may refuse.
    void ChangeState(int row, UINT state, UINT mask);
    /// -1: all rows.
    bool SetStates(int row, UINT state, UINT mask);
    void DeselectAllBut(int row);
    void SelectRange(int from, int to, bool adds);
    /// To where keys, letters or the mouse lead, with the Shift and Ctrl keys as they are.
    void MoveTo(int row, bool isShift, bool isControl);
    void ToggleCheck(int row);

    // Columns. The header has them; their places are kept here.
    struct Column {
        int left;
        int width;
        UINT justify;
    };
    int ColumnCount() const { return static_cast<int>(columns_.size()); }
    Column ReadColumn(std::size_t index) const;
    /// After one has changed, or come or gone (-1).
    void ReadColumns(int changed);
    int InsertColumn(int column, const LVCOLUMN& from);
    bool DeleteColumn(int column);
    static HDITEM ToHeader(const LVCOLUMN& from);
    bool GetColumn(int column, LVCOLUMN& to) const;
    bool SetWidth(int column, int width);
    int FittingWidth(int column, bool withHeader);
    CString TitleOf(int column) const;
    int TextWidth(std::u16string_view text) const;
    LRESULT OnHeaderNotice(const NMHEADER& notice);

    // Input.
    /// The focused row: the parent opens it, or what it does with rows.
    void Activate();
    void TellKey(WPARAM key);
    void OnKey(WPARAM key);
    void OnCharacter(char16_t character);
    int FindTyped(int after, const std::u16string& text, bool isWhole);
    bool IsBlankSought();
    int RowUnder(POINT point) override;
    /// As the user sees it, with the label that is being typed.
    Row ReadRow(int row) override;
    /// The parent of a virtual list is asked for each row.
    int Reach() const override { return IsOwnerData() ? 1'000 : rows_.Count(); }
    void OnMouseDown(POINT point, WPARAM keys, bool isRight);
    /// True: the parent has done all there is to do.
    bool OnMouseUp(POINT point, bool isRight);
    void OnDoubleClick(POINT point, bool isRight);
    LRESULT NotifyClick(int code, POINT point);

    // Editing the text of the first column in place.
    HWND EditLabel(int row);
    void EndEdit(bool isAccepted);
    /// The parent gets the label, and the user types on.
    void StoreLabel();
    /// Answers where the edited row is now; -1: it is gone.
    int TellLabel(HWND edit, bool isAccepted);
    /// Its row has moved.
    void PlaceEdit();

    // Places.
    void OnFont();
    RECT RowsArea() const;
    int RowsShown() const;
    int RowAt(int y) const;
    RECT RowRect(int row) const;
    RECT CellRect(int row, int column) const;
    struct FirstCell {
        RECT check;
        RECT image;
        RECT text;
    };
    FirstCell PartsOf(int row);
    int TextStart(int row) const;
    RECT PartRect(int row, int part);
    void HitTest(LVHITTESTINFO& hit);
    void ShowRow(int row) override;
    void ScrollTo(int top, int left);
    /// Header and scroll bars.
    void Arrange();
    void UpdateScrollBars();
    void InvalidateRow(int row);
    void InvalidateFrom(int row);

    // Painting.
    struct Look {
        COLORREF text;
        COLORREF ground;
    };
    void PaintRow(HDC context, int row, bool asksParent);
    void PaintCell(HDC context, int row, int column, const Look& look);
    void PaintGrid(HDC context);
    LRESULT AskLook(NMLVCUSTOMDRAW& draw, DWORD stage) const;
    RowState StateOf(int row) const;
    bool IsMarked(int row) const;
    COLORREF Ground() const;
    COLORREF TintedGround(int column) const;

    ListRows rows_;
    std::vector<Column> columns_;
    std::u16string answer_;  ///< what the parent said last
    HWND header_ = nullptr;
    HWND edit_ = nullptr;
    int edited_ = -1;
    typing_in_place::FormerValue<CString> formerLabel_;
    HIMAGELIST images_[2] = {};  ///< LVSIL_NORMAL, LVSIL_SMALL
    DWORD extendedStyle_ = 0;
    COLORREF ground_ = CLR_DEFAULT;
    COLORREF textGround_ = CLR_DEFAULT;
    COLORREF textColor_ = CLR_DEFAULT;
    int rowHeight_ = 1;
    int top_ = 0;
    int left_ = 0;
    int markedColumn_ = -1;
    int anchor_ = -1;
    MousePress<int> press_;  ///< on this row; -1: beside them
    int pressed_ = -1;       ///< stays the only selected one when the mouse lets go
    bool isSorted_ = false;  ///< since the press, its row, which has the keyboard, has got another place
    bool isUpdatingBars_ = false;
    WheelSteps wheel_;
    WheelSteps sideWheel_;
};

}  // namespace controls
