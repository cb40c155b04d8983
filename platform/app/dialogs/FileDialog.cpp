/*
 * Translates the classic file dialog's flags and filter string into the options of a FileBrowser
 * and runs that window in DoModal. The path given at construction is the first suggestion; an
 * answer of IDOK replaces it, and the getters cut their results from whichever path is held.
 */
#include "platform/app/dialogs/FileDialog.h"

#include <algorithm>

#include "platform/app/dialogs/FileBrowser.h"
#include "platform/base/files/Path.h"

IMPLEMENT_DYNAMIC(CFileDialog, CDialog)

namespace {

/// Where the name begins.
int NameStart(const CString& path) {
    return std::max(path.ReverseFind(u'\\'), path.ReverseFind(u'/')) + 1;
}

// Takes a name and its patterns per round, so "Texts (*.txt)|*.txt||" gives one filter. A name
// without patterns ends the list and is dropped.
std::vector<FileFilter> ParseFilters(const CString& text) {
    std::vector<FileFilter> filters;
    int position = 0;
    for (;;) {
        const CString name = text.Tokenize(u"|", position);
        const CString patterns = position == -1 ? CString() : text.Tokenize(u"|", position);
        if (name.IsEmpty() || patterns.IsEmpty()) {
            return filters;
        }
        filters.push_back({name, patterns});
    }
}

}  // namespace

CFileDialog::CFileDialog(BOOL open, LPCTSTR extension, LPCTSTR fileName, DWORD flags, LPCTSTR filter, CWnd* parent)
    : m_bOpenFileDialog(open), m_strPath(fileName), m_strExtension(extension), m_strFilter(filter) {
    m_pParentWnd = parent;
    m_ofn = {sizeof m_ofn, nullptr, nullptr, flags, 1};
    m_strExtension.TrimLeft(u'.');
}

CFileDialog::~CFileDialog() = default;

INT_PTR CFileDialog::DoModal() {
    FileBrowserOptions options;
    options.purpose = m_bOpenFileDialog ? FileBrowserOptions::Purpose::Open : FileBrowserOptions::Purpose::Save;
    options.title = m_ofn.lpstrTitle ? m_ofn.lpstrTitle : m_bOpenFileDialog ? u"Open" : u"Save As";
    // A folder in the given path goes before lpstrInitialDir.
    options.folder = NameStart(m_strPath) > 0 ? GetFolderPath() : CString(m_ofn.lpstrInitialDir);
    options.name = GetFileName();
    options.extension = m_strExtension;
    options.filters = ParseFilters(m_strFilter);
    // Counted from 1 outside and from 0 in the browser, so the default 1 picks the first filter;
    // the way back below adds the 1 again.
    options.filter = static_cast<int>(m_ofn.nFilterIndex) - 1;
    options.asksBeforeOverwriting = (m_ofn.Flags & OFN_OVERWRITEPROMPT) != 0;
    options.mustExist = (m_ofn.Flags & OFN_FILEMUSTEXIST) != 0;
    FileBrowser browser(options, m_pParentWnd);
    const INT_PTR answer = browser.DoModal();
    if (answer == IDOK) {
        m_strPath = browser.Path();
        m_ofn.nFilterIndex = static_cast<DWORD>(browser.Filter()) + 1;
    }
    return answer;
}

CString CFileDialog::GetFileName() const {
    return m_strPath.Mid(NameStart(m_strPath));
}

CString CFileDialog::GetFolderPath() const {
    const int start = NameStart(m_strPath);
    // The root keeps its slash: "/a.txt" has start 1 and gives "/", while "/tmp/a.txt" has start 5
    // and gives "/tmp".
    return start <= 1 ? m_strPath.Left(start) : m_strPath.Left(start - 1);
}

CString CFileDialog::GetFileExt() const {
    const CString name = GetFileName();
    const int dot = name.ReverseFind(u'.');
    return dot < 0 ? CString() : name.Mid(dot + 1);
}

CString CFileDialog::GetFileTitle() const {
    const CString name = GetFileName();
    const int dot = name.ReverseFind(u'.');
    return dot <= 0 ? name : name.Left(dot);
}
