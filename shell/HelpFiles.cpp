#include "shell/HelpFiles.h"

#include <algorithm>
#include <future>
#include <thread>
#include <vector>

#include "platform/app/core/Shell.h"
#include "platform/app/core/Wnd.h"
#include "platform/app/dialogs/MessageBox.h"
#include "platform/base/files/FileSystem.h"

CString g_strAppFolder;

namespace {

bool Exists(const CString& path) {
    return ::GetFileAttributes(path.GetString()) != INVALID_FILE_ATTRIBUTES;
}

/// What the desktop is looking for a program for. It may need seconds to find out that it knows none.
struct Opening {
    CString document;
    std::future<bool> isStarted;
};
std::vector<Opening> openings;

void TellFailures(HWND, UINT, UINT_PTR timer, DWORD) {
    const auto done = std::ranges::find_if(openings, [](const Opening& opening) {
        return opening.isStarted.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    if (done == openings.end()) {
        return;
    }
    ::KillTimer(nullptr, timer);  // each has one
    const CString document = done->document;
    const bool isStarted = done->isStarted.get();
    openings.erase(done);
    if (!isStarted) {
        AfxMessageBox((u"No program could be started to open\r\n" + document).GetString(), MB_OK | MB_UNASKED);
    }
}

CString ManualPath() {
    WCHAR program[MAX_PATH] = {};
    ::GetModuleFileName(nullptr, program, MAX_PATH);
    return FindManual(program);
}

}  // namespace

CString FindManual(const CString& program) {
    constexpr LPCTSTR kName = u"Varnitek SQL Backup Zedaduvo.pdf";
    const CString usual = g_strAppFolder + kName;
    const CString installed = program.Left(program.ReverseFind(u'/') + 1) + u"../share/zedaduvo/" + kName;
    return !Exists(usual) && Exists(installed) ? installed : usual;
}

void OpenWithViewer(const CString& document) {
    constexpr UINT kLook = 100;
    std::packaged_task<bool()> open([text = std::u16string(document.View())] {
        constexpr int kPatience = 30'000;
        return OpenDocument(text.c_str(), kPatience);
    });
    openings.push_back({document, open.get_future()});
    std::thread(std::move(open)).detach();
    ::SetTimer(nullptr, 0, kLook, TellFailures);
}

void OpenManual() {
    const CString path = ManualPath();
    if (!Exists(path)) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo.pdf file does not exist. Please, reinstall the software.");
        return;
    }
    OpenWithViewer(path);
}

bool CheckManual() {
    const bool isThere = Exists(ManualPath());
    if (!isThere) {
        AfxMessageBox(u"Varnel SQL Backup Zedaduvo.pdf file does not exist. Please, reinstall the software.");
    }
    return isThere;
}

void OpenSavingHelp() {
    const CString path = g_strAppFolder + u"Varnitek SQL Backup Zedaduvo .chm";
    if (!Exists(path)) {
        AfxMessageBox(u"Varnitek SQL Backup Zedaduvo.chm file does not exist. Please reinstall the software.");
        return;
    }
    // With the user's own viewer for such files: a program found by its bare name could be anybody's.
    OpenWithViewer(path);
}
