#pragma once

#include "uilib/grid/filter/GridFilterListDlg.h"
#include "uilib/toolbars/menus/DlgPopupMenu.h"

/// The items above the list. It is as wide as the list, and takes no room without items.
class CZavuGridFilterPopupMenuBar : public CZavuDlgPopupMenuBar {};

/// A popup menu with a list of values to tick below its items. A derived class keeps what is chosen.
class CZavuBaseFilterPopupMenu : public CZavuPopupMenu {
    DECLARE_DYNAMIC(CZavuBaseFilterPopupMenu)

public:
    CZavuBaseFilterPopupMenu(UINT command, const CStringList& values);

    /// Every value passes.
    virtual BOOL IsAll() const = 0;
    /// Also forgets the single values.
    virtual void SetAll(BOOL all) = 0;
    virtual BOOL IsValueChecked(const CString& text) const = 0;
    virtual void AddValue(const CString& text) = 0;
    /// The choice is stored; posts the command.
    virtual void OnApply(CWnd* target, UINT command);

    CZavuPopupMenuBar* GetMenuBar() override { return &m_Bar; }
    void RecalcLayout(BOOL notify = TRUE) override;

protected:
    int OnCreate(LPCREATESTRUCT create);
    void OnDestroy();
    void OnWindowPosChanging(WINDOWPOS* position);
    void OnSetFocus(CWnd* former);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    DECLARE_MESSAGE_MAP()

private:
    /// The dialog stands beside the column of the items' pictures.
    int GetIndent();

    CZavuGridFilterPopupMenuBar m_Bar;
    CZavuGridFilterListDlg m_Dialog;
};
