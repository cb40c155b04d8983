#pragma once

#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

/// The program's recent files, beside the commands of the application menu. Its text is the caption above them.
class CZavuRibbonRecentFilesList : public CZavuRibbonButtonsGroup {
    DECLARE_DYNCREATE(CZavuRibbonRecentFilesList)

public:
    CZavuRibbonRecentFilesList() = default;
    /// With pins the user can keep files in front; that needs a workspace.
    explicit CZavuRibbonRecentFilesList(LPCTSTR caption, BOOL showPins = FALSE);

    /// Happens by itself when a list without entries is laid out.
    void FillList();

    CSize GetRegularSize(CDC* dc) override;
    void OnAfterChangeRect(CDC* dc) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    BOOL OnProcessKey(UINT character) override;

    BOOL bShowPins = FALSE;

private:
    void AddFile(const CString& path, UINT id, BOOL pinned);
    bool HasFile(const CString& path) const;
};
