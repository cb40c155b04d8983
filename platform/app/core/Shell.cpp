/*
 * Starts programs and viewers outside this one, and lets the user choose a folder. `ShellExecute`
 * and `OpenDocument` both go through `Open`, which tells addresses, programs and documents apart
 * and answers 0 or an error number. `SHBrowseForFolder` runs a `FolderChooser` and packs the
 * chosen path into one block from `malloc`, which `SHGetPathFromIDList` copies out and
 * `CoTaskMemFree` releases.
 */
#include "platform/app/core/Shell.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "platform/app/core/Handlers.h"
#include "platform/app/dialogs/FileBrowser.h"
#include "platform/base/files/FileSystem.h"
#include "platform/base/system/Process.h"
#include "platform/base/text/HostText.h"

// ---- opening ----

namespace {

/// "https://…", "mailto:…": letters, then a colon. One letter alone would be a drive.
bool IsAddress(std::string_view text) {
    const std::size_t colon = text.find(':');
    // `C:/a` has its colon at 1 and fails, `mailto:x` has it at 6 and passes. A colon at 0 must
    // fail here too, since `all_of` accepts an empty text.
    return colon != std::string_view::npos && colon > 1 &&
           std::ranges::all_of(text.substr(0, colon), [](char sign) { return std::isalpha(sign) != 0; });
}

/// By its first bytes: on drives of other systems, every file may be run.
bool IsProgram(const std::string& path) {
    // Zeros stay where the file is shorter or can't be read, so the comparison below simply fails
    // and the file counts as a document.
    char start[4] = {};
    std::ifstream(path, std::ios::binary).read(start, sizeof start);
    const std::string_view seen(start, sizeof start);
    // The literal is in two parts because the hex escape would otherwise take the E as one more
    // digit.
    return (seen ==
                "\x7f"
                "ELF" ||
            seen.starts_with("#!")) &&
           access(path.c_str(), X_OK) == 0;
}

/// The desktop's opener ends at once when it knows no viewer; otherwise it may stay as long as the viewer does.
DWORD StartViewer(const std::string& document, const std::string& folder, int patience) {
    return StartProgram({"xdg-open", document}, folder, patience);
}

/// Answers 0 or the error's number.
DWORD Open(LPCTSTR file, LPCTSTR parameters, LPCTSTR folder, int patience) {
    const std::string workFolder = folder ? ToHostPath(folder) : std::string();
    const std::string address = ToUtf8(std::u16string_view(file));
    if (IsAddress(address)) {
        return StartViewer(address, workFolder, patience);
    }

    std::string path = ToHostPath(file);
    const DWORD attributes = ::GetFileAttributes(file);
    const bool isThere = attributes != INVALID_FILE_ATTRIBUTES;
    const bool isFolder = isThere && (attributes & FILE_ATTRIBUTE_DIRECTORY);
    // A name alone may be a program that the host knows.
    const bool isName = path.find('/') == std::string::npos;
    if (!isThere && !isName) {
        return ERROR_FILE_NOT_FOUND;
    }
    if (isThere && path[0] != '/') {
        // Nothing that begins with "-" may be taken for an option.
        path = "./" + path;
    }
    // Documents and folders go to the viewer without `parameters`; only a program gets them.
    if (isThere && (isFolder || !IsProgram(path))) {
        return StartViewer(path, workFolder, patience);
    }
    std::vector<std::string> arguments = {path};
    if (parameters) {
        std::ranges::move(SplitParameters(ToUtf8(std::u16string_view(parameters))), std::back_inserter(arguments));
    }
    return StartProgram(arguments, workFolder);
}

}  // namespace

