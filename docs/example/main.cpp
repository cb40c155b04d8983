// Asks for a file and prints its name.

#include <iostream>

#include "resource.h"
#include "uilib/all/Controls.h"

class CAskDialog : public CZavuDialog {
public:
    CAskDialog() : CZavuDialog(IDD_ASK) { EnableVisualManagerStyle(TRUE); }

    CString m_strFile;

protected:
    void DoDataExchange(CDataExchange* exchange) override {
        DDX_Control(exchange, IDC_FILE, m_wndFile);
        DDX_Text(exchange, IDC_FILE, m_strFile);
    }

    BOOL OnInitDialog() override {
        CZavuDialog::OnInitDialog();
        m_wndFile.EnableFileBrowseButton();
        return TRUE;
    }

private:
    CZavuEdit m_wndFile;
};

class CExample : public CWinApp {
public:
    CExample() : CWinApp(u"Example") {}

    BOOL InitInstance() override {
        CAskDialog dialog;
        if (dialog.DoModal() == IDOK) {
            std::cout << ToUtf8(dialog.m_strFile.View()) << '\n';
        }
        return FALSE;  // nothing more to run
    }
};

CExample program;

int main(int count, char** arguments) {
    return AfxWinMain(count, arguments);
}
