#pragma once

#include "platform/app/controls/ListBox.h"
#include "platform/app/controls/ListCtrl.h"
#include "platform/app/controls/Static.h"
#include "platform/app/dialogs/PropertyPage.h"
#include "platform/app/drawing/ImageList.h"

/// The page "Mouse": the command that a double click runs, for each kind of view that `CZavuMouseManager` knows.
class CZavuMousePage : public CPropertyPage {
    DECLARE_DYNCREATE(CZavuMousePage)

public:
    CZavuMousePage();

    BOOL OnInitDialog() override;
    /// The catalogue has changed. The user's choice stays where it can.
    void ListAgain();

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    void OnViewChanged(NMHDR* header, LRESULT* result);
    void OnNoDblClickClicked();
    void OnAssociateClicked();
    void OnCommandChanged();
    /// Without it, no command is selected.
    void EnableCommandsList(BOOL enable);
    /// FALSE: the list does not have it.
    BOOL SelectCommand(UINT command);
    DECLARE_MESSAGE_MAP()

private:
    int AddView(const CString& name);
    void ListCommands();
    void Describe(UINT command);

    int m_nSelectedView = -1;
    CImageList m_images;
    CListCtrl m_wndViews;    ///< the item data are the views' numbers
    CListBox m_wndCommands;  ///< the item data are the commands
    CStatic m_wndDescription;
    CString m_strDescription;
};
