#pragma once

#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/controls/dialogs/PropertyPage.h"
#include "uilib/controls/sheets/PropertySheetCtrl.h"

namespace gallery {

/// A page of the editor's backstage view whose own pages are chosen in a list. What they change applies at once.
class OptionsPage : public CZavuDialog {
    DECLARE_DYNCREATE(OptionsPage)

public:
    OptionsPage();
    ~OptionsPage() override { DestroyWindow(); }

    BOOL OnInitDialog() override;

protected:
    void OnSize(UINT kind, int width, int height);
    DECLARE_MESSAGE_MAP()

private:
    /// Its controls bear the numbers of the editor's commands.
    class Commands : public CZavuPropertyPage {
    public:
        Commands(UINT id, LPCTSTR title);
        BOOL OnInitDialog() override;
        BOOL OnSetActive() override;
        BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;

    private:
        CString m_title;
    };

    Commands m_view;
    Commands m_grid;
    CZavuPropertySheetCtrl m_sheet;
};

}  // namespace gallery