HINSTANCE ShellExecute(HWND, LPCTSTR verb, LPCTSTR file, LPCTSTR parameters, LPCTSTR folder, int) {
    constexpr int kPatience = 1500;
    constexpr DWORD kNoSuchVerb = 31;
    constexpr UINT_PTR kStarted = 42;
    // A missing verb means "open", in any case of letters. Any other verb, or a null file, starts
    // nothing.
    const bool isOpen = file && (!verb || CString(verb).CompareNoCase(u"open") == 0);
    const DWORD error = isOpen ? Open(file, parameters, folder, kPatience) : kNoSuchVerb;
    // Callers only compare with 32, so errors are pressed into 1 to 32: error 2 stays 2, error
    // 1000 becomes 32, and success is 42.
    return reinterpret_cast<HINSTANCE>(error == 0 ? kStarted : std::clamp<UINT_PTR>(error, 1, 32));
}

bool OpenDocument(LPCTSTR document, int patience) {
    return Open(document, nullptr, nullptr, patience) == 0;
}

// ---- choosing a folder ----

struct ITEMIDLIST {
    // Counts characters without the zero. The one element of `path` is the room for that zero, so
    // a block needs the size of the struct plus `length` characters.
    int length;
    TCHAR path[1];  ///< `length` of them, and a zero
};

namespace {

// Adds the callback of `BROWSEINFO` to the folder browser. It keeps only a reference to the
// caller's structure, which must therefore live as long as the dialog.
class FolderChooser : public FileBrowser {
public:
    FolderChooser(const FileBrowserOptions& options, const BROWSEINFO& info)
        : FileBrowser(options, CWnd::FromHandle(info.hwndOwner)), info_(info) {}

protected:
    BOOL OnInitDialog() override {
        // The base class goes first, so that the callback finds a finished dialog when it sends
        // BFFM_SETSELECTION at once.
        const BOOL answer = FileBrowser::OnInitDialog();
        if (info_.lpfn) {
            info_.lpfn(m_hWnd, BFFM_INITIALIZED, 0, info_.lParam);
        }
        return answer;
    }

    LRESULT OnSetSelection(WPARAM isPath, LPARAM path) {
        // Only texts are taken: when `isPath` is zero or the path is null, the answer is 0 and the
        // dialog stays where it is.
        return isPath && path && GoTo(Resolve(reinterpret_cast<LPCTSTR>(path), u"/"));
    }

    DECLARE_MESSAGE_MAP()

private:
    const BROWSEINFO& info_;
};

BEGIN_MESSAGE_MAP(FolderChooser, FileBrowser)
ON_MESSAGE(BFFM_SETSELECTION, OnSetSelection)
END_MESSAGE_MAP()

void CopyTo(LPTSTR buffer, const CString& text) {
    // Leaves one of the MAX_PATH places for the zero.
    const CString fitting = text.Left(static_cast<int>(MAX_PATH) - 1);
    std::copy_n(fitting.GetString(), fitting.GetLength() + 1, buffer);
}

}  // namespace

LPITEMIDLIST SHBrowseForFolder(BROWSEINFO* info) {
    FileBrowserOptions options;
    options.purpose = FileBrowserOptions::Purpose::Folder;
    options.title = u"Browse For Folder";
    options.explanation = info->lpszTitle;
    FolderChooser chooser(options, *info);
    if (chooser.DoModal() != IDOK) {
        return nullptr;
    }
    const CString& path = chooser.Path();
    if (info->pszDisplayName) {
        // The last part of the path: "/home/a" gives "a". Without a slash, -1 plus 1 takes the
        // whole text.
        CopyTo(info->pszDisplayName, path.Mid(path.ReverseFind(u'/') + 1));
    }
    const auto length = static_cast<std::size_t>(path.GetLength());
    auto* const folder = static_cast<LPITEMIDLIST>(std::malloc(sizeof(ITEMIDLIST) + length * sizeof(TCHAR)));
    folder->length = path.GetLength();
    std::copy_n(path.GetString(), length + 1, folder->path);
    return folder;
}

BOOL SHGetPathFromIDList(const ITEMIDLIST* folder, LPTSTR path) {
    // A length of exactly MAX_PATH is refused too, because the zero needs a place as well.
    if (!folder || folder->length >= static_cast<int>(MAX_PATH)) {
        return FALSE;
    }
    std::copy_n(folder->path, folder->length + 1, path);
    return TRUE;
}

void CoTaskMemFree(LPVOID block) {
    std::free(block);
}
