#include "shell/views/ChilyDockView.h"

#include "platform/app/core/Handlers.h"
#include "platform/app/core/Shell.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/Exception.h"
#include "platform/base/files/File.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/text/HostText.h"
#include "res/resource.h"
#include "shell/HelpFiles.h"
#include "shell/dialogs/FolderPicker.h"
#include "shell/views/GridCtrlEx.h"
#include "uilib/foundation/GlobalData.h"

namespace {

constexpr UINT kGridId = 400;
constexpr int kToolBarHeight = 25;
constexpr std::pair<LPCTSTR, int> kColumns[] = {{u"Time", 200}, {u"Object", 300}, {u"Result", 300}};

CString FreeNameIn(const CString& folder) {
    CString path = folder + u"\\Report.html";
    for (int counter = 1; ::PathFileExists(path); ++counter) {
        path.Format(u"%s\\Report%d.html", folder, counter);
    }
    return path;
}

}  // namespace

BEGIN_MESSAGE_MAP(CChilyDockView, CDockablePane)
ON_WM_CREATE()
ON_WM_SIZE()
ON_COMMAND(ID_SAVE_HTML_REPORT, OnSaveHtmlReport)
END_MESSAGE_MAP()

CChilyDockView::CChilyDockView() : m_pGrid(std::make_unique<CZavuGridCtrlEx>()) {}

CChilyDockView::~CChilyDockView() = default;

int CChilyDockView::OnCreate(LPCREATESTRUCT create) {
    if (CDockablePane::OnCreate(create) == -1 || !m_pGrid->Create(WS_CHILD | WS_VISIBLE, CRect(), this, kGridId) ||
        !m_wndToolBar.Create(this) || !m_wndToolBar.LoadToolBar(IDR_TOOLBAR_REPORT, 0, 0, TRUE)) {
        return -1;
    }
    for (const auto& [name, width] : kColumns) {
        m_pGrid->InsertColumn(m_pGrid->GetColumnCount(), name, GlobalData().Scale(width));
    }
    return 0;
}

void CChilyDockView::OnSize(UINT kind, int width, int height) {
    CDockablePane::OnSize(kind, width, height);
    const int strip = GlobalData().Scale(kToolBarHeight);
    m_wndToolBar.MoveWindow(0, 0, width, strip);
    m_pGrid->MoveWindow(0, strip, width, std::max(0, height - strip));
}

CString CChilyDockView::SaveReportTo(const CString& folder) const {
    // The table has no head that could name its encoding; the mark does.
    CString html = u"\uFEFF";
    m_pGrid->ExportToHTML(html);
    const std::string bytes = ToUtf8(html);
    const CString path = FreeNameIn(folder);
    try {
        CFile file(path, CFile::modeCreate | CFile::modeWrite);
        file.Write(bytes.data(), static_cast<UINT>(bytes.size()));
        file.Close();
    } catch (const CFileException&) {
        return {};
    }
    return path;
}

void CChilyDockView::OnSaveHtmlReport() {
    CString folder;
    if (!PickFolder(this, u"Select location to save the report", BIF_RETURNONLYFSDIRS | BIF_NEWDIALOGSTYLE, folder)) {
        return;
    }
    const CString path = IsOnCdRom(folder) ? CString() : SaveReportTo(folder);
    if (path.IsEmpty()) {
        AfxMessageBox(u"The report can't be saved there. Please, select another folder.");
    } else {
        OpenWithViewer(path);
    }
}
