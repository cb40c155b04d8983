#pragma once

#include "uilib/toolbars/menus/PopupMenu.h"

/// A popup that is a plain list of texts under an edit box, with a scroll bar. Keys that do not move in the list go
/// back to the box.
class CZavuDropDownList : public CZavuPopupMenu {
    DECLARE_DYNAMIC(CZavuDropDownList)

public:
    explicit CZavuDropDownList(CWnd* edit = nullptr);

    /// Before it is shown.
    void AddString(LPCTSTR text);
    int GetCount() const { return static_cast<int>(m_listMenu.GetMenuItemCount()); }
    /// Null when there is none, and before it is shown.
    CZavuToolbarButton* GetItem(int index);
    /// Leaves the text as it is when there is no such item.
    void GetItemText(int index, CString& text);
    /// What `OnChooseItem` is given for an item, and the way back.
    static UINT CommandOf(int index) { return static_cast<UINT>(kFirstCommand - index); }
    static int IndexOf(UINT command) { return kFirstCommand - static_cast<int>(command); }

    /// -1: none.
    int GetCurSel();
    /// Scrolls it to the top as far as that goes. An index below 0 changes nothing.
    void SetCurSel(int index);
    /// Shows it at a point of the screen. If that fails the object is gone, and the answer is FALSE.
    BOOL Track(int x, int y, CWnd* parent);

    /// The colours and the highlight are there already.
    virtual int OnDrawItem(CDC* dc, CZavuToolbarMenuButton* item, BOOL highlighted);
    virtual CSize OnGetItemSize(CDC*, CZavuToolbarMenuButton*, int width, int height) { return {width, height}; }

    bool HasEditFocus() const { return m_pEdit && m_pEdit->m_hWnd == ::GetFocus(); }
    /// The list takes this key; others are the box's.
    static bool IsListKey(UINT key);

    CZavuWeakPtr<CWnd> m_pEdit;
    int m_nMinWidth = -1;  ///< -1: none

protected:
    void Initialize();

    void OnKeyDown(UINT key, UINT repeats, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    static constexpr int kFirstCommand = -200;

    CMenu m_listMenu;
    int m_nSelection = -1;
};
