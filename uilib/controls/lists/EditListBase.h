#pragma once

#include <memory>
#include <vector>

#include "platform/app/controls/Static.h"
#include "platform/controls/views/ListViewMessages.h"

class CZavuButton;

/// A list of texts that the user adds, renames, removes and orders, under a caption with small buttons. This half has
/// the caption, the buttons with their keys, and the hooks; `CZavuEditListBox` has the list.
class CZavuEditListBase : public CStatic {
    DECLARE_DYNAMIC(CZavuEditListBase)

public:
    // The standard buttons.
    static constexpr UINT kButtonNew = 1;
    static constexpr UINT kButtonDelete = 2;
    static constexpr UINT kButtonUp = 4;
    static constexpr UINT kButtonDown = 8;
    static constexpr UINT kAllButtons = kButtonNew | kButtonDelete | kButtonUp | kButtonDown;

    CZavuEditListBase();
    ~CZavuEditListBase() override;

    BOOL m_bEditorBrowse = FALSE;      ///< the editor has a button that calls `OnBrowse`
    BOOL m_bGreyButtonImages = FALSE;  ///< for buttons that are added later: grey while disabled
    BOOL m_bLookStyle = FALSE;

    /// Both answer FALSE without a window.
    BOOL CreateStandardButtons(UINT buttons = kAllButtons);
    /// `modifiers`: FSHIFT, FCONTROL, FALT. What a button of one's own does is said by overriding `OnClickButton`.
    BOOL AddCaptionButton(UINT imageId, LPCTSTR tooltip = nullptr, WORD key = 0, BYTE modifiers = 0, int command = 0,
                          LPCTSTR windowText = nullptr);

    // ---- items; without a window they answer -1, FALSE, 0 or an empty text ----

    /// At the end unless an index is given. The first row is selected.
    virtual int AddItem(const CString& text, DWORD_PTR data = 0, int index = -1) = 0;
    /// The selection passes on to a neighbour.
    virtual BOOL RemoveItem(int index) = 0;
    virtual int GetCount() const = 0;
    virtual int GetSelItem() const = 0;
    virtual BOOL SelectItem(int index) = 0;
    virtual CString GetItemText(int index) const = 0;
    virtual void SetItemText(int index, const CString& text) = 0;
    virtual DWORD_PTR GetItemData(int index) const = 0;
    virtual void SetItemData(int index, DWORD_PTR data) = 0;
    virtual BOOL EditItem(int index) = 0;

    // ---- hooks ----

    /// `button`: its place in the order in which the buttons were added.
    virtual void OnClickButton(int button);
    /// A key that is no button's. Answers its character, or whether editing began.
    virtual UINT OnKey(UINT key, UINT modifiers);
    /// Null: cancelled.
    virtual void OnEndEditLabel(LPCTSTR text);
    virtual int OnGetImage(LVITEM*) { return -1; }
    virtual void OnSelectionChanged() {}
    /// FALSE keeps the row.
    virtual BOOL OnBeforeRemoveItem(int) { return TRUE; }
    virtual void OnAfterAddItem(int) {}
    virtual void OnAfterRenameItem(int) {}
    /// With the row's new index.
    virtual void OnAfterMoveItemUp(int) {}
    virtual void OnAfterMoveItemDown(int) {}
    virtual void OnBrowse() {}

    /// Adds an empty row and edits it. It goes again unless it gets a text.
    virtual void CreateNewItem();
    virtual HWND GetListHwnd() const = 0;
    /// Null when none was made.
    virtual CWnd* CreateList() = 0;
    virtual void AdjustColumnWidth() = 0;
    virtual void OnDrawCaption(CDC* dc);

    void PreSubclassWindow() override;

protected:
    void Init();
    void AdjustLayout();
    void EnableButtons(bool enable);
    /// Runs the button that has this key with the modifiers that are held, else `OnKey`.
    void HandleKey(UINT key);
    /// Calls `OnEndEditLabel` for this row, whichever is selected by now.
    void EndEditing(int index, LPCTSTR text);

    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnSize(UINT kind, int width, int height);
    void OnSetFocus(CWnd* former);
    void OnEnable(BOOL enable);
    LRESULT OnSetText(WPARAM, LPARAM);
    LRESULT OnSetFont(WPARAM font, LPARAM redraw);
    LRESULT OnGetFont(WPARAM, LPARAM);
    LRESULT OnSetLookStyle(WPARAM on, LPARAM);
    LRESULT OnNcHitTest(CPoint);
    BOOL OnEraseBkgnd(CDC* dc);
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM parts);
    DECLARE_MESSAGE_MAP()

    UINT m_standardButtons = 0;
    BOOL m_bEditingNewItem = FALSE;
    CRect m_rectCaption;

private:
    struct Button {
        std::unique_ptr<CZavuButton> window;
        WORD key;
        BYTE modifiers;
        int command;
    };

    HFONT CaptionFont() const;
    void MoveSelectedItem(int by);

    std::vector<Button> m_buttons;
    CSize m_sizeButton;  ///< of the first one, and so of all
    CFont m_ownFont;
    int m_nEndedItem = -1;  ///< while its editing ends
};
