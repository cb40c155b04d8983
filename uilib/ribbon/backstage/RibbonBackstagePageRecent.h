#pragma once

#include "uilib/controls/dialogs/Dialog.h"
#include "uilib/ribbon/backstage/RecentFilesListBox.h"

/// A page of the backstage view with the program's recent files and, beside them, their folders.
class CZavuRibbonBackstagePageRecent : public CZavuDialog {
    DECLARE_DYNCREATE(CZavuRibbonBackstagePageRecent)

public:
    static constexpr DWORD kFolders = 1;
    static constexpr DWORD kPins = 2;

    CZavuRibbonBackstagePageRecent();

    /// Before the window is made.
    void SetFlags(DWORD flags) { dwFlags = flags; }

    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;

protected:
    void OnPaint();
    LRESULT OnPrintClient(WPARAM dc, LPARAM parts);
    DECLARE_MESSAGE_MAP()

private:
    void HideFolders();
    void AddAnchors();
    void DrawCaptions(CDC& dc);

    CZavuRecentFilesListBox wndRecentFiles;
    CZavuRecentFilesListBox wndRecentFolders;
    DWORD dwFlags = 0xFFFF;
};
