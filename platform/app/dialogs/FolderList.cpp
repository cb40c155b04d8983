/*
 * Reads a folder into a list of entries for the file browser, sorts and searches that list, and
 * words the errors that reading can meet. Read leaves out hidden names, sees through links and
 * applies the patterns to files but not to folders; Sort has to follow it where order matters.
 * ListFilePlaces gathers the starting points for the user and uses the same list to find mounted
 * drives.
 */
#include "platform/app/dialogs/FolderList.h"

#include <sys/stat.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "platform/base/files/FileSystem.h"
#include "platform/base/files/UserFolders.h"
#include "platform/base/text/Characters.h"
#include "platform/base/text/Wildcards.h"
#include "platform/desktop/UserPlaces.h"

namespace {

/// To the user, a link is what it leads to.
void FollowLink(const CString& path, FolderList::Entry& entry) {
    struct stat status {};
    // A link that leads nowhere keeps what the search said about it.
    if (stat(ToHostPath(path.View()).c_str(), &status) != 0) {
        return;
    }
    entry.isFolder = S_ISDIR(status.st_mode);
    entry.size = static_cast<ULONGLONG>(status.st_size);
    entry.changed = ToFileTime(std::chrono::system_clock::from_time_t(status.st_mtime));
}

ULONGLONG Joined(DWORD high, DWORD low) {
    // Widened before the shift, since a 32-bit value can't be shifted by 32: high 1 and low 5 give
    // 4294967301.
    return ULONGLONG{high} << 32 | low;
}

}  // namespace

bool FolderList::IsShown(CString name, CString patterns) {
    name.MakeUpper();
    patterns.MakeUpper();
    int position = 0;
    // Empty patterns end the loop at once, so no file is shown and a list read with them holds
    // folders alone.
    for (CString pattern = patterns.Tokenize(u";", position); position != -1;
         pattern = patterns.Tokenize(u";", position)) {
        pattern.Trim();
        // "*.*" stands for any name, also one without a dot such as "README".
        if (pattern == u"*.*" || MatchesWildcards(name.View(), pattern.View())) {
            return true;
        }
    }
    return false;
}

bool FolderList::Read(const CString& folder, const CString& patterns) {
    const CString start = folder.Right(1) == u"/" ? folder : folder + u'/';
    WIN32_FIND_DATA found;
    const HANDLE search = ::FindFirstFile(start + u'*', &found);
    if (search == INVALID_HANDLE_VALUE) {
        return false;
    }
    // Gathered apart from entries_, which is replaced only after the whole folder has been read.
    std::vector<Entry> entries;
    do {
        Entry entry = {found.cFileName, (found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0,
                       Joined(found.nFileSizeHigh, found.nFileSizeLow), found.ftLastWriteTime};
        // Covers "." and ".." as well as hidden names. In a do loop, continue still goes through
        // the condition, so the search moves on.
        if (entry.name[0] == u'.') {
            continue;
        }
        // Has to come before the filter below: a link to a folder must count as a folder, or the
        // patterns would drop it.
        if (found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT) {
            FollowLink(start + entry.name, entry);
        }
        if (entry.isFolder || IsShown(entry.name, patterns)) {
            entries.push_back(std::move(entry));
        }
    } while (::FindNextFile(search, &found));
    ::FindClose(search);
    entries_ = std::move(entries);
    return true;
}

void FolderList::Sort(Order order, bool descending) {
    std::ranges::stable_sort(entries_, [order, descending](const Entry& left, const Entry& right) {
        // Compares left and right, not the swapped pair, so folders stay on top in descending
        // order too.
        if (left.isFolder != right.isFolder) {
            return left.isFolder;
        }
        // Swapping the two, instead of negating the result, keeps equal entries equal, as the sort
        // requires. Equal sizes or times are decided by name, in the same direction: a (10), b
        // (10), c (20) by size descending become c, b, a.
        const Entry& first = descending ? right : left;
        const Entry& second = descending ? left : right;
        if (order == Order::Size && first.size != second.size) {
            return first.size < second.size;
        }
        const ULONGLONG firstTime = Joined(first.changed.dwHighDateTime, first.changed.dwLowDateTime);
        const ULONGLONG secondTime = Joined(second.changed.dwHighDateTime, second.changed.dwLowDateTime);
        if (order == Order::Changed && firstTime != secondTime) {
            return firstTime < secondTime;
        }
        return first.name.CollateNoCase(second.name) < 0;
    });
}

int FolderList::Find(const CString& text, bool isWhole, int start) const {
    const int count = GetCount();
    for (int step = 0; step < count; ++step) {
        // With 5 entries and start 3 the order is 3, 4, 0, 1, 2. A negative start counts as 0, and
        // an empty list never gets to the division.
        const int index = (std::max(start, 0) + step) % count;
        const CString& name = (*this)[index].name;
        if (isWhole ? name.CompareNoCase(text) == 0 : BeginsAsSought(name.View(), text.View())) {
            return index;
        }
    }
    return -1;
}

CString FolderList::DescribeError(DWORD error) {
    switch (error) {
        case ERROR_ACCESS_DENIED:
            return u"You have no permission to see what is in this folder.";
        case ERROR_FILE_NOT_FOUND:
        case ERROR_PATH_NOT_FOUND:
            return u"There is no such folder.";
        case ERROR_DIRECTORY:
            return u"This is a file, not a folder.";
        default:
            return u"This folder can't be read. Is the drive still connected?";
    }
}

std::vector<FilePlace> ListFilePlaces() {
    std::vector<FilePlace> places;
    const auto add = [&places](const CString& name, const CString& folder) {
        // Places that don't exist at the moment are left out.
        if (::PathIsDirectory(folder)) {
            places.push_back({name, folder});
        }
    };
    const CString home = FromHostPath(GetUserHomeFolder());
    if (!home.IsEmpty()) {
        add(u"Home", home);
        for (const std::string& place : desktop::UserPlaces()) {
            // Who has done without one of them has the home folder in its place.
            if (const CString folder = FromHostPath(place); folder != home) {
                // The last part of the path is the name shown.
                add(folder.Mid(folder.ReverseFind(u'/') + 1), folder);
            }
        }
    }
    add(u"Computer", u"/");

    // Where desktops show what is plugged in.
    const char* const user = std::getenv("USER");
    // With USER set to "sam" the drives are sought in /media/sam and /run/media/sam; without it,
    // in /media and /run/media themselves.
    const CString own = user ? u'/' + FromHostPath(user) : CString();
    for (const CString& mounts : {u"/media" + own, u"/run/media" + own, CString(u"/mnt")}) {
        FolderList drives;
        // No patterns, so plain files are passed over. A mount folder that can't be read is
        // skipped.
        if (drives.Read(mounts, u"")) {
            drives.Sort(FolderList::Order::Name, false);
            for (int index = 0; index < drives.GetCount(); ++index) {
                add(drives[index].name, mounts + u'/' + drives[index].name);
            }
        }
    }
    return places;
}
