#include "uilib/toolbars/commands/UserTool.h"

#include <algorithm>

#include "platform/app/core/FileIcons.h"
#include "platform/app/core/Shell.h"
#include "platform/app/core/WinApp.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/objects/Archive.h"
#include "platform/graphics/images/Icons.h"
#include "platform/windows/transfer/Clipboard.h"
#include "uilib/foundation/DrawManager.h"
#include "uilib/foundation/GlobalData.h"
#include "uilib/foundation/GlobalUtils.h"
#include "uilib/foundation/LocalResource.h"
#include "uilib/foundation/images/BitmapContext.h"
#include "uilib/themes/VisualManager.h"
#include "uilib/toolbars/commands/Labels.h"
#include "uilib/toolbars/res/resource.h"

IMPLEMENT_SERIAL(CZavuUserTool, CObject, VERSIONABLE_SCHEMA | 1)

namespace {

HWND MainWindow() {
    return AfxGetMainWnd() ? AfxGetMainWnd()->m_hWnd : nullptr;
}

CSize SmallIconSize() {
    return {::GetSystemMetrics(SM_CXSMICON), ::GetSystemMetrics(SM_CYSMICON)};
}

bool IsLink(CString command) {
    command.MakeLower();
    return std::ranges::any_of(std::array{u"http://", u"https://", u"ftp://", u"mailto:"},
                               [&](LPCTSTR scheme) { return command.Find(scheme) == 0; });
}

/// The command itself unless it is a bare name. Empty: there is no such file in the search path.
CString Resolve(const CString& command) {
    if (command.FindOneOf(u"\\/:") >= 0) {
        return command;
    }
    // A folder that is not absolute would be looked for in the current one.
    const CString path(std::getenv("PATH") ? std::getenv("PATH") : "");
    for (int start = 0; start >= 0;) {
        const CString folder = path.Tokenize(u":", start);
        const CString file = folder + u"/" + command;
        const DWORD attributes = folder.Find(u'/') == 0 ? ::GetFileAttributes(file) : INVALID_FILE_ATTRIBUTES;
        if (attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY)) {
            return file;
        }
    }
    return {};
}

CSize SizeOf(HICON icon) {
    ICONINFO info{};
    BITMAP bitmap{};
    if (::GetIconInfo(icon, &info)) {
        ::GetObject(info.hbmColor, sizeof bitmap, &bitmap);
        ::DeleteObject(info.hbmColor);
        ::DeleteObject(info.hbmMask);
    }
    return {bitmap.bmWidth, bitmap.bmHeight};
}

}  // namespace

CZavuUserTool::~CZavuUserTool() {
    CZavuUserTool::ReleaseIcon();
}

void CZavuUserTool::SetCommand(LPCTSTR command) {
    if (m_strCommand != command) {
        m_strCommand = command;
        ReleaseIcon();
        m_hIcon = FindIcon();
    }
}

BOOL CZavuUserTool::Run() {
    constexpr INT_PTR kLastError = 32;
    const CString file = m_strCommand.IsEmpty() ? CString() : Resolve(m_strCommand);
    return !file.IsEmpty() &&
           reinterpret_cast<INT_PTR>(::ShellExecute(MainWindow(), nullptr, file, m_strArguments, m_strInitialDirectory,
                                                    SW_SHOWNORMAL)) > kLastError;
}

void CZavuUserTool::CopyFrom(const CZavuUserTool& source) {
    if (this == &source) {
        return;
    }
    ReleaseIcon();
    m_hIcon = source.m_hIcon ? ::CopyIcon(source.m_hIcon) : nullptr;
    m_nCommandId = source.m_nCommandId;
    m_strLabel = source.m_strLabel;
    m_strArguments = source.m_strArguments;
    m_strInitialDirectory = source.m_strInitialDirectory;
    m_strCommand = source.m_strCommand;
}

void CZavuUserTool::Serialize(CArchive& archive) {
    if (archive.IsStoring()) {
        archive << m_strLabel << m_strCommand << m_strArguments << m_strInitialDirectory << m_nCommandId;
        return;
    }
    CString command;
    archive >> m_strLabel >> command >> m_strArguments >> m_strInitialDirectory >> m_nCommandId;
    SetCommand(command);
}

// ---- the icon ----

HICON CZavuUserTool::FindIcon() {
    SHFILEINFO info{};
    ::SHGetFileInfo(Resolve(m_strCommand), 0, &info, sizeof info, SHGFI_ICON | SHGFI_SHELLICONSIZE | SHGFI_SMALLICON);
    return info.hIcon ? info.hIcon : GetDefaultIcon();
}

HICON CZavuUserTool::GetDefaultIcon() {
    const bool isLink = IsLink(m_strCommand);
    HICON& icon = isLink ? GlobalData().hiconLink : GlobalData().hiconTool;
    if (!icon) {
        const CSize size = SmallIconSize();
        icon = static_cast<HICON>(::LoadImage(ZavuModule(), MAKEINTRESOURCE(isLink ? IDI_ZAVU_LINK : IDI_ZAVU_TOOL),
                                              IMAGE_ICON, size.cx, size.cy, LR_SHARED));
    }
    return icon;
}

void CZavuUserTool::ReleaseIcon() {
    if (m_hIcon && m_hIcon != GlobalData().hiconTool && m_hIcon != GlobalData().hiconLink) {
        ::DestroyIcon(m_hIcon);
    }
    if (m_hGrayIcon) {
        ::DestroyIcon(m_hGrayIcon);
    }
    m_hIcon = m_hGrayIcon = nullptr;
}

void CZavuUserTool::DrawToolIcon(CDC* dc, const CRect& rect) {
    if (!m_hIcon) {
        return;
    }
    const bool isGray = CZavuVisualManager::GetInstance()->GetImageDrawStateOption();
    if (isGray && !m_hGrayIcon) {
        m_hGrayIcon = CZavuGlobalUtils::GrayIcon(m_hIcon);
    }
    const HICON icon = isGray && m_hGrayIcon ? m_hGrayIcon : m_hIcon;
    const CSize room = rect.Size() - SizeOf(icon);
    ::DrawIconEx(dc->m_hDC, rect.left + std::max<int>(room.cx / 2, 0), rect.top + std::max<int>(room.cy / 2, 0), icon,
                 0, 0, 0, nullptr, DI_NORMAL);
}

BOOL CZavuUserTool::CopyImageToClipboard() {
    const CRect whole(CPoint(), SmallIconSize());
    CBitmap bitmap;
    bitmap.Attach(CZavuDrawManager::CreateBitmap32(whole.Size()));
    {
        CZavuBitmapContext context(bitmap);
        context.FillRect(&whole, &GlobalData().brBtnFace);
        DrawToolIcon(&context, whole);
    }
    bool isCopied = bitmap.m_hObject && ::OpenClipboard(MainWindow());
    if (isCopied) {
        isCopied = ::EmptyClipboard() && ::SetClipboardData(CF_BITMAP, bitmap.Detach());
        ::CloseClipboard();
    }
    if (!isCopied) {
        AfxMessageBox(LibraryString(IDS_ZAVU_CANNOT_COPY_BITMAP));
    }
    return isCopied;
}
