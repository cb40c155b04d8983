#pragma once

#include <vector>

#include "uilib/controls/lists/ListBox.h"

/// The program's recent files, or the folders that they lie in, with those in front that the user has pinned. A click
/// opens the file, or asks for one in the folder, and closes the backstage view.
class CZavuRecentFilesListBox : public CZavuListBox {
    DECLARE_DYNAMIC(CZavuRecentFilesListBox)

public:
    CZavuRecentFilesListBox() { m_bLookStyle = TRUE; }
    ~CZavuRecentFilesListBox() override;

    void SetFoldersMode(BOOL folders = TRUE);
    /// Anew, and selects the row with this path if there is one.
    void FillList(LPCTSTR selectedPath = nullptr);
    /// Answers the row; -1: the path is empty, or listed already. Without a command the file is opened by its path.
    int AddItem(const CString& path, UINT command = 0, BOOL pinned = FALSE);
    CString GetItemPath(int index) const;

    void OnClickPin(int index) override;
    void OnClickItem(int index) override;
    BOOL OnReturnKey() override;
    void OnDrawItem(CDC* dc, CRect rect, int index) override;

    // ---- what a click does: each closes the view first, and goes on once it has gone ----

    virtual void OnOpenRecentCommand(UINT command);
    virtual void OnOpenRecentFolder(const CString& folder);
    virtual void OnOpenRecentFile(const CString& path);

protected:
    void OnMouseMove(UINT keys, CPoint point);
    void OnDestroy();
    DECLARE_MESSAGE_MAP()

private:
    void AddAndSelect(const CString& path, UINT command, BOOL pinned, LPCTSTR selectedPath);
    void CloseBackstage();
    void DestroyIcons();

    std::vector<HICON> arFileIcons;  ///< by row; null where there is none
    BOOL bFoldersMode = FALSE;
};
