/*
 * Opens the system's dialogs for files, folders and colours, each modal to the gallery's window,
 * and drops the answer.
 */
#include "platform/app/core/Shell.h"
#include "platform/app/dialogs/ColorDialog.h"
#include "platform/app/dialogs/FileDialog.h"
#include "tools/gallery/Exhibits.h"

namespace gallery {

namespace {

// Pairs of a description and a pattern, separated by bars; two bars end the list.
constexpr LPCTSTR kFilter = u"Scripts (*.sql)|*.sql|All files (*.*)|*.*||";

const ShownWindow openFile(u"Open a file", [](CWnd& owner) {
    CFileDialog(TRUE, u"sql", nullptr, OFN_HIDEREADONLY | OFN_FILEMUSTEXIST, kFilter, &owner).DoModal();
});

const ShownWindow saveFile(u"Save a file", [](CWnd& owner) {
    CFileDialog(FALSE, u"sql", u"Orders.sql", OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT, kFilter, &owner).DoModal();
});

const ShownWindow folder(u"Choose a folder", [](CWnd& owner) {
    // The call returns an item list that the caller must free, or null on cancel, which
    // CoTaskMemFree accepts.
    BROWSEINFO info{};
    info.hwndOwner = owner;
    info.lpszTitle = u"Where are the scripts to be saved?";
    info.ulFlags = BIF_RETURNONLYFSDIRS | BIF_EDITBOX | BIF_NEWDIALOGSTYLE;
    ::CoTaskMemFree(::SHBrowseForFolder(&info));
});

const ShownWindow color(u"Choose a colour",
                        [](CWnd& owner) { CColorDialog(RGB(40, 80, 200), CC_RGBINIT, &owner).DoModal(); });

}  // namespace

}  // namespace gallery
