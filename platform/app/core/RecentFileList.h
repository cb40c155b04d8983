#pragma once

#include <vector>

#include "platform/app/core/CmdTarget.h"
#include "platform/app/core/Ids.h"
#include "platform/base/text/String.h"

/// The files the user had open last, newest first, kept in the program's settings and shown in its file menu.
class CRecentFileList {
public:
    explicit CRecentFileList(int size) : size_(static_cast<std::size_t>(size)) {}

    /// Menus have commands for so many; a longer list shows the others elsewhere.
    static constexpr int kMostInMenu = ID_FILE_MRU_FILE16 - ID_FILE_MRU_FILE1 + 1;

    int GetSize() const { return static_cast<int>(files_.size()); }
    const CString& operator[](int index) const { return files_[static_cast<std::size_t>(index)]; }
    /// Puts the file first, and forgets the oldest one when there are too many.
    void Add(LPCTSTR path);
    void Remove(int index) { files_.erase(files_.begin() + index); }
    void ReadList();
    void WriteList() const;
    /// What a menu shows for the file: its number as the key, and its path, shortened where it is long.
    CString GetMenuLabel(int index) const;
    /// Fills the file menu in the place of its item ID_FILE_MRU_FILE1.
    void UpdateMenu(CCmdUI* ui) const;

private:
    std::size_t size_;
    std::vector<CString> files_;
};
