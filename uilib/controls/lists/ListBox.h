#pragma once

#include <memory>
#include <vector>

#include "platform/app/controls/ListBox.h"
#include "platform/app/core/WndItems.h"
#include "platform/app/drawing/ImageList.h"

/// To the owner of a list box: the pin of a row was clicked. wParam: the box's number, lParam: the row.
inline const UINT ROVA_ON_CLICK_LISTBOX_PIN = ::RegisterWindowMessage(u"ROVA_ON_CLICK_LISTBOX_PIN");

/// What a list box knows of a row beside its text and the owner's data. It moves with its row.
struct ZAVU_LISTBOX_ITEM_DATA {
    int nCheck = 0;  ///< 0 off, 1 on, 2 neither
    CString strDescription;
    bool bPinned = false;
    bool bEnabled = true;
    bool bCaption = false;
    int nImage = -1;
};

/// A list box that paints its rows itself: with captions and separators between them, and with a picture, a
/// description, a check box and a pin for each. Reading a row that is not there gives the defaults; writing to one does
/// nothing.
class CZavuListBox : public CListBox, public WndItems {
    DECLARE_DYNAMIC(CZavuListBox)

public:
    // ---- set before the window is made ----

    BOOL m_bLookStyle = FALSE;  ///< ground, rows and border are those of the look
    BOOL m_bBackstage = FALSE;
    BOOL m_bTallRows = FALSE;     ///< as the list of a property sheet's pages has them
    BOOL m_bHighlightHot = TRUE;  ///< the row under the mouse is marked like a selected one
    BOOL m_bShowDescriptions = FALSE;
    int m_nDescriptionLines = 0;  ///< that each row has room for

    // ---- rows ----

    /// Appends a row that can't be selected. Without a text it is a separator.
    void AddGroupCaption(LPCTSTR text);
    void AddSeparatorRow() { AddGroupCaption(nullptr); }
    BOOL IsCaptionItem(int index) const { return RowOf(index).bCaption; }

    /// The list stays the caller's. Rows grow to the pictures' height with the margin above and below. FALSE: it is no
    /// image list, and there are no pictures now.
    BOOL SetImageList(HIMAGELIST list, int verticalMargin = 1);
    void SetItemImage(int index, int image);
    int GetItemImage(int index) const { return RowOf(index).nImage; }

    void SetRowDescription(int index, LPCTSTR description);
    /// Null for a row of which nothing but text and data was set.
    LPCTSTR GetRowDescription(int index) const;

    void ShowPins(BOOL enable = TRUE);
    void SetItemPinned(int index, BOOL pinned = TRUE, BOOL redraw = TRUE);
    BOOL IsItemPinned(int index) const { return RowOf(index).bPinned; }
    /// Does not repaint.
    void ResetPins();

    void EnableItem(int index, BOOL enable = TRUE, BOOL redraw = TRUE);
    BOOL IsItemEnabled(int index) const { return RowOf(index).bEnabled; }

    virtual int GetCheck(int) const { return 0; }

    /// The row at a point of the client area; -1 for none, for a caption, and in a list without selection.
    int HitTest(CPoint point, BOOL* onPin = nullptr, BOOL* onCheck = nullptr) const;

    // ---- for derived classes ----

    /// Sends ROVA_ON_CLICK_LISTBOX_PIN.
    virtual void OnClickPin(int index);
    /// The mouse button was pressed and released on this row.
    virtual void OnClickItem(int) {}
    /// TRUE: the key is used up.
    virtual BOOL OnReturnKey() { return FALSE; }
    virtual int CalcItemHeight();
    /// Of what each row has beside its text: margins, and the picture.
    static int GetWidthBesideText(int imageWidth);
    /// What is in a row; its ground is painted and the text's colour is set.
    virtual void OnDrawItem(CDC* dc, CRect rect, int index);
    /// Answers the height of what was drawn. Tab stops count from `itemLeft`.
    virtual int OnDrawItemText(CDC* dc, int itemLeft, CRect rect, int index, const CString& text, UINT format);

    void MeasureItem(LPMEASUREITEMSTRUCT item) override;
    void PreSubclassWindow() override;
    BOOL PreTranslateMessage(MSG* message) override;

