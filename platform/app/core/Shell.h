#pragma once

// Opening things outside the program, and choosing folders.

#include "platform/base/Types.h"
#include "platform/base/text/String.h"

/// Opens a file, a folder, a web or mail address with the user's program for it, or starts a program with parameters.
/// No command shell takes part: blanks, quotes and signs in the texts mean nothing. Above 32: it was started.
HINSTANCE ShellExecute(HWND owner, LPCTSTR verb, LPCTSTR file, LPCTSTR parameters, LPCTSTR folder, int show);

/// Opens a file or an address like `ShellExecute`, which soon takes silence for success. This one waits up to
/// `patience` milliseconds for the desktop to find out that it knows no program: for threads without windows. Answers
/// whether one was started.
bool OpenDocument(LPCTSTR document, int patience);

/// Names a folder. One block of memory.
struct ITEMIDLIST;
using LPITEMIDLIST = ITEMIDLIST*;
using BFFCALLBACK = int (*)(HWND dialog, UINT message, LPARAM lParam, LPARAM data);

inline constexpr UINT BFFM_INITIALIZED = 1;
inline constexpr UINT BFFM_SETSELECTION = 0x0467;
inline constexpr UINT BIF_RETURNONLYFSDIRS = 0x0001;
inline constexpr UINT BIF_EDITBOX = 0x0010;
inline constexpr UINT BIF_NEWDIALOGSTYLE = 0x0040;

struct BROWSEINFO {
    HWND hwndOwner;
    LPITEMIDLIST pidlRoot;
    LPTSTR pszDisplayName;  ///< room for MAX_PATH characters, or null
    LPCTSTR lpszTitle;
    UINT ulFlags;
    BFFCALLBACK lpfn;
    LPARAM lParam;
    int iImage;
};

/// Lets the user choose a folder. Null when nothing was chosen; the answer is released with CoTaskMemFree.
LPITEMIDLIST SHBrowseForFolder(BROWSEINFO* info);
void CoTaskMemFree(LPVOID block);
/// Into a buffer of MAX_PATH characters. FALSE when the path is longer.
BOOL SHGetPathFromIDList(const ITEMIDLIST* folder, LPTSTR path);
