#pragma once

#include "platform/app/controls/Button.h"
#include "platform/app/dialogs/PropertyPage.h"
#include "uilib/controls/lists/ExCheckList.h"
#include "uilib/foundation/LifeToken.h"

class CZavuToolBar;

/// The page "Toolbars": shows and hides the frame's toolbars, and gives them back the buttons of their resources. If
/// the program allows it, the user makes toolbars here, renames and deletes them.
class CZavuToolbarsPage : public CPropertyPage {
    DECLARE_DYNCREATE(CZavuToolbarsPage)

public:
    explicit CZavuToolbarsPage(CFrameWnd* frame = nullptr);

    /// To be called before the page is first shown.
    void EnableUserDefinedToolbars(BOOL enable = TRUE) { m_bUserToolbarsAllowed = enable; }
    /// The toolbar was shown or hidden.
    void SetToolBarCheck(const CZavuToolBar* bar, BOOL visible);
    /// The toolbar is going.
    void RemoveToolBar(const CZavuToolBar* bar);

    BOOL OnInitDialog() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnToolbarChanged();
    void OnToolbarDblClk();
    void OnResetClicked();
    void OnResetAllClicked();
    void OnNewClicked();
    void OnRenameClicked();
    void OnDeleteClicked();
    void OnTextLabelsClicked();
    DECLARE_MESSAGE_MAP()

private:
    CZavuToolBar* GetToolBar(int index) const;
    int FindToolBar(const CZavuToolBar* bar) const;
    void ListToolBars();
    int AddToolBar(const CZavuToolBar& bar, const CString& name);
    /// Selects it at the top.
    void Show(int index);
    void OnCheckChanged();

    CButton m_btnTextLabels;
    CButton m_btnRename;
    CButton m_btnNew;
    CButton m_btnDelete;
    CButton m_btnReset;
    CZavuExCheckList m_wndToolbars;  ///< the item data are the toolbars
    BOOL m_bTextLabels = FALSE;
    CZavuToolBar* m_pSelectedToolbar = nullptr;
    BOOL m_bUserToolbarsAllowed = FALSE;
    CZavuWeakPtr<CWnd> m_pFrame;
};
