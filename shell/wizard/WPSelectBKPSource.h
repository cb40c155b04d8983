#pragma once

#include "platform/bars/Button.h"
#include "shell/dialogs/StaticLink.h"
#include "shell/wizard/WhitePage.h"

/// Page 1: the backup file, the server's version, and how to scan. Next reads which sets the file holds.
class CWPSelectBKPSource : public CWhitePage {
    DECLARE_DYNAMIC(CWPSelectBKPSource)

public:
    CWPSelectBKPSource();

    BOOL OnSetActive() override;
    LRESULT OnWizardNext() override;

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnBrowseBak();
    void OnBrowseTemp();
    void OnAutoDetect();
    void OnHelpLink();
    DECLARE_MESSAGE_MAP()

private:
    /// Null when all is fine; the texts are then ready for use.
    LPCTSTR CheckInput(CString& bakPath, CString& tempFolder);
    static LPCTSTR CheckTempFolder(CString& folder);
    /// -1 when none is chosen.
    int ChosenVersionClass() const;
    void Scan(const CString& bakPath);

    CString m_strScannedPath;  ///< whose sets the wizard has
    CMFCButton m_btnBrowseBak;
    CMFCButton m_btnBrowseTemp;
    CMyZavuURLLinkButton m_help;
};
