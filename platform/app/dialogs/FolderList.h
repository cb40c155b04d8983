#pragma once

#include <vector>

#include "platform/base/text/String.h"
#include "platform/base/time/SystemTime.h"

/// What a folder shows to a user who looks for a file: no hidden names, folders first.
class FolderList {
public:
    struct Entry {
        CString name;
        bool isFolder = false;
        ULONGLONG size = 0;
        FILETIME changed{};
    };
    enum class Order { Name, Size, Changed };

    /// `patterns`: "*.bak;*.dat"; empty for folders alone. In no order yet. False, with the old content, when the
    /// folder can't be read.
    bool Read(const CString& folder, const CString& patterns);
    void Sort(Order order, bool descending);

    int GetCount() const { return static_cast<int>(entries_.size()); }
    const Entry& operator[](int index) const { return entries_[static_cast<std::size_t>(index)]; }
    /// The next entry from `start` on, round the end, whose name is the text or only begins with it; -1 for none.
    int Find(const CString& text, bool isWhole, int start) const;

    /// Whether a filter shows files of this name, written in capitals or not.
    static bool IsShown(CString name, CString patterns);

    /// In the words that the user gets.
    static CString DescribeError(DWORD error);

private:
    std::vector<Entry> entries_;
};

/// A name and a folder that users often go to.
struct FilePlace {
    CString name;
    CString folder;
};
/// The user's own folders, then the computer and what is plugged in.
std::vector<FilePlace> ListFilePlaces();