    int ItemCount() const override { return GetCount(); }
    controls::AccessibleItem DescribeItem(int item) override;
    int FocusedItem() const override { return GetCaretIndex(); }
    void FocusItem(int item) override;
    void ActOnItem(int item) override;

protected:
    const ZAVU_LISTBOX_ITEM_DATA& RowOf(int index) const;
    /// Null when there is no such row.
    ZAVU_LISTBOX_ITEM_DATA* RowToChange(int index);
    void RedrawRow(int index);
    bool HasStyle(DWORD style) const { return (GetStyle() & style) == style; }
    bool IsMultipleSelection() const { return HasStyle(LBS_MULTIPLESEL) || HasStyle(LBS_EXTENDEDSEL); }
    /// The parent may destroy the box in answer.
    void NotifyParent(int code) const;

    /// Rows that come and go are seen here, whoever has handled the messages before.
    LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    int OnCreate(LPCREATESTRUCT create);
    LRESULT OnSetFont(WPARAM font, LPARAM);
    LRESULT OnSetTabStops(WPARAM count, LPARAM stops);
    LRESULT OnSetBackstageMode(WPARAM, LPARAM);
    LRESULT OnGetObject(WPARAM, LPARAM object);
    void OnMouseMove(UINT keys, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT keys, CPoint point);
    void OnLButtonUp(UINT keys, CPoint point);
    void OnCancelMode();
    void OnTimer(UINT_PTR timer);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);
    BOOL OnSelectionChanged();
    LRESULT OnScroll(WPARAM, LPARAM);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM parts);
    void OnNcPaint();
    DECLARE_MESSAGE_MAP()

    int m_nHotItem = -1;
    int m_nPressedItem = -1;
    BOOL m_bHotOnPin = FALSE;
    BOOL m_bHotOnCheck = FALSE;
    BOOL m_bPinArea = FALSE;
    BOOL m_bShowChecks = FALSE;
    HIMAGELIST m_hImageList = nullptr;
    CSize m_sizeImage;
    HFONT m_hFont = nullptr;
    int m_nTextHeight = -1;  ///< of a line in `m_hFont`; -1 without one

private:
    void FitRowsToFont();
    void UseFont(HFONT font);
    int TextHeight() const;
    /// From a row's edge to its text.
    static int IndentFor(int imageWidth);
    bool HasDescriptions() const { return m_bShowDescriptions && m_nDescriptionLines > 0; }
    void InvalidateRow(int index);
    void RedrawAll() { RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ERASE | RDW_UPDATENOW); }
    /// Lets the system move the selection, but not onto a caption.
    void MoveSelection(bool isForward);
    /// False: the selection was not on a caption.
    bool LeaveCaption();

    void Draw(CDC& dc);
    void DrawSheetEdge(CDC& dc, const CRect& client);
    void DrawRow(CDC& dc, CRect rect, int index, COLORREF plainText);
    bool HasCaretMark(int index) const;
    void DrawPin(CDC& dc, const CRect& area, int index, bool isDisabled);
    void DrawCaptionRow(CDC* dc, const CRect& rect, int index, const CString& text);
    /// These two take their place off the row.
    void DrawCheck(CDC* dc, CRect& rect, int index);
    void DrawImage(CDC* dc, CRect& rect, int index);
    /// The part of a row above its description.
    CRect TitleLine(CRect row) const;
    void DrawDescribed(CDC* dc, int itemLeft, CRect rect, int index, const CString& text);
    int TabStopPixels(int dialogUnits) const;

    /// By row; shorter than the list, or null, where nothing was set.
    std::vector<std::unique_ptr<ZAVU_LISTBOX_ITEM_DATA>> m_rows;
    int m_nCaptions = 0;
    std::vector<int> m_tabStops{kDefaultTabStop};  ///< in dialog units
    bool m_bInserting = false;
    bool m_bAddingCaption = false;
    bool m_bTracking = false;
    int m_nSelectionBefore = -1;  ///< the row that was selected before the last key or press
    bool m_bMovingForward = true;

    static constexpr int kDefaultTabStop = 32;
};
