#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

#include "platform/bars/Button.h"
#include "shell/dialogs/CancellableWork.h"
#include "shell/dialogs/DialogFonts.h"
#include "shell/dialogs/StaticLink.h"
#include "shell/wizard/WhitePage.h"

/// Page 1: the backup file, the server's version, and how to scan. Next reads which sets the file holds.
class CWPSelectBKPSource : public CWhitePage {
    DECLARE_DYNAMIC(CWPSelectBKPSource)

public:
    CWPSelectBKPSource();

    BOOL OnSetActive() override;
    LRESULT OnWizardNext() override;
    /// Ends a search for sets first.
    BOOL OnQueryCancel() override;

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
    void ProposeTempFolder();
    /// False when the file can't be used, which the user then knows.
    bool Scan(const CString& bakPath);

    class Search;

    /// Tells one file from the next that comes to the same place.
    struct FileState {
        FileState() = default;
        explicit FileState(const CString& file);
        bool operator==(const FileState&) const = default;

        CString path;
        std::uintmax_t size = 0;
        std::filesystem::file_time_type time{};
    };

    CString m_strProposedTempFolder;
    FileState m_scanned;  ///< whose sets the wizard has
    std::optional<CCancellableWork> m_search;
    DialogFonts m_fonts;
    CMFCButton m_btnBrowseBak;
    CMFCButton m_btnBrowseTemp;
    CMyZavuURLLinkButton m_help;
};
