#pragma once

#include "uilib/ribbon/elements/RibbonButtonsGroup.h"

/// The program's recent files beside the commands of the application menu, with those in front that the user has
/// pinned. Its text is the caption above them.
class CZavuRibbonRecentFilesList : public CZavuRibbonButtonsGroup {
    DECLARE_DYNCREATE(CZavuRibbonRecentFilesList)

public:
    explicit CZavuRibbonRecentFilesList(LPCTSTR caption = nullptr, BOOL showPins = FALSE);

    /// Also happens by itself when it is laid out without entries.
    void FillList();

    CSize GetRegularSize(CDC* dc) override;
    void OnAfterChangeRect(CDC* dc) override;
    void CopyFrom(const CZavuBaseRibbonElement& source) override;
    void OnDraw(CDC* dc) override;
    BOOL OnProcessKey(UINT character) override;

    BOOL bShowPins = FALSE;

private:
    void AddFile(const CString& path, const CString& name, int& number, UINT id, BOOL pinned);
};
