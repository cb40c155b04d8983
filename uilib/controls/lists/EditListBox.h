#pragma once

#include <memory>

#include "platform/windows/input/MousePress.h"
#include "uilib/controls/lists/EditListBase.h"
#include "uilib/controls/lists/EditListEdit.h"
#include "uilib/controls/lists/ListCtrl.h"

/// The edit list with a list view of one column.
class CZavuEditListBox : public CZavuEditListBase {
    DECLARE_DYNAMIC(CZavuEditListBox)

public:
    /// The window goes first: its list talks to it until the end.
    ~CZavuEditListBox() override { DestroyWindow(); }

    int AddItem(const CString& text, DWORD_PTR data = 0, int index = -1) override;
    BOOL RemoveItem(int index) override;
    int GetCount() const override { return GetListHwnd() ? m_pList->GetItemCount() : -1; }
    int GetSelItem() const override { return GetListHwnd() ? m_pList->GetNextItem(-1, LVNI_SELECTED) : -1; }
    BOOL SelectItem(int index) override;
    CString GetItemText(int index) const override;
    void SetItemText(int index, const CString& text) override;
    DWORD_PTR GetItemData(int index) const override { return GetListHwnd() ? m_pList->GetItemData(index) : 0; }
    void SetItemData(int index, DWORD_PTR data) override;
    BOOL EditItem(int index) override;

    HWND GetListHwnd() const override { return m_pList ? m_pList->m_hWnd : nullptr; }
    CWnd* CreateList() override;
    void AdjustColumnWidth() override;

    /// A click on the text of the selected row edits it.
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void OnGetDisplayInfo(NMHDR* header, LRESULT* result);
    void OnEndLabelEdit(NMHDR* header, LRESULT* result);
    void OnListKeyDown(NMHDR* header, LRESULT* result);
    void OnItemChanged(NMHDR* header, LRESULT* result);
    void OnDoubleClick(NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

    CZavuEditListEdit m_editor;
    std::unique_ptr<CZavuListCtrl> m_pList;

private:
    bool BeginLabelClick(CPoint point);
    void EndLabelClick(CPoint point);

    MousePress<CPoint> m_labelPress;  ///< on a chosen row, where in the list
};
