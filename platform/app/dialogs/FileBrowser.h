#pragma once

#include <optional>
#include <vector>

#include "platform/app/dialogs/Dialog.h"
#include "platform/app/dialogs/FolderList.h"
#include "platform/app/drawing/ImageList.h"

/// A kind of files to show.
struct FileFilter {
    CString name;
    CString patterns;  ///< "*.bak;*.dat"
};

struct FileBrowserOptions {
    enum class Purpose { Open, Save, Folder };

    Purpose purpose = Purpose::Open;
    CString title;
    CString explanation;  ///< below the list
    CString folder;       ///< to begin in
    CString name;         ///< already typed in
    CString extension;    ///< for names without one, no dot
    std::vector<FileFilter> filters;
    int filter = 0;
    bool asksBeforeOverwriting = true;
    bool mustExist = false;
};

/// The window in which the user finds a file or a folder: by places, through folders, or by typing a path.
class FileBrowser : public CDialog {
public:
    FileBrowser(const FileBrowserOptions& options, CWnd* owner);

    /// After IDOK.
    const CString& Path() const { return path_; }
    int Filter() const { return options_.filter; }

    /// Of a typed text: what it names, seen from `folder`, by the rules of PathMeantBy.
    static CString Resolve(const CString& typed, const CString& folder);

protected:
    /// Stays where it is, and says why, when the folder can't be read.
    bool GoTo(const CString& folder);

    BOOL OnInitDialog() override;
    void OnOK() override;
    BOOL PreTranslateMessage(MSG* message) override;

    void OnSize(UINT kind, int width, int height);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnPlaceChosen();
    void OnFilterChosen();
    void OnNameChanged();
    void OnUp();
    void OnNewFolder();
    void OnItemText(NMHDR* header, LRESULT* result);
    void OnFindItem(NMHDR* header, LRESULT* result);
    void OnItemChanged(NMHDR* header, LRESULT* result);
    void OnItemClicked(NMHDR* header, LRESULT* result);
    void OnItemActivated(NMHDR* header, LRESULT* result);
    void OnColumnClicked(NMHDR* header, LRESULT* result);
    DECLARE_MESSAGE_MAP()

private:
    bool IsFolderChooser() const { return options_.purpose == FileBrowserOptions::Purpose::Folder; }
    void AddControls();
    void Layout();
    void MakePictures();
    void FillPlaces();
    void ShowRows();
    void Say(const CString& text, bool isProblem = false);
    CString TypedText() const;
    /// Of folders. What is typed next takes the place of this one.
    void Propose(const CString& folder);
    CString PatternsNow() const;
    int FocusedRow() const;
    /// The user means this one.
    void TakeRow(int row);
    /// Whether the marked folder is to be entered, and not the text to be taken.
    bool IsFolderMeant(const CString& typed) const;
    bool HasExtension(const CString& path) const;
    /// For a name without one: the program's, unless the user has chosen another kind of files.
    CString UsualExtension() const;
    void Choose(const CString& path);
    HWND Add(LPCTSTR className, int id, LPCTSTR text, DWORD style, DWORD exStyle = 0);

    FileBrowserOptions options_;
    CString folder_;
    CString typedPatterns_;
    bool isFolderChosen_ = false;  ///< a row of the list was the user's last choice, and not the text
    bool isNameClicked_ = false;   ///< the text is a file's that was chosen in the list
    CString path_;
    FolderList rows_;
    FolderList::Order order_ = FolderList::Order::Name;
    bool isDescending_ = false;
    std::vector<FilePlace> places_;
    CImageList pictures_;
};
