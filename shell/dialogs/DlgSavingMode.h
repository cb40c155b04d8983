#pragma once

#include <optional>

#include "platform/app/dialogs/Dialog.h"
#include "shell/dialogs/CancellableWork.h"
#include "shell/dialogs/DialogFonts.h"
#include "shell/dialogs/StaticLink.h"

/// Asks where to save: into a database of a live server, or to script files. It keeps its inputs for the next save; the
/// password never leaves the memory.
class CDlgSavingMode : public CDialog {
    DECLARE_DYNAMIC(CDlgSavingMode)

public:
    enum Target { kServer = 0, kFiles = 1 };
    enum Authentication { kServerLogin = 0, kWindowsLogin = 1 };

    CDlgSavingMode();
    ~CDlgSavingMode() override;

    /// The connection with server and login as typed, each value whole whatever signs are in it.
    CString GetConnectionString() const;

    /// Runs while the frame connects, and the dialog stays. Cancel ends it.
    std::optional<CCancellableWork> m_connecting;

    CString m_strServer = u"(local)";
    CString m_strDatabase;
    CString m_strUser = u"sa";
    CString m_strPassword;
    int m_nTarget = kServer;
    int m_nAuthentication = kServerLogin;
    CString m_strFolder;  ///< after OK it ends in a separator

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void OnTarget();
    void OnAuthentication();
    void OnBrowse();
    void OnHint();
    void OnHelpLink();
    void OnDrawItem(int id, LPDRAWITEMSTRUCT item);
    DECLARE_MESSAGE_MAP()

private:
    void EnableFields(bool isServer);
    /// Null when the folder is fine, which then ends in a separator.
    LPCTSTR CheckFolder();
    LPCTSTR CheckServer() const;

    DialogFonts m_fonts;
    CMyZavuURLLinkButton m_help;
    CStaticLink m_hint;
    HICON m_hHint = nullptr;
};
